package app.kalvora.phone

import android.content.Context
import android.hardware.display.DisplayManager
import android.os.Handler
import android.os.Looper
import android.view.Display
import android.view.OrientationEventListener
import com.oney.WebRTCModule.videoEffects.VideoFrameProcessor
import kotlin.math.abs
import org.webrtc.SurfaceTextureHelper
import org.webrtc.VideoFrame

/** Longer than any camera waits between two pictures. */
private const val STOPPED_AFTER_MS = 2_000L

/** Each picture that the camera of a call sends passes through it. */
class CallPicture(context: Context, private val onCameraChange: (isOn: Boolean) -> Unit) : VideoFrameProcessor {
  private val display = (context.getSystemService(Context.DISPLAY_SERVICE) as DisplayManager)
    .getDisplay(Display.DEFAULT_DISPLAY)
  private val handler = Handler(Looper.getMainLooper())

  @Volatile
  private var isOn = false

  /** How far the phone is turned to the right, in quarters of a circle. */
  @Volatile
  private var phoneTurn = 0

  private val orientationListener = object : OrientationEventListener(context) {
    override fun onOrientationChanged(orientation: Int) {
      val nearest = (orientation + 45) / 90
      // Halfway between two positions the last one holds.
      if (orientation != OrientationEventListener.ORIENTATION_UNKNOWN && abs(orientation - nearest * 90) < 30) {
        phoneTurn = nearest % 4
      }
    }
  }

  override fun process(frame: VideoFrame, textureHelper: SurfaceTextureHelper?): VideoFrame {
    watch()
    frame.buffer.retain()
    return VideoFrame(frame.buffer, uprightRotation(frame.rotation), frame.timestampNs)
  }

  /**
   * The camera turns its picture as the app is turned. But the app stands upright, also when the phone is held sideways.
   * The display counts its quarters to the left. Calls use the front camera alone; for another one both count reversed.
   */
  private fun uprightRotation(rotation: Int): Int {
    val missing = 8 - phoneTurn - display.rotation
    return (rotation + missing * 90) % 360
  }

  /** The library only logs when another app takes the camera: no picture comes any more. */
  private fun watch() {
    handler.removeCallbacksAndMessages(null)
    handler.postDelayed({ setOn(false) }, STOPPED_AFTER_MS)
    if (!isOn) {
      setOn(true)
    }
  }

  /** Pictures come on the camera's own thread, and their end is noticed on the main one. */
  @Synchronized
  private fun setOn(next: Boolean) {
    isOn = next
    if (next) orientationListener.enable() else orientationListener.disable()
    onCameraChange(next)
  }
}
