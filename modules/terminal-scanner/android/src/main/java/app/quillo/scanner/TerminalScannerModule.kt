package app.quillo.scanner

import android.content.BroadcastReceiver
import android.content.Context
import android.content.Intent
import android.content.IntentFilter
import androidx.core.content.ContextCompat
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

private const val SCANNED = "PDA_RECEIVE"

/** The broadcasts with which terminals tell of a scan, each with the name of its code. */
private val CODE_NAMES = mapOf(
  // Every terminal that lets its owner choose them can send these.
  "app.quillo.SCAN" to "code",
  "android.intent.ACTION_DECODE_DATA" to "barcode_string",
  "android.intent.action.SCANRESULT" to "value",
  "com.android.server.scannerservice.broadcast" to "scannerdata",
  "com.sunmi.scanner.ACTION_DATA_CODE_RECEIVED" to "data",
  "nlscan.action.SCANNER_RESULT" to "SCAN_BARCODE1"
)

/** Hears the scanner that is built into a handheld terminal. */
class TerminalScannerModule : Module() {
  private var listeningContext: Context? = null

  private val receiver = object : BroadcastReceiver() {
    override fun onReceive(context: Context, intent: Intent) {
      val code = intent.getStringExtra(CODE_NAMES[intent.action])
      if (!code.isNullOrEmpty()) sendEvent(SCANNED, mapOf("code" to code))
    }
  }

  private fun stop() {
    listeningContext?.unregisterReceiver(receiver)
    listeningContext = null
  }

  override fun definition() = ModuleDefinition {
    Name("TerminalScanner")
    Events(SCANNED)

    OnStartObserving {
      val context = appContext.reactContext
      if (context != null && listeningContext == null) {
        val filter = IntentFilter()
        CODE_NAMES.keys.forEach { filter.addAction(it) }
        // The scanner's own application sends them.
        ContextCompat.registerReceiver(context, receiver, filter, ContextCompat.RECEIVER_EXPORTED)
        listeningContext = context
      }
    }

    OnStopObserving { stop() }
    OnDestroy { stop() }
  }
}
