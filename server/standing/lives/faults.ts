import { RechargeBillSrcType } from '../../../src/bill/RechargeBillSrcType';
import { minus, plus, times } from '../../../src/core/numbers/DecimalMath';
import { isUnsold } from '../../bill/unsold';
import type { Bill } from '../../core/billKinds';
import type { Form } from '../../core/people/session';
import { total } from '../../core/records/ledger';
import { find, records } from '../../core/records/record';
import { COUPON_STATE } from '../../marketing/promotions';
import { sumOf } from '../stories/holdings';
import { SESSION } from '../stories/storyShop';
import { type Life, type Saved, VOUCHERS } from './Life';

/** Of what customers pay, sales give back so much, and a coupon from so much on. */
const CASH_BACK = 0.1;
export const COUPON_FROM = 300;

const ROUNDING = 0.1;
/** Prices of several pieces are rounded down when these come back. */
const ROUNDED_DOWN = 1;

/** What a customer has gained, or lost, beyond what rounding explains. */
const isGain = (money: number, { ways }: Life) =>
  money > (ways.decimals ? ROUNDING : 1) || money < -ROUNDED_DOWN;

/** Something that isn't as it should be. */
export interface Fault {
  what: string;
  found: unknown;
  right: unknown;
}

const inForce = (kind: 'sale' | 'recharge', compId: number) =>
  (records(kind, { compId, flag: 1 }, SESSION) as Bill[]).filter((bill) => !isUnsold(bill));

const worthOn = (life: Life, bill: Saved) =>
  life.waits(bill) ? 0 : sumOf(life.page(bill).details, 'moneyForReturn');

/** What somebody has paid for goods that he has, and how much of it with gifts. What he gave away may have been unpaid. */
function paidForGoods(life: Life, compId: number) {
  const own = life.ofKind('sale').filter(({ form }) => form.main.compId === compId);
  const worth = plus(0, ...own.map((bill) => worthOn(life, bill)));
  // Whoever got a recharge back that he had spent owes that, too, and no goods for it.
  const unpaid = own.map((bill) => life.page(bill).main.unpaidMoney ?? 0);
  const debts = Math.min(-life.purse(compId).balance, plus(0, ...unpaid));
  const owed = Math.max(0, minus(debts, life.givenAway));
  const sales = inForce('sale', compId) as Form[];
  // What his vouchers have paid isn't in the price of his goods.
  const paid = plus(Math.max(0, minus(worth, owed)), sumOf(sales, 'grouponPaid'));
  return { paid, gifts: Math.max(0, sumOf(sales, 'giftPaid')) };
}

/** Cash and coupons are for money that was paid for goods which somebody still has. */
function gains(life: Life): Fault[] {
  const buyers = life.people;
  const money = buyers.map((compId) => paidForGoods(life, compId));
  const paid = sumOf(money, 'paid');
  const given = buyers.flatMap((compId) =>
    inForce('recharge', compId).filter(({ srcType }) => srcType === RechargeBillSrcType.billedCash),
  );
  const cash = sumOf(given as Form[], 'giftsMoney');
  const right = times(CASH_BACK, Math.max(0, minus(paid, sumOf(money, 'gifts'))));
  // Where money has no decimals, each sale's cash is rounded.
  const rounding = life.ways.decimals ? ROUNDING : given.length;
  const isSpent = buyers.some((compId) => life.purse(compId).giftBalance <= 0);
  const coupons = buyers
    .flatMap((custId) => records('custCoupon', { custId, flag: COUPON_STATE.usable }, SESSION))
    .filter(({ givenBillId: id }) => find('sale', id, SESSION) ?? find('order', id, SESSION));
  const ordered = life.ofKind('order').flatMap(({ form }) => form.payways);
  const most = Math.floor(plus(paid, sumOf(ordered, 'money'), ROUNDING) / COUPON_FROM);
  return [
    ...(cash > plus(right, rounding) && !isSpent
      ? [{ what: 'cash back', found: cash, right }]
      : []),
    ...(coupons.length > most ? [{ what: 'coupons', found: coupons.length, right: most }] : []),
  ];
}

/** What the shop has got is in goods that are out, or its customers' own. */
function books(life: Life): Fault[] {
  // Of what a phone is to pay, his own money is put aside.
  if (life.bills.some((bill) => life.waits(bill))) return [];
  const own = plus(0, ...life.people.map((compId) => life.purse(compId).balance));
  const gifts = sumOf(
    life.people.flatMap((compId) => inForce('sale', compId)) as Form[],
    'giftPaid',
  );
  const worth = life.ofKind('sale').map((sale) => worthOn(life, sale));
  const inAdvance = life.ofKind('pass', 'rank').map(({ form }) => form.main.totalMoney);
  const found = minus(life.received, own, ...inAdvance);
  const right = plus(...worth, -gifts, life.givenAway);
  return isGain(minus(right, found), life) ? [{ what: 'books', found, right }] : [];
}

const scores = (life: Life) => life.people.map((compId) => total('score', compId));

function recalculated(life: Life): Fault[] {
  const right = scores(life);
  life.ask('vx-rofa-recalculationRofaScore');
  const found = scores(life);
  const isSame = found.every((score, index) => Math.abs(score - right[index]) <= 0.02);
  return isSame ? [] : [{ what: 'recalculated points', found, right }];
}

/** What has to be right after whatever customers do. */
export const faultsNow = (life: Life) => [...gains(life), ...books(life), ...recalculated(life)];

/** What nobody has who has brought everything back. */
export function faultsAtEnd(life: Life): Fault[] {
  const purses = life.people.map((compId) => life.purse(compId));
  // What somebody gave away may have been paid with gifts.
  const own = plus(sumOf(purses, 'balance'), sumOf(purses, 'giftBalance'));
  const gained = minus(plus(own, life.givenAway), life.received);
  const kept = life.people.flatMap((compId) => {
    const has = {
      gifts: total('gift', compId),
      points: total('score', compId),
      coupons: records('custCoupon', { custId: compId, flag: COUPON_STATE.usable }, SESSION).length,
      level: find('sc_user_cust', compId, SESSION)?.rank ?? 0,
    };
    return Object.entries(has).map(([what, found]) => ({
      what: `${what} of ${life.nameOf(compId)}`,
      found,
      right: 0,
    }));
  });
  const vouchers = find('grouponCoupon', life.voucher.id, SESSION)?.count;
  return [
    ...(vouchers === VOUCHERS ? [] : [{ what: 'vouchers', found: vouchers, right: VOUCHERS }]),
    ...(isGain(gained, life) ? [{ what: 'money', found: gained, right: 0 }] : []),
    ...kept.filter(({ what, found }) =>
      what.startsWith('gifts') && life.givenAway ? found > ROUNDING : Math.abs(found) > ROUNDING,
    ),
  ];
}
