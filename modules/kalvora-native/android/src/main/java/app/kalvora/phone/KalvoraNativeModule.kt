package app.kalvora.phone

import android.content.Context
import android.content.Intent
import android.media.AudioManager
import android.net.Uri
import android.provider.ContactsContract.Contacts
import android.telephony.TelephonyManager
import android.util.Log
import android.view.View
import android.view.accessibility.AccessibilityNodeInfo
import android.view.inputmethod.InputMethodManager
import com.facebook.react.bridge.ReactContext
import com.oney.WebRTCModule.videoEffects.ProcessorProvider
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import me.leolin.shortcutbadger.ShortcutBadger

private const val BACKGROUND_TIMER_CALLBACK = "BackgroundTimerCallback"
private const val SWIPED_AWAY = "SwipedAway"
private const val CAMERA_CHANGE = "CameraChange"
private const val MICROPHONE_TAKEN = "MicrophoneTaken"

/** Belongs to the process, so a restart of the app's JavaScript finds the same text. */
private val processMark = System.currentTimeMillis().toString()

/** What the app needs of Android that no library offers. */
class KalvoraNativeModule : Module() {
  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  private val audioManager: AudioManager
    get() = context.getSystemService(Context.AUDIO_SERVICE) as AudioManager

  private val olderStorage by lazy { OlderStorage(context) }
  private val callTimers = CallTimers()
  private val backgroundTimer by lazy { BackgroundTimer(context) { tell(BACKGROUND_TIMER_CALLBACK) } }
  private val microphoneWatch by lazy { MicrophoneWatch(audioManager) { tell(MICROPHONE_TAKEN) } }

  override fun definition() = ModuleDefinition {
    Name("KalvoraNative")

    Events(BACKGROUND_TIMER_CALLBACK, SWIPED_AWAY, CAMERA_CHANGE, MICROPHONE_TAKEN)

    OnStartObserving(MICROPHONE_TAKEN) { microphoneWatch.start() }

    OnStopObserving(MICROPHONE_TAKEN) { microphoneWatch.stop() }

    OnCreate {
      CallService.onSwipedAway = { tell(SWIPED_AWAY) }
      val callPicture = CallPicture(context) { isOn -> tell(CAMERA_CHANGE, mapOf("isOn" to isOn)) }
      // JavaScript names it to the camera of each call.
      ProcessorProvider.addProcessor("upright") { callPicture }
    }

    Property("isInPhoneCall") { audioManager.mode == AudioManager.MODE_IN_CALL }

    Property("isOnSilent") { audioManager.ringerMode == AudioManager.RINGER_MODE_SILENT }

    AsyncFunction("getProcessMark") { processMark }

    AsyncFunction("startBackgroundTimer") { milliseconds: Int ->
      backgroundTimer.start(milliseconds.toLong())
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("stopBackgroundTimer") {
      backgroundTimer.stop()
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("startCallService") {
      callTimers.start(context as ReactContext)
      startCallService()
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("stopCallService") {
      callTimers.stop(context as ReactContext)
      stopCallService()
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("readOlderStorage") { key: String -> olderStorage.read(key) }

    AsyncFunction("removeFromOlderStorage") { keys: List<String> -> olderStorage.remove(keys) }

    AsyncFunction("getNetworkCountry") {
      (context.getSystemService(Context.TELEPHONY_SERVICE) as? TelephonyManager)?.networkCountryIso
    }

    AsyncFunction("makeDirectCall") { number: String ->
      appContext.throwingActivity.startActivity(Intent(Intent.ACTION_CALL, Uri.fromParts("tel", number, null)))
    }

    AsyncFunction("getContactLookupKeys") { contactIds: List<String> -> lookupKeysOf(contactIds) }

    AsyncFunction("clearBadge") { ShortcutBadger.removeCount(context) }

    AsyncFunction("resetKeyboardInput") { textField: View ->
      val keyboard = context.getSystemService(Context.INPUT_METHOD_SERVICE) as InputMethodManager
      // React Native gives the field its new text with the next frame; the keyboard would get the old one.
      textField.postOnAnimation { keyboard.restartInput(textField) }
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("focusScreenReader") { view: View ->
      view.performAccessibilityAction(AccessibilityNodeInfo.ACTION_ACCESSIBILITY_FOCUS, null)
      Unit
    }.runOnQueue(Queues.MAIN)

    OnDestroy {
      CallService.onSwipedAway = null
      microphoneWatch.stop()
      backgroundTimer.stop()
      stopCallService()
    }
  }

  /** Android can call when JavaScript has already ended. An error would then end the app. */
  private fun tell(event: String, details: Map<String, Any?> = emptyMap()) {
    try {
      sendEvent(event, details)
    } catch (error: RuntimeException) {
      Log.w("Kalvora", "JavaScript can't hear of $event", error)
    }
  }

  private fun startCallService() {
    context.startService(Intent(context, CallService::class.java))
  }

  private fun stopCallService() {
    context.stopService(Intent(context, CallService::class.java))
  }

  private fun lookupKeysOf(contactIds: List<String>): Map<String, String> {
    val lookupKeys = mutableMapOf<String, String>()
    context.contentResolver.query(
      Contacts.CONTENT_URI,
      arrayOf(Contacts._ID, Contacts.LOOKUP_KEY),
      "${Contacts._ID} IN (${contactIds.joinToString(",") { "?" }})",
      contactIds.toTypedArray(),
      null
    )?.use { rows ->
      while (rows.moveToNext()) {
        lookupKeys[rows.getString(0)] = rows.getString(1)
      }
    }
    return lookupKeys
  }
}
