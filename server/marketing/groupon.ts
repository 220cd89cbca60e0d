import type { SaleForm } from '../../src/bill/saleForm';
import type { Bill } from '../core/billKinds';
import { refuse, type Session } from '../core/people/session';
import { find, get, type Rec, records, roundMoney, update } from '../core/records/record';
import { say } from '../core/texts/say';

interface Used {
  coupon: { id: number; code?: string };
  useCount: number;
}

const KIND = 'grouponCoupon';
/** The platform that sells them. */
const PLATFORM = { code: 'DYLK', name: '团购券' };

type Paying = Pick<SaleForm, 'payways' | 'billGroupon'>;

const usedIn = ({ billGroupon }: Paying) => (billGroupon?.coupons ?? []) as Used[];

/** A shop takes vouchers when a platform has sold some for it. */
export const grouponPlatforms = (session: Session) =>
  records(KIND, {}, session).length ? [{ ...PLATFORM, name: say(PLATFORM.name) }] : [];

export const findVouchers = (code: unknown, session: Session) =>
  records(KIND, { code: String(code ?? ''), flag: 1 }, session)
    .filter(({ count }) => count > 0)
    .map(({ id, code: own, title, dealMarketPrice, count }) => ({
      id,
      code: own,
      title,
      dealMarketPrice,
      count,
    }));

/** What vouchers pay of a bill: never more than they are worth, and only for who knows their code or had them on it. */
export function grouponMoney(form: Paying, saved: Paying | undefined, session: Session) {
  const used = usedIn(form);
  if (!used.length) return 0;
  if (new Set(used.map(({ coupon }) => coupon.id)).size < used.length) refuse('团购券重复使用');
  const known = saved ? usedIn(saved) : [];
  const worth = used.map(({ coupon, useCount }) => {
    const own = get(KIND, coupon.id, session);
    const isKnown = known.some((one) => one.coupon.id === own.id);
    if (!isKnown && String(coupon.code ?? '').trim() !== own.code) refuse('团购券的券码不正确');
    if (!(useCount > 0) || own.count < useCount) refuse(`团购券${own.code}已使用`);
    return own.dealMarketPrice * useCount;
  });
  const money = Number(form.billGroupon?.deductionMoney) || 0;
  if (money < 0 || money > roundMoney(worth.reduce((sum, one) => sum + one, 0))) {
    refuse('团购券抵扣金额不符');
  }
  return money;
}

/** How details and lists know the vouchers of a bill. */
export function describeGroupon(form: Paying, session: Session) {
  const used = usedIn(form);
  const { billGroupon } = form;
  if (!billGroupon || !used.length) return undefined;
  const titles = used.map(
    ({ coupon }) => (find(KIND, coupon.id, session) as Rec<'grouponCoupon'>).title,
  );
  const consumeCount = used.reduce((sum, { useCount }) => sum + useCount, 0);
  const { code: platform } = PLATFORM;
  return {
    ...billGroupon,
    platform,
    label: titles.join('、'),
    consumeCount,
    consumeFlag: 1,
    revokeFlag: 0,
  };
}

/** Takes the vouchers of a bill from the customer (-1), or gives them back (1). */
export function moveVouchers(form: Paying, direction: 1 | -1, session: Session) {
  for (const { coupon, useCount } of usedIn(form)) {
    const { count } = get(KIND, coupon.id, session);
    update(KIND, coupon.id, { count: count + direction * useCount }, session);
  }
}

const REVOKED = 2;

/** The customer has the vouchers of a bill back, or they pay it again, and the bill says so. */
function markVouchers({ id, kind, form }: Bill, revokeFlag: number, session: Session) {
  moveVouchers(form, revokeFlag ? 1 : -1, session);
  const billGroupon = { ...form.billGroupon, revokeFlag };
  update(kind, id, { form: { ...form, billGroupon } }, session);
}

export const hasVouchers = ({ form }: Bill) =>
  usedIn(form).length > 0 && form.billGroupon?.revokeFlag !== REVOKED;

export function revokeVouchers(bill: Bill, session: Session) {
  if (hasVouchers(bill)) markVouchers(bill, REVOKED, session);
}

export const areVouchersBack = ({ form }: Bill) => form.billGroupon?.revokeFlag === REVOKED;

export const spendVouchersAgain = (bill: Bill, session: Session) => markVouchers(bill, 0, session);

/** The vouchers of a bill that came back, and have paid elsewhere since. */
export const vouchersReused = (bill: Bill, session: Session): string[] =>
  (areVouchersBack(bill) ? usedIn(bill.form) : [])
    .map(({ coupon, useCount }) => ({ ...get(KIND, coupon.id, session), useCount }))
    .filter(({ count, useCount }) => count < useCount)
    .map(({ title }) => title);
