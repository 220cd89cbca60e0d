import { type Bill, KINDS, steps } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { checksStock } from '../core/params';
import { refuse, type Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { askFirst } from '../core/records/consent';
import { type Flow, post, total } from '../core/records/ledger';
import { get, roundMoney } from '../core/records/record';
import { correctedSku } from '../goods/correctedSku';
import { skuTitle, styleOf } from '../goods/styles';
import { raiseLevel } from '../points/vipLevels';
import type { Sku } from '../stock/openGoods';
import { accountFlows } from './accountMoney';
import { piecesOf } from './billLines';
import { billBalance } from './billMoney';
import { rechargeFlows } from './rechargeMoney';
import { isUnsold } from './unsold';

const isService = (tenantSpuId: number, session: Session) =>
  styleOf(tenantSpuId, session)?.servFlag === 1;

/** What a bill that is in force does to stock, accounts and its customer. */
export function flowsOf(bill: Bill, lines: ReturnType<typeof piecesOf>, session: Session): Flow[] {
  const { stock, party } = KINDS[bill.kind];
  const { compId, due, storedPaid, giftPaid, verified, prepaid = 0 } = bill;
  const flows: Flow[] = [];
  if (stock) {
    for (const { tenantSpuId, colorId, sizeId, num } of lines) {
      if (isService(tenantSpuId, session)) continue;
      flows.push({
        what: 'stock',
        a: bill.shopId,
        b: tenantSpuId,
        c: colorId,
        d: sizeId,
        num: stock * num,
      });
    }
  }
  flows.push(...accountFlows(bill));
  if (!party || !compId) return flows;
  if (bill.kind === 'recharge') return [...flows, ...rechargeFlows(bill)];
  if (KINDS[bill.kind].due === 'inAdvance') {
    return [...flows, ...(steps[bill.kind]?.brings?.(bill) ?? [])];
  }
  if (bill.timesCardId) {
    flows.push({ what: 'uses', a: bill.timesCardId, num: -(bill.timesCardDeductionNum ?? 0) });
  }
  // Nothing is due on an order yet: what is paid stays to the customer's credit.
  const isOrder = KINDS[bill.kind].due === 'later';
  // A deposit became his credit when it was paid.
  const balance = billBalance({ ...bill, due: isOrder ? 0 : due }) - verified - prepaid;
  flows.push({ what: 'balance', a: compId, num: roundMoney(balance) });
  flows.push({ what: 'stored', a: compId, num: -storedPaid });
  flows.push({ what: 'gift', a: compId, num: -giftPaid });
  // Apart, since points have an age: those that are spent are the oldest.
  flows.push({ what: 'score', a: compId, num: roundMoney(bill.score) });
  flows.push({ what: 'score', a: compId, num: roundMoney(-bill.usedScore) });
  return [...flows, ...(steps[bill.kind]?.marks?.(bill, session) ?? [])];
}

/** As long as nothing was paid for a sale, only the customer's points and money that pay a part of it are put aside. */
const reservedFor = ({ compId, usedScore, storedPaid, giftPaid }: Bill): Flow[] =>
  compId
    ? [
        { what: 'score', a: compId, num: roundMoney(-usedScore) },
        { what: 'stored', a: compId, num: -storedPaid },
        { what: 'gift', a: compId, num: -giftPaid },
      ]
    : [];

/** Writes the bill's ledger rows anew, after its money or its lines changed. */
export function postBill(bill: Bill, session: Session) {
  if (bill.flag < 0) refuse('单据已作废，不能再入账');
  const flows = isUnsold(bill) ? reservedFor(bill) : flowsOf(bill, piecesOf(bill.id), session);
  post(bill.id, bill.proDate, flows);
  // Whether earned or given on top.
  const bringsScore = flows.some(({ what, num }) => what === 'score' && num > 0);
  if (bringsScore) raiseLevel(bill.compId, total('score', bill.compId), session);
}

/**
 * Runs a change and refuses it when it takes pieces that the shop doesn't have. With `asked`, a shop that may have fewer
 * than none is asked whether it means that.
 */
export function guardStock<T>(
  shopId: number,
  skus: Sku[],
  session: Session,
  change: () => T,
  asked?: Fields<'consent'>,
): T {
  const isChecked = checksStock(session);
  if (!isChecked && !asked) return change();
  const numOf = ({ tenantSpuId, colorId, sizeId }: Sku) =>
    total('stock', shopId, tenantSpuId, Number(colorId) || 0, Number(sizeId) || 0);
  const left = (sku: Sku) => {
    const style = styleOf(sku.tenantSpuId, session);
    const correct = style && correctedSku(sku, style);
    return sum([numOf(sku), correct ? numOf(correct) : 0]);
  };
  const before = skus.map(left);
  const result = change();
  const lacking = skus.flatMap((sku, index) => {
    const now = left(sku);
    if (now >= 0 || now >= before[index]) return [];
    const { name } = get('dres_style', sku.tenantSpuId, session);
    const specs = skuTitle(sku, session);
    if (isChecked) refuse(`${name}(${specs})库存不足`);
    return `${name}(${specs})库存将变为${now}件`;
  });
  if (asked) askFirst([...new Set(lacking)], asked);
  return result;
}
