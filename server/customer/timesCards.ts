import type { SaleForm } from '../../src/bill/saleForm';
import { times } from '../../src/core/numbers/DecimalMath';
import { CHANGED_MEANWHILE } from '../../src/net/changedMeanwhile';
import { checkInForce, storeBill } from '../bill/bill';
import { postBill } from '../bill/postBill';
import { isPaidUp } from '../bill/rechargeMoney';
import { noteSold } from '../bill/sold';
import { addSteps, type Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { ownerOfShop, refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { row, rows } from '../core/records/db';
import { total } from '../core/records/ledger';
import { annotate, dateText, find, get, roundMoney } from '../core/records/record';
import { priceDue, soldInAdvance } from './paidInAdvance';

/** A card for a number of uses, as a customer holds it: the bill that sold it. */
export interface TimesCardBill extends Bill {
  title: string;
  price: number;
  totalTimes: number;
  servGoods: { id: number; name: string };
}

/** What is left of the card in a row of a list. */
export const USES_LEFT = `ifnull((SELECT num FROM total WHERE what = 'uses' AND a = rec.id
  AND b = 0 AND c = 0 AND d = 0), 0)`;

/** The cards with which somebody can still come, the oldest first. */
export const usableCards = (custId: number, { unitId }: Pick<Session, 'unitId'>) =>
  rows<{ title: string; left: number }>(
    `SELECT json_extract(data, '$.title') title, ${USES_LEFT} "left"
     FROM rec INDEXED BY rec_heads WHERE kind = 'timesCard' AND unitId = ?
     AND json_extract(data, '$.proDate') IS NOT NULL AND flag = 1
     AND json_extract(data, '$.compId') = ? AND ${USES_LEFT} > 0 ORDER BY id`,
    unitId,
    custId,
  );

addSteps('timesCard', {
  prepare(form, session) {
    const old = find('timesCard', form.main.id, session) as TimesCardBill | undefined;
    if (old && isPaidUp(old) && total('uses', old.id) < old.totalTimes)
      refuse('次卡已使用，不能修改');
    const [line]: Fields<'timesCardId' | 'price'>[] = form.details ?? [];
    const card = find('offeredCard', line?.timesCardId, session);
    if (card?.flag !== 1) refuse('次卡已停售，请重新选择', CHANGED_MEANWHILE);
    const { id: offeredId, title, price, times: totalTimes, servGoods } = card;
    if (amount(line.price) !== price) refuse('次卡价格已变更，请重新选择', CHANGED_MEANWHILE);
    const sold = { offeredId, title, price, totalTimes, servGoods };
    return soldInAdvance('timesCard', form, sold, session);
  },
  due: priceDue,
  mayEnd(bill) {
    const isUsed = isPaidUp(bill) && total('uses', bill.id) < (bill as TimesCardBill).totalTimes;
    if (isUsed) refuse('次卡已使用，不能作废');
  },
  brings(bill) {
    const { id, totalTimes } = bill as TimesCardBill;
    return isPaidUp(bill) ? [{ what: 'uses', a: id, num: totalTimes }] : [];
  },
});

/** What so many uses were paid with: the last one has the cents that can't be shared. */
function worthOf({ id, price, totalTimes }: TimesCardBill, num: number, left: number) {
  const single = Math.floor((price / totalTimes) * 100 + 1e-6) / 100;
  if (num < left) return times(single, num);
  const used = row<{ money: number | null }>(
    `SELECT sum(json_extract(data, '$.timesCardDeductionMoney')) money FROM rec
     WHERE kind = 'sale' AND flag = 1 AND id IN (SELECT bill FROM flow WHERE what = 'uses' AND a = ?)`,
    id,
  );
  return Math.max(0, roundMoney(price - (used?.money ?? 0)));
}

/** A customer comes with his card: a sale of the service, for which nothing is due. */
export function useCard(
  form: Fields<'id' | 'useTimes' | 'ownerId' | 'rem' | 'hashKey'>,
  session: Session,
) {
  const card = get('timesCard', form.id, session) as TimesCardBill;
  const num = Number(form.useTimes);
  if (!Number.isInteger(num) || num < 1) refuse('请输入大于0的整数');
  checkInForce(card);
  if (!isPaidUp(card)) refuse('次卡尚未付清，不能使用');
  const left = total('uses', card.id);
  if (num > left) refuse(left > 0 ? `次卡只剩${left}次` : '次卡次数已用完');
  const { id: tenantSpuId } = card.servGoods;
  const sku = row<{ colorId: number; sizeId: number }>(
    `SELECT json_extract(data, '$.colorId') colorId, json_extract(data, '$.sizeId') sizeId FROM rec
     WHERE kind = 'dres_style_detail' AND unitId = ? AND json_extract(data, '$.tenantSpuId') = ?`,
    session.unitId,
    tenantSpuId,
  );
  const line = { tenantSpuId, colorId: 0, sizeId: 0, ...sku, num, commitNum: num };
  const main = {
    hashKey: form.hashKey,
    shopId: session.shopId,
    compId: card.compId,
    totalMoney: 0,
    ownerId: form.ownerId,
    rem: String(form.rem ?? '').slice(0, 200),
    proDate: dateText(),
    totalNum: num,
    notProduceScore: 1,
  };
  const details = [{ ...line, price: 0, realPrice: 0, money: 0 }];
  const sale = { isPend: 0, main, details, payways: [], fin: { balance: 0 } };
  const { id } = storeBill('sale', sale as unknown as SaleForm, session);
  const worth = worthOf(card, num, left);
  const use = {
    timesCardId: card.id,
    hasTimesCardDeduction: 1,
    timesCardDeductionNum: num,
    timesCardDeductionMoney: worth,
    // Nothing is due, and yet it is sold for what the card was paid with.
    totalMoney: worth,
  };
  const bill = annotate('sale', id, use, session) as Bill;
  postBill(bill, session);
  noteSold(bill, session);
  return { val: id, billNo: bill.billNo, ver: bill.ver, createdDate: bill.createdDate };
}

/** Uses counted for nothing once, and what they cost as a loss. */
export function noteFormerUses() {
  for (const { id, unitId, shopId } of rows<Pick<Bill, 'id' | 'unitId' | 'shopId'>>(
    `SELECT id, unitId, shopId FROM rec WHERE kind = 'sale' AND flag = 1
     AND json_extract(data, '$.timesCardId') > 0`,
  )) {
    const session = ownerOfShop({ unitId, shopId });
    const { timesCardDeductionMoney: totalMoney } = get('sale', id, session);
    noteSold(annotate('sale', id, { totalMoney }, session) as Bill, session);
  }
}
