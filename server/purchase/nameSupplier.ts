import type { NamedSku } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { annotate } from '../core/records/record';
import { styleOf } from '../goods/styles';
import { lastBringer } from './lastBrought';

/** Goods of which nobody has said whose they are have the supplier who brought them last, of the purchases that stand. */
export function nameSupplier(lines: NamedSku[], session: Session) {
  for (const id of new Set(lines.map(({ tenantSpuId }) => Number(tenantSpuId)))) {
    const { suppId, broughtBy, servFlag } = styleOf(id, session) ?? { servFlag: 1 };
    const isSaid = Number(suppId) > 0 && suppId !== broughtBy;
    const last = servFlag || isSaid ? undefined : lastBringer(id, session);
    if (last !== undefined && last !== (Number(suppId) || 0)) {
      annotate('dres_style', id, { suppId: last, broughtBy: last }, session);
    }
  }
}
