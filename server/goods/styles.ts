import type { Session } from '../core/people/session';
import { onWrite } from '../core/records/db';
import { find } from '../core/records/record';
import type { Style } from './styleFilter';

let known = new Map<string, Style | undefined>();
onWrite((kind) => {
  if (kind === '' || kind === 'dres_style') known = new Map();
});

/** A goods style to read from: bills ask for the same ones again and again. */
export function styleOf(id: unknown, session: Pick<Session, 'unitId'>) {
  const key = `${session.unitId} ${id}`;
  if (!known.has(key)) known.set(key, find('dres_style', id, session));
  return known.get(key);
}

/** Goods outside the clothing trade have no sizes: theirs is 0. */
const has = (ids: unknown, id: number) =>
  String(ids || 0)
    .split(',')
    .includes(String(id));

export const comesIn = ({ colorIds, sizeIds }: Style, colorId: number, sizeId: number) =>
  has(colorIds, colorId) && has(sizeIds, sizeId);
