import ExpoModulesCore
import UIKit

/** The time that the system gives an app to finish what it was doing when the user left it. */
public final class KalvoraBackgroundTaskModule: Module {
  /** Only the main queue reads and changes it. */
  private var task = UIBackgroundTaskIdentifier.invalid

  public func definition() -> ModuleDefinition {
    Name("KalvoraBackgroundTask")

    AsyncFunction("begin") { () in
      self.begin()
    }
    .runOnQueue(.main)

    AsyncFunction("end") { () in
      self.end()
    }
    .runOnQueue(.main)

    OnDestroy {
      DispatchQueue.main.async {
        self.end()
      }
    }
  }

  private func begin() {
    if task == .invalid {
      // The system ends an app that doesn't end its task when the time is up.
      task = UIApplication.shared.beginBackgroundTask(withName: "Sending") {
        self.end()
      }
    }
  }

  private func end() {
    if task != .invalid {
      UIApplication.shared.endBackgroundTask(task)
      task = .invalid
    }
  }
}
