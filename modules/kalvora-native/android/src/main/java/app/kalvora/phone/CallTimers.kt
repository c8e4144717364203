package app.kalvora.phone

import com.facebook.react.bridge.Arguments
import com.facebook.react.bridge.ReactContext
import com.facebook.react.jstasks.HeadlessJsTaskConfig
import com.facebook.react.jstasks.HeadlessJsTaskContext

/** JavaScript registers a task of this name, which never ends by itself. */
private const val TASK = "Call"

/**
 * JavaScript's timers stand still while the app is out of sight, unless a task runs: a call would lose its connection
 * for good, and ring on when nobody calls any more.
 */
class CallTimers {
  private var task: Int? = null

  fun start(context: ReactContext) {
    if (task == null) {
      val config = HeadlessJsTaskConfig(TASK, Arguments.createMap(), 0, true)
      task = HeadlessJsTaskContext.getInstance(context).startTask(config)
    }
  }

  fun stop(context: ReactContext) {
    task?.let { HeadlessJsTaskContext.getInstance(context).finishTask(it) }
    task = null
  }
}
