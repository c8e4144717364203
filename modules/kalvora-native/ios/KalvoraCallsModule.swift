import AVFoundation
import ExpoModulesCore

private let soundTaken = "SoundTaken"

/** What the system does to the sound of calls, which their own package only logs. */
public final class KalvoraCallsModule: Module {
  public func definition() -> ModuleDefinition {
    Name("KalvoraCalls")

    Events(soundTaken)

    OnStartObserving(soundTaken) {
      self.startObserving()
    }

    OnStopObserving(soundTaken) {
      self.stopObserving()
    }

    OnDestroy {
      self.stopObserving()
    }
  }

  private func startObserving() {
    NotificationCenter.default.addObserver(
      self,
      selector: #selector(handleInterruption(_:)),
      name: AVAudioSession.interruptionNotification,
      object: AVAudioSession.sharedInstance()
    )
  }

  private func stopObserving() {
    NotificationCenter.default.removeObserver(self)
  }

  @objc private func handleInterruption(_ notification: Notification) {
    let type = notification.userInfo?[AVAudioSessionInterruptionTypeKey] as? UInt
    if type == AVAudioSession.InterruptionType.began.rawValue {
      sendEvent(soundTaken)
    }
  }
}
