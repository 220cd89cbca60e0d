import { roundAmount } from '../../src/bill/editor/roundAmount';
import { coinMode, coinsPerUnit, type RoundMode } from '../../src/bill/RoundMode';
import { round } from '../../src/core/numbers/DecimalMath';
import { ParameterOwner, standardValue } from '../../src/core/parameters/parameters';
import { push } from './background/push';
import type { Session } from './people/session';
import { onWrite, rows } from './records/db';
import { get, insert, update } from './records/record';

type ShopScope = Pick<Session, 'shopId' | 'unitId' | 'decimals'>;

interface Param {
  id: number;
  code: string;
  val: string;
}

let cached = new Map<string, Map<string, Param>>();
onWrite((kind) => {
  if (kind === '' || kind === 'param') cached = new Map();
});

function savedOf(owner: ParameterOwner, ownerId: number) {
  const key = `${owner} ${ownerId}`;
  let known = cached.get(key);
  if (!known) {
    const found = rows<Param>(
      `SELECT id, json_extract(data, '$.code') code, json_extract(data, '$.val') val
       FROM rec WHERE kind = 'param' AND json_extract(data, '$.owner') = ?
       AND json_extract(data, '$.ownerId') = ?`,
      owner,
      ownerId,
    );
    known = new Map(found.map((parameter) => [parameter.code, parameter]));
    cached.set(key, known);
  }
  return known;
}

/** The owner behind the number that callers send. */
export const ownerOf = (ownerKind: unknown) =>
  (Object.keys(ParameterOwner) as ParameterOwner[]).find(
    (owner) => ParameterOwner[owner] === String(ownerKind),
  );

/** A value that was saved, or the standard one. */
export function param(owner: ParameterOwner, ownerId: number, code: string) {
  return savedOf(owner, ownerId).get(code)?.val ?? standardValue(owner, code);
}

/** Somebody has decided about it, even if for what is standard. */
export const isDecided = (owner: ParameterOwner, ownerId: number, code: string) =>
  savedOf(owner, ownerId).has(code);

/** Saves a value, and tells it to the other devices for which it holds. */
export function saveParam(
  owner: ParameterOwner,
  ownerId: number,
  code: string,
  val: unknown,
  session: Session,
) {
  const text = typeof val === 'object' ? JSON.stringify(val) : String(val ?? '');
  const known = savedOf(owner, ownerId).get(code);
  if (known) update('param', known.id, { val: text }, session);
  else insert('param', { owner, ownerId, code, val: text }, session);
  const to = { unitId: session.unitId, ...(owner === 'user' && { userId: ownerId }) };
  push({ type: 'KZMessageSysParamsUpdate', body: { code } }, to);
}

/** A parameter of the shop or of its unit, whoever of them has it. */
export function shopParam(code: string, { shopId, unitId }: ShopScope) {
  return (
    savedOf('shop', shopId).get(code)?.val ??
    savedOf('unit', unitId).get(code)?.val ??
    standardValue('shop', code) ??
    standardValue('unit', code)
  );
}

export const priceScale = (session: ShopScope) =>
  session.decimals ?? Number(shopParam('price_scale', session));

const ROUNDINGS = [
  'sales_roundoff_mode',
  'sales_price_roundoff_mode',
  'sales_detail_roundoff_mode',
];

/** The decimals of a shop's money, and how parts of a sale are rounded beyond these. */
export interface ShopMoney {
  decimals: number;
  coins?: RoundMode;
}

export const shopMoney = (session: ShopScope): ShopMoney => ({
  decimals: priceScale(session),
  coins: coinMode(ROUNDINGS.map((code) => Number(shopParam(code, session)) as RoundMode)),
});

/** The least that can be paid. */
export const smallestMoney = ({ decimals, coins }: ShopMoney) =>
  Math.max(1 / (coinsPerUnit(coins) ?? Number.POSITIVE_INFINITY), 10 ** -decimals);

/** An amount with as many decimals as the shop's money has. */
export const toPrice = (money: number, session: Session) => round(money, priceScale(session));

/** What comes off a sale: no smaller part than people pay with. */
export function toCoins(money: number, session: Session) {
  const { decimals, coins } = shopMoney(session);
  return roundAmount(money, coins, decimals);
}

/** What a piece costs, as the shop rounds its prices. */
export const roundPrice = (price: number, session: ShopScope) =>
  roundAmount(
    price,
    Number(shopParam('sales_price_roundoff_mode', session)) as RoundMode,
    priceScale(session),
  );

/** What goods come to together, as the shop rounds its bills. */
export const roundBill = (money: number, session: ShopScope) =>
  roundAmount(
    money,
    Number(shopParam('sales_roundoff_mode', session)) as RoundMode,
    priceScale(session),
  );

/** No more pieces may go out than the shop has. */
export const checksStock = (session: ShopScope) => shopParam('invinout_checknum', session) === '1';

const hasPriceTypes = (session: ShopScope) =>
  shopParam('enable_multiple_stdprice', session) === '1';

/** The number of the price at which the shop sells, unless a bill has another one. */
export const sellingPriceType = (session: ShopScope) =>
  (hasPriceTypes(session) && Number(shopParam('default_stdprice', session))) || 1;

/** That of goods on special offer. */
export const specialPriceType = (session: ShopScope) =>
  (hasPriceTypes(session) && Number(shopParam('sales_special_stdprice', session))) ||
  sellingPriceType(session);

/** That at which its shops pass goods on; 0 is what they cost. */
export function transferPriceType(session: ShopScope) {
  const type = Number(shopParam('movesumprice', session)) || 0;
  return hasPriceTypes(session) ? type : Math.min(type, 1);
}

/** Customers earn points, and pay with them. */
export const usesScore = (session: ShopScope) => shopParam('usescore', session) === '1';

/** Whether what was given away counts among the pieces that a bill has on average. */
export const countsGifts = (session: ShopScope) =>
  shopParam('buy_sum_avg_inc_gift', session) !== '0';

export const tenantOf = (session: Pick<Session, 'unitId'>): number =>
  get('unit', session.unitId, session).tenantId;
