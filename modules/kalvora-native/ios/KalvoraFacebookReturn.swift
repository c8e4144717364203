import ExpoModulesCore
import FBSDKCoreKit
import UIKit

/**
 Facebook's own app leads back with a link from a sign-in. The part of its kit that receives it would also start the kit with
 this app: see withoutFacebookAtStart.
 */
public final class KalvoraFacebookReturn: ExpoAppDelegateSubscriber {
  public func application(
    _ application: UIApplication,
    open url: URL,
    options: [UIApplication.OpenURLOptionsKey: Any] = [:]
  ) -> Bool {
    guard url.scheme?.hasPrefix("fb") == true else {
      return false
    }
    // Starts the kit if it isn't running: the system may have ended this app meanwhile.
    ApplicationDelegate.shared.application(application, didFinishLaunchingWithOptions: nil)
    return ApplicationDelegate.shared.application(
      application,
      open: url,
      sourceApplication: options[UIApplication.OpenURLOptionsKey.sourceApplication] as? String,
      annotation: options[UIApplication.OpenURLOptionsKey.annotation]
    )
  }
}
