package app.quillo.timer

import android.os.Handler
import android.os.Looper
import expo.modules.kotlin.Promise
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

/** Waits that go on while another application is in front, where the scripts' own timers stand still. */
class BackgroundTimerModule : Module() {
  private val handler = Handler(Looper.getMainLooper())

  override fun definition() = ModuleDefinition {
    Name("BackgroundTimer")

    AsyncFunction("wait") { ms: Double, promise: Promise ->
      handler.postDelayed({ promise.resolve(null) }, ms.toLong())
    }
  }
}
