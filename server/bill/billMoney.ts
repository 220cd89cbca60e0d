import { BillCustomPayModelType } from '../../src/bill/BillCustomPayModelType';
import { goodsThen } from '../../src/bill/editor/goodsThen';
import { isGivenBack } from '../../src/bill/payment/onlineWays';
import { PayMode } from '../../src/bill/StoredPayRules';
import type { SaleForm, SaleFormPayWay, SaleFormSpecial } from '../../src/bill/saleForm';
import { Generals } from '../../src/core/rights/Generals';
import type { Bill, BillKind } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { roundBill, shopParam, toPrice } from '../core/params';
import { maySee } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { amount, CENT, moneyOf, sum } from '../core/records/amounts';
import { value } from '../core/records/db';
import { type Counted, total } from '../core/records/ledger';
import { find, roundMoney, settingOf } from '../core/records/record';
import { linesMoney, linesOf, type PricedGoods } from './billLines';
import { cashBackBill } from './cashBackBill';

/** Paid less due: what the bill leaves as credit, or below 0 as debt. */
export function billBalance(bill: Bill) {
  const { form, due, storedPaid, giftPaid, grouponPaid = 0, prepaid = 0, lapsed = 0 } = bill;
  const others = storedPaid + giftPaid + grouponPaid + prepaid - lapsed;
  return roundMoney(accountMoney(form.payways) + others - due);
}

/** Whether a bill that was changed moves its customer's money as before. */
export const movesSame = (old: Bill, { compId, due, payMoney }: Bill) =>
  old.compId === compId && old.due === due && old.payMoney === payMoney;

type Apart = Partial<Pick<Bill, 'actMoney' | 'coupMoney' | 'verified'>>;

/** What a bill costs besides, and what it is let off, goes the way of its other money: -1 where that goes out. */
export const wayOfMoney = ({ actMoney = 0, coupMoney = 0, verified = 0 }: Apart, goods: number) =>
  sum([goods, -actMoney, -coupMoney, -verified]) < 0 ? -1 : 1;

/** What a sale was to cost without what else was settled or brought back with it: as the till promises for it. */
export const ownPrice = ({ dueAlone, due }: Pick<Bill, 'dueAlone' | 'due'>) => dueAlone ?? due;

export const isPrincipal = ({ typeId }: SaleFormPayWay) =>
  Number(typeId) === BillCustomPayModelType.balancePay;

export const isStored = (payway: SaleFormPayWay) =>
  isPrincipal(payway) || Number(payway.typeId) === BillCustomPayModelType.storedGiftPay;

export const accountMoney = (payways: SaleFormPayWay[]) =>
  moneyOf(payways.filter((payway) => !isStored(payway) && Number(payway.payFlag) === 1));

/** Goods that were taken off a supplier's bill when it was scanned still belong to its sum. */
export const REMOVED_GOODS = '00010';

/** What the money of a form follows from. */
export interface MoneyForm {
  main: Pick<SaleForm['main'], 'id' | 'favorMoney' | 'otherCost'>;
  details?: PricedGoods[];
  specials?: SaleFormSpecial[];
}

/** Money that a form names as a line of its own beside the goods. */
export const specialMoney = (
  { specials = [] }: Pick<MoneyForm, 'specials'>,
  code: string,
  session: Session,
) =>
  sum(
    specials
      .filter(
        ({ matId, matCode }) => (matCode ?? find('specialGoods', matId, session)?.code) === code,
      )
      .map(({ money }) => Math.abs(amount(money))),
  );

export const otherCostOf = (form: MoneyForm, session: Session) =>
  amount(form.main.otherCost) || specialMoney(form, '00008', session);

export const favorOf = (form: MoneyForm, session: Session) =>
  amount(form.main.favorMoney) || specialMoney(form, '00000', session);

/** Where a bill settles debts, the change that its own goods are too cheap for is wiped off these. */
export const wipedOffDebts = (
  { due, verified, favorMoney }: Pick<Bill, 'due'> & Fields<'verified' | 'favorMoney'>,
  price: number,
) => (due >= 0 && verified < 0 ? Math.min(Math.max(0, -price), amount(favorMoney)) : 0);

/** What the goods of a form come to, rounded as the shop rounds its bills: the same ones as on the day of their saved bill. */
export function roundedGoods(
  form: Pick<MoneyForm, 'details'>,
  session: Session,
  saved?: Bill,
  off = 0,
) {
  const exact = linesMoney(form.details ?? [], session);
  const isSame = saved && exact === moneyOf(linesOf(saved.id));
  const then = isSame ? goodsThen(exact, { ...saved, off }) : undefined;
  return then ?? roundBill(exact, session);
}

/** The goods with other costs, less what was let off. */
export function plainDue(kind: BillKind, form: MoneyForm, session: Session) {
  const goods = linesMoney(form.details ?? [], session);
  const saved = find(kind, form.main.id, session) as Bill | undefined;
  const money = kind === 'order' ? roundedGoods(form, session, saved) : goods;
  const size = Math.abs(money) + otherCostOf(form, session) - favorOf(form, session);
  return { due: toPrice(goods < 0 ? -size : size, session) };
}

/** What a form takes of a customer's principal and of his gift money, as it names them. */
const ownMoney = (payways: SaleFormPayWay[]) =>
  [BillCustomPayModelType.balancePay, BillCustomPayModelType.storedGiftPay].map((type) =>
    moneyOf(payways.filter(({ typeId }) => Number(typeId) === type)),
  );

/** Whether principal and gift money pay as one, and nobody chooses between them. */
export const isOnePurse = (session: Session) =>
  Number(settingOf('rechargePayMode', session).payMode) !== PayMode.SeparatePay;

/**
 * With one purse for both kinds of money, principal goes first. Of the principal so much isn't free. A changed
 * bill may keep what it had, whatever the customer owes or has spent since.
 */
export function splitStored(
  payways: SaleFormPayWay[],
  compId: number,
  session: Session,
  boundMoney = 0,
  kept?: Pick<Bill, 'id' | 'storedPaid' | 'giftPaid' | 'form'>,
) {
  const { storedPaid: keptStored = 0, giftPaid: keptGift = 0, form } = kept ?? {};
  const [stored, gift] = ownMoney(payways);
  if (!stored && !gift) return { storedPaid: 0, giftPaid: 0 };
  const [storedBefore, giftBefore] = ownMoney(form?.payways ?? []);
  if (stored === storedBefore && gift === giftBefore) {
    return { storedPaid: keptStored, giftPaid: keptGift };
  }
  if (!compId) refuse('请选择客户后再使用储值支付');
  const free = roundMoney(principalOf(compId, session) - boundMoney);
  const available = Math.max(0, free, keptStored);
  const fromGift = isOnePurse(session) ? Math.max(0, Math.min(stored, stored - available)) : 0;
  const storedPaid = roundMoney(stored - fromGift);
  const giftPaid = roundMoney(gift + fromGift);
  if (storedPaid > 0 && storedPaid > available + CENT) refuse('储值余额不足');
  const availableGift = Math.max(total('gift', compId) - ownCashLeft(compId, kept?.id), keptGift);
  if (giftPaid > 0 && giftPaid > availableGift + CENT) {
    // In one purse nobody has chosen gift money.
    refuse(gift > 0 ? '赠送金余额不足' : '储值余额不足');
  }
  return { storedPaid, giftPaid };
}

/** Where debts and recharged money are kept apart, only the latter can be spent. */
export const keepsDebtApart = (session: Session) =>
  shopParam('rofa_enable_verification', session) === '1';

export function principalOf(custId: number, session: Session) {
  const stored = total('stored', custId);
  return keepsDebtApart(session) ? stored : roundMoney(stored + total('balance', custId));
}

export const mayOwe = (session: Session) => shopParam('sales_bill_allow_balance', session) === '1';

/** What a customer had of something before a bill; below 0 what he owed. */
export const hadBefore = (bill: number, custId: number, ...kinds: Counted[]) =>
  value(
    'SELECT sum(num) FROM flow WHERE what IN (SELECT value FROM json_each(?)) AND a = ? AND bill < ?',
    JSON.stringify(kinds),
    custId,
    bill,
  ) ?? 0;

/** What he owed of it then, as a number below 0: that isn't what he has spent of it. */
export const lackedBefore = (...asked: Parameters<typeof hadBefore>) =>
  Math.min(0, hadBefore(...asked));

/** What a customer still has of the cash that a sale gave him: it doesn't pay for that sale itself. */
function ownCashLeft(compId: number, saleId = 0) {
  const given = saleId ? cashBackBill(saleId) : undefined;
  return given?.compId === compId
    ? Math.max(0, Math.min(amount(given.giftsMoney), total('gift', compId)))
    : 0;
}

/** What a customer has; while a bill is edited, as if it had never been. */
export function balancesOf(compId: number, session: Session, editedBill = 0) {
  const of = (what: Counted) => {
    const moved =
      editedBill &&
      value(
        'SELECT sum(num) FROM flow WHERE bill = ? AND what = ? AND a = ?',
        editedBill,
        what,
        compId,
      );
    return roundMoney(total(what, compId) - (moved || 0));
  };
  const stored = of('stored');
  const balance = of('balance');
  const isApart = keepsDebtApart(session);
  return {
    balance: isApart ? balance : roundMoney(stored + balance),
    // In one purse his debts go off it, and he may have spent his credit.
    storedBalance: isApart ? stored : Math.max(0, Math.min(stored, stored + balance)),
    giftBalance: roundMoney(of('gift') - ownCashLeft(compId, editedBill)),
    score: of('score'),
  };
}

/** As much of it as the person may see: points are no money. */
export const seenMoney = (
  balances: ReturnType<typeof balancesOf>,
  session: Session,
): Partial<typeof balances> =>
  maySee(Generals.customerBalance, session) ? balances : { score: balances.score };

/** Scan pay that hasn't arrived yet. */
export const pendingMoney = (payways: SaleFormPayWay[]) =>
  moneyOf(
    payways.filter((way) => !isStored(way) && Number(way.payFlag) !== 1 && !isGivenBack(way)),
  );
