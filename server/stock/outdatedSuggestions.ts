import { refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { total } from '../core/records/ledger';
import { get } from '../core/records/record';
import { type Sku, skuKey } from './openGoods';

/** Tells whether a shop still has what is to leave it. */
export const hasStock =
  ({ shopId }: Session) =>
  (sku: Sku, num: unknown) =>
    total('stock', shopId, sku.tenantSpuId, sku.colorId, sku.sizeId) >= amount(num);

/** Refuses what somebody else has dealt with since the suggestions were read, and says which goods it is. */
export function refuseOutdated<Line extends Sku>(
  lines: Line[],
  isOpen: (line: Line) => boolean,
  session: Session,
) {
  const late = lines.filter((line) => !isOpen(line));
  if (!late.length) return;
  const { name } = get('dres_style', late[0].tenantSpuId, session);
  refuse(`${name}的建议已有变化，请核对后再试`, -1, { data: { outdated: late.map(skuKey) } });
}
