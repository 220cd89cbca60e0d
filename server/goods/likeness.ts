import { type Color, colorOf } from '../core/colorOf';
import { findPicture } from '../core/pictures';
import { refuse, type Session } from '../core/session';
import { stylesFor } from './styleFilter';

const FARTHEST = 90;

/** A picture's id ends with its colour. */
function colorOfGoods(docId: unknown): Color | undefined {
  const [, hex] = /-([0-9a-f]{6})$/.exec(String(docId ?? '').split(',')[0]) ?? [];
  if (!hex) return;
  return [0, 2, 4].map((at) => Number.parseInt(hex.slice(at, at + 2), 16)) as Color;
}

const distance = (a: Color, b: Color) => Math.hypot(...a.map((value, at) => value - b[at]));

/**
 * Stands for a service that recognises goods: those whose colour is near that in the middle of the photo,
 * the nearest first.
 */
export function findLikeness(docId: unknown, session: Session) {
  const photo = findPicture(String(docId ?? ''));
  if (photo?.type !== 'image/jpeg') refuse('请上传照片');
  let wanted: Color;
  try {
    wanted = colorOf(photo.content);
  } catch {
    return refuse('照片无法识别，请重新拍摄');
  }
  return stylesFor({ flag: 1, servFlag: 0 }, session)
    .flatMap(({ id, docId: picture }) => {
      const color = colorOfGoods(picture);
      const far = color ? distance(color, wanted) : Number.POSITIVE_INFINITY;
      return far <= FARTHEST ? [{ tenantSpuId: id, far }] : [];
    })
    .sort((a, b) => a.far - b.far)
    .map(({ tenantSpuId }) => ({ tenantSpuId }));
}
