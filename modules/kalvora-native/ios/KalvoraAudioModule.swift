import AVFoundation
import ExpoModulesCore

private let soundTaken = "SoundTaken"

/** What the system does to the sound of calls and recordings, which their packages don't tell. */
public final class KalvoraAudioModule: Module {
  public func definition() -> ModuleDefinition {
    Name("KalvoraAudio")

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
