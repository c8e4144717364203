package app.kalvora.phone

import android.content.Context
import android.os.Handler
import android.os.Looper
import android.os.PowerManager

/** JavaScript's own timers stand still while the app is in the background; this one goes on. */
class BackgroundTimer(context: Context, private val onFired: () -> Unit) {
  private val handler = Handler(Looper.getMainLooper())

  /** The handler's clock stops when the processor sleeps, so it is kept awake until the timer has fired. */
  private val wakeLock = (context.getSystemService(Context.POWER_SERVICE) as PowerManager)
    .newWakeLock(PowerManager.PARTIAL_WAKE_LOCK, "kalvora:backgroundTimer")
    .apply { setReferenceCounted(false) }

  fun start(milliseconds: Long) {
    stop()
    wakeLock.acquire(milliseconds + 5_000)
    handler.postDelayed(onFired, milliseconds)
  }

  fun stop() {
    handler.removeCallbacksAndMessages(null)
    if (wakeLock.isHeld) {
      wakeLock.release()
    }
  }
}
