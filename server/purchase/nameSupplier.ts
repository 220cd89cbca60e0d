import type { Bill } from '../core/billKinds';
import type { NamedSku } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { value } from '../core/records/db';
import { annotate, get } from '../core/records/record';
import { styleOf } from '../goods/styles';

const supplierOf = (id: number, session: Session) => Number(styleOf(id, session)?.suppId) || 0;

/** Goods that nobody gave a supplier are of the one who brings them. */
export function nameSupplier({ id: bill, compId }: Bill, lines: NamedSku[], session: Session) {
  if (!compId) return;
  const { suppliedGoods = [] } = get('purchase', bill, session);
  const found = [...new Set(lines.map(({ tenantSpuId }) => Number(tenantSpuId)))].filter((id) => {
    const style = styleOf(id, session);
    return style && !style.servFlag && !supplierOf(id, session);
  });
  for (const id of found) annotate('dres_style', id, { suppId: compId }, session);
  if (found.length) {
    annotate('purchase', bill, { suppliedGoods: [...suppliedGoods, ...found] }, session);
  }
}

/** As long as nobody has said otherwise, they aren't his any more once his purchase is another's, or is cancelled. */
export function forgetSupplier({ id: bill, compId, suppliedGoods = [] }: Bill, session: Session) {
  const own = (suppliedGoods as number[]).filter((id) => supplierOf(id, session) === compId);
  for (const id of own) annotate('dres_style', id, { suppId: 0 }, session);
  if (own.length) annotate('purchase', bill, { suppliedGoods: [] }, session);
  return own;
}

/** The first one who has brought them, of the purchases that stand. */
export function nameNextSupplier(styles: number[], session: Session) {
  for (const tenantSpuId of styles) {
    const bill = value<number>(
      `SELECT min(bill) FROM line WHERE tenantSpuId = ? AND kind = 'purchase' AND flag = 1 AND num > 0`,
      tenantSpuId,
    );
    if (bill) nameSupplier(get('purchase', bill, session) as Bill, [{ tenantSpuId }], session);
  }
}
