package app.kalvora.phone

import android.Manifest
import android.app.Notification
import android.app.NotificationChannel
import android.app.NotificationManager
import android.app.PendingIntent
import android.app.Service
import android.content.Intent
import android.content.pm.PackageManager
import android.content.pm.ServiceInfo
import android.os.Build
import android.os.IBinder

private const val CHANNEL = "calls"
private const val NOTIFICATION_ID = 1

/** Otherwise Android takes microphone and camera away from a call once the app is out of sight or the screen off. */
class CallService : Service() {
  companion object {
    var onSwipedAway: (() -> Unit)? = null
  }

  override fun onBind(intent: Intent?): IBinder? = null

  /** The app goes on with this service, which JavaScript stops when it has ended the call. */
  override fun onTaskRemoved(rootIntent: Intent?) {
    onSwipedAway?.invoke()
  }

  override fun onStartCommand(intent: Intent?, flags: Int, startId: Int): Int {
    try {
      if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.R) {
        startForeground(NOTIFICATION_ID, makeNotification(), usedDevices())
      } else {
        startForeground(NOTIFICATION_ID, makeNotification())
      }
    } catch (error: RuntimeException) {
      // The app has gone out of sight just now, when it may no longer ask, or the user has yet to allow the microphone.
      // The call goes on as long as it can.
      stopSelf()
    }
    return START_NOT_STICKY
  }

  /** Android refuses to run the service for a device that the user hasn't allowed. */
  private fun usedDevices(): Int {
    val microphone = ServiceInfo.FOREGROUND_SERVICE_TYPE_MICROPHONE
    val isCameraAllowed = checkSelfPermission(Manifest.permission.CAMERA) == PackageManager.PERMISSION_GRANTED
    return if (isCameraAllowed) microphone or ServiceInfo.FOREGROUND_SERVICE_TYPE_CAMERA else microphone
  }

  /** Leads back to the app. */
  private fun makeNotification(): Notification {
    val appName = applicationInfo.loadLabel(packageManager)
    val builder = if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.O) {
      val channel = NotificationChannel(CHANNEL, appName, NotificationManager.IMPORTANCE_LOW)
      (getSystemService(NOTIFICATION_SERVICE) as NotificationManager).createNotificationChannel(channel)
      Notification.Builder(this, CHANNEL)
    } else {
      Notification.Builder(this)
    }
    packageManager.getLaunchIntentForPackage(packageName)?.let {
      builder.setContentIntent(PendingIntent.getActivity(this, 0, it, PendingIntent.FLAG_IMMUTABLE))
    }
    return builder
      .setContentTitle(appName)
      .setSmallIcon(android.R.drawable.sym_action_call)
      .setCategory(Notification.CATEGORY_CALL)
      .setOngoing(true)
      .build()
  }
}
