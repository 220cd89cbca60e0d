import { DictType } from '../../src/db/DictType';
import type { Session } from '../core/people/session';
import { onWrite, rows } from '../core/records/db';

interface Specs {
  colorId?: number;
  sizeId?: number;
}

type Order = (a: Specs, b: Specs) => number;

const known = new Map<number, Order>();
onWrite((kind) => {
  if (kind === '' || kind === 'sc_dict') known.clear();
});

const entriesOf = (typeId: number, unitId: number) =>
  rows<{ code: number; parent: number }>(
    `SELECT json_extract(data, '$.codeValue') code, json_extract(data, '$.parentCode') parent
     FROM rec WHERE kind = 'sc_dict' AND unitId = ? AND flag >= 0
     AND json_extract(data, '$.typeId') = ? ORDER BY json_extract(data, '$.showOrder'), id DESC`,
    unitId,
    typeId,
  );

/** By group, and within a group as the shop has put them. What isn't listed comes last. */
function placesOf(typeId: number, groupTypeId: number, unitId: number) {
  const groups = new Map(entriesOf(groupTypeId, unitId).map(({ code }, place) => [code, place]));
  const placeOf = ({ parent }: { parent: number }) => groups.get(parent) ?? groups.size;
  const entries = entriesOf(typeId, unitId).sort((a, b) => placeOf(a) - placeOf(b));
  const places = new Map(entries.map(({ code }, place) => [code, place]));
  return (code = 0) => places.get(code) ?? places.size;
}

/** Sorts by colour and size in the order of the shop's lists: ids say only what was entered first. */
export function specOrder({ unitId }: Pick<Session, 'unitId'>): Order {
  const kept = known.get(unitId);
  if (kept) return kept;
  const colorPlace = placesOf(DictType.color, DictType.colorGroup, unitId);
  const sizePlace = placesOf(DictType.size, DictType.sizeGroup, unitId);
  const order: Order = (a, b) =>
    colorPlace(a.colorId) - colorPlace(b.colorId) || sizePlace(a.sizeId) - sizePlace(b.sizeId);
  known.set(unitId, order);
  return order;
}
