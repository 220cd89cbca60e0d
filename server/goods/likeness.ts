import { decode } from 'jpeg-js';
import { findPicture } from '../core/pictures';
import { refuse, type Session } from '../core/session';
import { stylesFor } from './styleFilter';

type Color = [red: number, green: number, blue: number];

/** How much of the photo's width and height counts: what the camera was held at. */
const MIDDLE = 0.25;
const FARTHEST = 90;
const MOST_MEGAPIXELS = 12;

const average = (values: number[]) =>
  values.reduce((sum, value) => sum + value, 0) / (values.length || 1);

/** The colour in the middle of a photo. */
function colorOf(content: Uint8Array): Color {
  const { width, height, data } = decode(content, {
    useTArray: true,
    maxResolutionInMP: MOST_MEGAPIXELS,
  });
  const channels: number[][] = [[], [], []];
  const from = (size: number) => Math.floor((size * (1 - MIDDLE)) / 2);
  for (let y = from(height); y < height - from(height); y += 1) {
    for (let x = from(width); x < width - from(width); x += 1) {
      const place = (y * width + x) * 4;
      for (const [at, channel] of channels.entries()) channel.push(data[place + at]);
    }
  }
  return channels.map(average) as Color;
}

/** The demonstration goods name their colour at the end of their picture's id. */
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
