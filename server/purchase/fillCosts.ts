import type { SaleFormLine } from '../../src/bill/saleForm';
import { costOf } from '../bill/billLines';
import type { Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { saveStyle } from '../goods/saveStyle';
import { styleOf } from '../goods/styles';

/** Goods that nobody gave a cost have that of their first purchase: otherwise all that they bring counts as profit. */
export function fillCosts(lines: SaleFormLine[], session: Session) {
  // Who buys goods may not change them, and may not even see what they cost.
  const office: Session = { ...session, isBoss: true };
  for (const line of lines) {
    const purPrice = amount(line.realPrice);
    const style = styleOf(line.tenantSpuId, session);
    if (amount(line.num) <= 0 || purPrice <= 0 || !style || style.servFlag) continue;
    if (costOf(line, session)) continue;
    const { colorId, sizeId } = line;
    const prices = style.priceBySku
      ? { skuPrices: [{ colorId: Number(colorId) || 0, sizeId: Number(sizeId) || 0, purPrice }] }
      : { spuCommonDto: { purPrice } };
    saveStyle({ id: style.id, ...prices }, office);
  }
}
