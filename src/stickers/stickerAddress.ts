import { AppConfig } from '../core/AppConfig';
import { tagIn } from '../core/StickerLinks';

/** What customers open: it stands in the sticker's QR code, and in its chip. */
export const stickerAddress = (code: string) =>
  `${AppConfig.amktweb}/vxtag/#/link?code=${encodeURIComponent(code)}`;

const TYPED = /^[\w-]{4,40}$/;

/** Which sticker was scanned, or named by what is printed on it. */
export function stickerCodeIn(text: string) {
  const typed = text.trim();
  return tagIn(typed)?.code ?? (TYPED.test(typed) ? typed : undefined);
}
