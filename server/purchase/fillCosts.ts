import type { SaleFormLine } from '../../src/bill/saleForm';
import { costOf, linesOf } from '../bill/billLines';
import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { annotate } from '../core/records/record';
import { saveStyle } from '../goods/saveStyle';
import { styleOf } from '../goods/styles';
import { lineKey } from '../stock/openGoods';

function setCost(line: SaleFormLine, purPrice: number, session: Session) {
  const { id, priceBySku } = styleOf(line.tenantSpuId, session) ?? {};
  const [colorId, sizeId] = [line.colorId, line.sizeId].map((code) => Number(code) || 0);
  const prices = priceBySku
    ? { skuPrices: [{ colorId, sizeId, purPrice }] }
    : { spuCommonDto: { purPrice } };
  // Who buys goods may not change them, and may not even see what they cost.
  saveStyle({ id, ...prices }, { ...session, isBoss: true });
}

/** Goods that nobody gave a cost have that of their first purchase: otherwise all that they bring counts as profit. */
export function fillCosts(purchase: Bill, lines: SaleFormLine[], session: Session) {
  const filled = lines.filter((line) => {
    const price = amount(line.realPrice);
    const style = styleOf(line.tenantSpuId, session);
    if (amount(line.num) <= 0 || price <= 0 || !style || style.servFlag) return false;
    if (costOf(line, session)) return false;
    setCost(line, price, session);
    return true;
  });
  if (!filled.length && !purchase.costsFilled) return;
  annotate('purchase', purchase.id, { costsFilled: filled.map(lineKey) }, session);
}

/** The cost goes with the purchase that it came from, unless somebody has said another one since. */
export function emptyCosts({ id, costsFilled = [] }: Bill, session: Session) {
  for (const line of costsFilled.length ? linesOf(id) : []) {
    const isInUse = styleOf(line.tenantSpuId, session)?.flag !== -1;
    const isItsOwn =
      costsFilled.includes(lineKey(line)) && costOf(line, session) === line.realPrice;
    if (isInUse && isItsOwn) setCost(line, 0, session);
  }
}
