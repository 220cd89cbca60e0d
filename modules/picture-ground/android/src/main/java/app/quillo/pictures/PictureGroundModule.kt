package app.quillo.pictures

import android.graphics.Bitmap
import android.graphics.BitmapFactory
import android.graphics.Canvas
import android.graphics.Color
import android.net.Uri
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import java.io.File

private const val QUALITY = 95

/** Android makes black of whatever shows through a picture that becomes a JPEG. */
class PictureGroundModule : Module() {
  private fun read(address: String, options: BitmapFactory.Options? = null): Bitmap? {
    val resolver = appContext.reactContext?.contentResolver
    return resolver?.openInputStream(Uri.parse(address))?.use {
      BitmapFactory.decodeStream(it, null, options)
    }
  }

  /** Gives the address of the picture on white, or its own where nothing shows through. */
  private fun onWhite(address: String): String {
    val head = BitmapFactory.Options().apply { inJustDecodeBounds = true }
    read(address, head)
    if (head.outMimeType == "image/jpeg") return address
    val picture = read(address)
    if (picture == null || !picture.hasAlpha()) return address
    val ground = Bitmap.createBitmap(picture.width, picture.height, Bitmap.Config.ARGB_8888)
    val canvas = Canvas(ground)
    canvas.drawColor(Color.WHITE)
    canvas.drawBitmap(picture, 0f, 0f, null)
    val file = File.createTempFile("white", ".jpg", appContext.cacheDirectory)
    file.outputStream().use { ground.compress(Bitmap.CompressFormat.JPEG, QUALITY, it) }
    return Uri.fromFile(file).toString()
  }

  override fun definition() = ModuleDefinition {
    Name("PictureGround")

    AsyncFunction("onWhite") { address: String -> onWhite(address) }
  }
}
