import type { Fields, NamedSku } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { caption } from '../core/records/captions';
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

/** Pieces bring back what was taken off their goods; a colour or size that nobody has entered they would leave nameless there. */
export function checkCodes(sku: Fields<'tenantSpuId' | 'colorId' | 'sizeId'>, session: Session) {
  const [colorId, sizeId] = [Number(sku.colorId) || 0, Number(sku.sizeId) || 0];
  const style = styleOf(sku.tenantSpuId, session);
  if (!style || comesIn(style, colorId, sizeId)) return;
  const isNamed = (field: 'colorId' | 'sizeId', code: number) =>
    !code || caption(field, code, session);
  if (isNamed('colorId', colorId) && isNamed('sizeId', sizeId)) return;
  refuse(`${style.name}没有此颜色尺码`);
}

/** By its code, colour and size: others of the style may have what this one lacks. */
export function skuTitle({ tenantSpuId, colorId, sizeId }: NamedSku, session: Session) {
  const names = [caption('colorId', colorId, session), caption('sizeId', sizeId, session)];
  return [styleOf(tenantSpuId, session)?.code, ...names].filter(Boolean).join(' ');
}
