package app.kalvora.phone

import android.media.AudioManager
import android.media.AudioRecordingConfiguration
import android.os.Build
import android.os.Handler
import android.os.Looper

/**
 * Since Android 10, a call or another app can take the microphone from a recording, which then goes on without a sound.
 * Start it before the recording.
 */
class MicrophoneWatch(private val audioManager: AudioManager, private val onTaken: () -> Unit) {
  /** Other apps' recordings, which may fall silent to make way for the app's own. */
  private var others = emptySet<Int>()

  /** The recordings that have got sound since the start. */
  private val heard = mutableSetOf<Int>()

  private val callback = object : AudioManager.AudioRecordingCallback() {
    override fun onRecordingConfigChanged(recordings: List<AudioRecordingConfiguration>) {
      if (Build.VERSION.SDK_INT >= Build.VERSION_CODES.Q) {
        val (silenced, sounding) = recordings.partition { it.isClientSilenced }
        heard.addAll(sounding.map { it.clientAudioSessionId } - others)
        if (silenced.any { it.clientAudioSessionId in heard }) {
          onTaken()
        }
      }
    }
  }

  fun start() {
    heard.clear()
    others = audioManager.activeRecordingConfigurations.map { it.clientAudioSessionId }.toSet()
    audioManager.registerAudioRecordingCallback(callback, Handler(Looper.getMainLooper()))
  }

  fun stop() {
    audioManager.unregisterAudioRecordingCallback(callback)
  }
}
