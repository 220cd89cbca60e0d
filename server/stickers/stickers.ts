import { randomUUID } from 'node:crypto';
import {
  isKnownType,
  isSetUp,
  PasterType,
  type StickerFunction,
} from '../../src/stickers/stickerFunctions';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { caption } from '../core/records/captions';
import { row, rows } from '../core/records/db';
import { get, insert, type Rec, records, update } from '../core/records/record';
import { COUPON_KIND_STATE, shownCoupons, withoutGoods } from '../marketing/couponKinds';

/** Whose stickers the application can set up. */
const OWNER = 'vornex';

/** Shows the stickers that no shop has bound: here no post brings any. */
export const newStickersPath = '/web/stickers';

/** They belong to nobody before a shop binds them. */
const NOBODY: Session = { id: '', unitId: 0, shopId: 0, userId: 0, isBoss: false, origin: '' };

/** What is stored of a function: its coupons are there by their numbers. */
export type StoredFunction = Omit<StickerFunction, 'coupons'> & { couponIds?: number[] };

function withCode<K extends 'touchSticker' | 'blankSticker'>(
  kind: K,
  code: unknown,
): Rec<K> | undefined {
  const found = row<{ data: string }>(
    `SELECT data FROM rec WHERE kind = ? AND flag = 1 AND json_extract(data, '$.code') = ?`,
    kind,
    String(code ?? ''),
  );
  return found && JSON.parse(found.data);
}

/** A sticker that some shop has bound, of whatever business. */
export const boundSticker = (code: unknown) => withCode('touchSticker', code);

export function ownSticker(code: unknown, session: Session) {
  const sticker = boundSticker(code);
  return sticker?.unitId === session.unitId ? sticker : refuse('贴纸不存在或未绑定');
}

/** New stickers, each with the code that is printed on it. */
export function makeStickers(codes: string[] | number) {
  const own =
    typeof codes === 'number'
      ? Array.from({ length: codes }, () => randomUUID().slice(-12).toUpperCase())
      : codes;
  return own.map((code) => insert('blankSticker', { code, ownerType: OWNER }, NOBODY).code);
}

export const unboundCodes = () =>
  rows<{ code: string }>(
    `SELECT json_extract(data, '$.code') code FROM rec WHERE kind = 'blankSticker' AND flag = 1
     AND code NOT IN (SELECT json_extract(data, '$.code') FROM rec
       WHERE kind = 'touchSticker' AND flag = 1) ORDER BY id`,
  ).map(({ code }) => code);

function couponsOf({ couponIds = [] }: StoredFunction, session: Session) {
  const found = records('coupon', { ids: couponIds.join() || '0' }, session);
  const shown = new Map(shownCoupons(found, session).map((coupon) => [coupon.id, coupon]));
  return couponIds.flatMap((id) => {
    const coupon = shown.get(id);
    return coupon ? (withoutGoods(coupon) as Rec<'coupon'>) : [];
  });
}

const shopName = (sticker: Rec<'touchSticker'>, session: Session) =>
  String(caption('shopId', sticker.shopId, session) ?? '');

/** A sticker with all that it offers, for those who set it up. */
function wholeSticker(sticker: Rec<'touchSticker'>, session: Session) {
  const funcs: StoredFunction[] = sticker.funcs;
  return {
    ...sticker,
    shopName: shopName(sticker, session),
    funcs: funcs.map(
      ({ couponIds, ...func }): StickerFunction<Rec<'coupon'>> => ({
        ...func,
        ...(couponIds && { coupons: couponsOf({ couponIds, ...func }, session) }),
      }),
    ),
  };
}

/** For a list, without passwords. */
export const stickerRow = (sticker: Rec<'touchSticker'>, session: Session) => ({
  ...sticker,
  shopName: shopName(sticker, session),
  funcs: sticker.funcs.map(({ type, title, subTitle }: StoredFunction) => ({
    type,
    title,
    subTitle,
  })),
});

/** Anybody who holds a sticker may ask whose kind it is; what it offers is told to its own shop. */
export function seenSticker(code: unknown, session: Session) {
  const sticker = boundSticker(code);
  if (sticker?.unitId === session.unitId) return wholeSticker(sticker, session);
  if (!sticker && !withCode('blankSticker', code)) refuse('这不是可用的碰一碰贴纸');
  return { code, flag: sticker ? 1 : 0, ownerType: OWNER };
}

/** What customers find: only what is set up, with the coupons that they can use now. */
export function offeredFunctions(sticker: Rec<'touchSticker'>) {
  const { funcs } = wholeSticker(sticker, { ...NOBODY, unitId: sticker.unitId });
  return funcs
    .map(({ coupons, ...func }) => ({
      ...func,
      ...(coupons && {
        coupons: coupons.filter(({ flag }) => flag === COUPON_KIND_STATE.inForce),
      }),
    }))
    .filter(isSetUp);
}

/** Links that lead to one shop, and not to the business. */
const SHOP_LINKS: string[] = [PasterType.BuyGroup, PasterType.DianpingFav];

/** A function as another shop begins with it: its own place and people are still to be set up. */
function forOtherShop(func: StoredFunction): StoredFunction {
  const { shopInfo: _place, suggestions: _texts, wifiInfo: _network, docId: _code, ...rest } = func;
  const { link, ...shared } = rest;
  return { ...shared, ...(link && !SHOP_LINKS.includes(func.type) && { link }) };
}

/** Binding again what is bound to the shop already is no mistake: the first answer may have got lost. */
export function bindSticker(
  { code, shopId, fromCode }: Fields<'code' | 'shopId' | 'fromCode'>,
  session: Session,
) {
  const shop = get('shop', shopId, session);
  const bound = boundSticker(code);
  if (bound) {
    if (bound.unitId !== session.unitId) refuse('该贴纸已被其他商家绑定');
    if (bound.shopId === shop.id) return { val: bound.id };
    refuse(`该贴纸已绑定到“${shopName(bound, session)}”`);
  }
  if (!withCode('blankSticker', code)) refuse('这不是可用的碰一碰贴纸');
  const copied = fromCode ? ownSticker(fromCode, session) : undefined;
  const known: StoredFunction[] = copied?.funcs ?? [];
  const funcs = copied?.shopId === shop.id ? known : known.map(forOtherShop);
  const others = records('touchSticker', {}, session).filter((one) => one.shopId === shop.id);
  const name = others.length ? `${shop.name} ${others.length + 1}` : shop.name;
  const own = { code, ownerType: OWNER, name, subTitle: '', shopId: shop.id, funcs };
  return { val: insert('touchSticker', own, session).id };
}

interface FunctionChanges {
  added?: StickerFunction[];
  removed?: string[];
  /** The types that the sender knows, as they are to follow each other. */
  order?: string[];
}

/** What the sender doesn't know of stays where it is. */
export function changedFunctions(
  funcs: StoredFunction[],
  { added = [], removed = [], order = [] }: FunctionChanges,
) {
  const known = new Set(funcs.map(({ type }) => type));
  const isNew = ({ type }: StickerFunction) =>
    isKnownType(type) && !known.has(type) && Boolean(known.add(type));
  const left = [...funcs.filter(({ type }) => !removed.includes(type)), ...added.filter(isNew)];
  const moved = [...new Set(order)].flatMap(
    (wanted) => left.find(({ type }) => type === wanted) ?? [],
  );
  const next = moved.values();
  return left.map((func) => (moved.includes(func) ? (next.next().value as StoredFunction) : func));
}

export const saveFunctions = (
  sticker: Rec<'touchSticker'>,
  funcs: StoredFunction[],
  session: Session,
) => update('touchSticker', sticker.id, { funcs }, session);
