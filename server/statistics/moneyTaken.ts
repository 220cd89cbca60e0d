import { BillRecordType } from '../../src/bill/BillRecordType';
import { RechargeBillSrcType } from '../../src/bill/RechargeBillSrcType';
import { isAllIn, isPaidUp } from '../bill/rechargeMoney';
import { isUnsold } from '../bill/unsold';
import type { Bill } from '../core/billKinds';
import { seesOwnSalesOnly, soldBy } from '../core/people/limits';
import type { Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { rows } from '../core/records/db';
import { boundDays, scopeOf } from '../core/records/reportScope';
import type { AskedDays } from './askedReport';

const RECHARGES = `SELECT data FROM rec INDEXED BY rec_heads WHERE kind = ? AND flag = 1
  AND unitId = ? AND json_extract(data, '$.proDate') BETWEEN ? AND ?
  AND shopId IN (SELECT value FROM json_each(?))`;

const COLLECTIONS = `${RECHARGES} AND json_extract(data, '$.srcType') = ${BillRecordType.CollectionBill}`;

/** What customers paid in, for visit passes and memberships in advance, and of their debts. */
export const moneyTaken = (form: AskedDays, session: Session, asked = scopeOf(form, session)) => {
  const scope = boundDays(asked);
  const bills = (sql: string, kind: string) =>
    rows<{ data: string }>(sql, kind, ...scope).map(({ data }) => JSON.parse(data) as Bill);
  const recharges = bills(RECHARGES, 'recharge').map((bill) => {
    const { payMoney, rechargeMoney, giftsMoney, form: own } = bill;
    const gift = isPaidUp(bill) ? amount(giftsMoney) : 0;
    const given = isAllIn(rechargeMoney, own.payways) ? Math.max(0, gift - payMoney) : gift;
    // What a customer gets back of a sale is no gift on a recharge.
    const isCashBack = bill.srcType === RechargeBillSrcType.billedCash;
    return {
      bill,
      rechargeMoney: payMoney,
      giftsMoney: isCashBack ? 0 : given,
      cashBackMoney: isCashBack ? given : 0,
      receiveMoney: 0,
      recFavorMoney: 0,
      cardRechargeMoney: 0,
    };
  });
  const nothing = {
    rechargeMoney: 0,
    giftsMoney: 0,
    cashBackMoney: 0,
    receiveMoney: 0,
    recFavorMoney: 0,
  };
  const inAdvance = [...bills(RECHARGES, 'timesCard'), ...bills(RECHARGES, 'svipBill')];
  const cards = inAdvance.map((bill) => ({
    bill,
    ...nothing,
    cardRechargeMoney: bill.payMoney,
  }));
  const seesAll = !seesOwnSalesOnly(session);
  const seen = bills(COLLECTIONS, 'sale').filter(
    // Nothing is let off for money that no phone has paid.
    (bill) => !isUnsold(bill) && (seesAll || soldBy(bill, session.userId)),
  );
  const collections = seen.map((bill) => ({
    bill,
    rechargeMoney: 0,
    giftsMoney: 0,
    cashBackMoney: 0,
    receiveMoney: bill.payMoney,
    recFavorMoney: amount(bill.favorMoney),
    cardRechargeMoney: 0,
  }));
  return [...recharges, ...cards, ...collections];
};
