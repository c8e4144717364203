import ExpoModulesCore
import UIKit

/**
 Since iOS 17, the keyboard shows in grey how a text may go on. React Native takes that for typed: words would be sent that
 the user has not accepted. It has no setting for it, so each field refuses it when the user begins to type there.
 */
public final class KalvoraTextFields: ExpoAppDelegateSubscriber {
  public func application(
    _ application: UIApplication,
    didFinishLaunchingWithOptions launchOptions: [UIApplication.LaunchOptionsKey: Any]? = nil
  ) -> Bool {
    if #available(iOS 17.0, *) {
      let center = NotificationCenter.default
      let action = #selector(refusePredictions(_:))
      center.addObserver(self, selector: action, name: UITextView.textDidBeginEditingNotification, object: nil)
      center.addObserver(self, selector: action, name: UITextField.textDidBeginEditingNotification, object: nil)
    }
    return true
  }

  @available(iOS 17.0, *)
  @objc private func refusePredictions(_ notification: Notification) {
    if let view = notification.object as? UITextView, view.inlinePredictionType != .no {
      view.inlinePredictionType = .no
      // Only now the keyboard, which is open already, hears of it.
      view.reloadInputViews()
    } else if let field = notification.object as? UITextField, field.inlinePredictionType != .no {
      field.inlinePredictionType = .no
      field.reloadInputViews()
    }
  }
}
