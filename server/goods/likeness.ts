import { longWork, planLongWork, waitingWork } from '../core/background/longWork';
import { colorMark, findPicture } from '../core/documents/pictures';
import { refuse, type Session } from '../core/people/session';
import { row, rows, run } from '../core/records/db';
import { stylesFor } from './styleFilter';

const FARTHEST = 90;

type Color = [red: number, green: number, blue: number];

const colorIn = (text: string): Color | undefined => {
  const [, hex] = /-([0-9a-f]{6})$/.exec(text) ?? [];
  if (!hex) return;
  return [0, 2, 4].map((at) => Number.parseInt(hex.slice(at, at + 2), 16)) as Color;
};

const goodsWithCovers = (session: Session) =>
  stylesFor({ flag: 1, servFlag: 0 }, session).map(({ id, docId }) => ({
    id,
    cover: String(docId ?? '').split(',')[0],
  }));

/** A photo that is older than the colours at the end of their ids, and hasn't its own noted yet. */
const photoWithoutColor = (session: Session) =>
  row<{ id: string }>(
    `SELECT id FROM file WHERE type = 'image/jpeg' AND id IN (SELECT value FROM json_each(?))
     AND id NOT GLOB '*-??????' AND id NOT IN (SELECT id FROM photoColor) LIMIT 1`,
    JSON.stringify(goodsWithCovers(session).map(({ cover }) => cover)),
  )?.id;

async function findColor(session: Session) {
  const id = photoWithoutColor(session);
  const photo = id && findPicture(id);
  return photo ? { id, color: await colorMark(photo.type, photo.content) } : undefined;
}

longWork(
  'photoColors',
  (_after, _session, found) => {
    if (!found) return 0;
    run('INSERT INTO photoColor VALUES(?, ?)', found.id, found.color);
    return 1;
  },
  findColor,
);

const distance = (a: Color, b: Color) => Math.hypot(...a.map((value, at) => value - b[at]));

/**
 * Stands for a service that recognises goods: those whose colour is near that in the middle of the photo,
 * the nearest first. Old photos are looked into from the first search on, which takes a while.
 */
export function findLikeness(docId: unknown, session: Session) {
  const photo = findPicture(String(docId ?? ''));
  if (photo?.type !== 'image/jpeg') refuse('请上传照片');
  const wanted = colorIn(String(docId)) ?? refuse('照片无法识别，请重新拍摄');
  const isReading = waitingWork('photoColors', session).length > 0;
  if (!isReading && photoWithoutColor(session)) planLongWork('photoColors', session);
  const noted = new Map(
    rows<{ id: string; color: string }>('SELECT id, color FROM photoColor').map(({ id, color }) => [
      id,
      color,
    ]),
  );
  return goodsWithCovers(session)
    .flatMap(({ id, cover }) => {
      const color = colorIn(noted.get(cover) ?? cover);
      const far = color ? distance(color, wanted) : Number.POSITIVE_INFINITY;
      return far <= FARTHEST ? [{ tenantSpuId: id, far }] : [];
    })
    .sort((a, b) => a.far - b.far)
    .map(({ tenantSpuId }) => ({ tenantSpuId }));
}
