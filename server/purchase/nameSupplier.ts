import type { Bill } from '../core/billKinds';
import type { NamedSku } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { annotate } from '../core/records/record';
import { styleOf } from '../goods/styles';

/** Goods that nobody gave a supplier are of the one who brings them. */
export function nameSupplier({ compId }: Bill, lines: NamedSku[], session: Session) {
  if (!compId) return;
  for (const id of new Set(lines.map(({ tenantSpuId }) => Number(tenantSpuId)))) {
    const style = styleOf(id, session);
    if (style && !style.servFlag && !Number(style.suppId)) {
      annotate('dres_style', id, { suppId: compId }, session);
    }
  }
}
