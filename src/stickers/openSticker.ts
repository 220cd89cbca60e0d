import { captureSession } from '../core/loading/captureSession';
import { navigationRef } from '../navigation/navigationRef';
import { StickerSvc } from './StickerSvc';
import { stickerAddress } from './stickerAddress';

const OWN = 'vornex';

/** Whoever goes back from binding the sticker finds the list of those that are there. */
function openBindScreen(code: string) {
  navigationRef.navigate('TouchTickerStack');
  navigationRef.navigate('TouchStickerBind', { code });
}

/** A sticker was opened in the application: a new one is bound, another one shows what customers find. */
export async function openSticker(code: string) {
  const isSameSession = captureSession();
  const { ownerType = '', flag } = await StickerSvc.get(code);
  if (ownerType.toLowerCase() !== OWN || !isSameSession()) return;
  if (flag === 1) navigationRef.navigate('WebScreen', { url: stickerAddress(code) });
  else openBindScreen(code);
}
