import type { Fields } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { isOn } from '../goods/styleFilter';
import { type Sku, skuKey } from '../stock/openGoods';
import { hasStock, refuseOutdated } from '../stock/outdatedSuggestions';
import { suggestions } from '../stock/replenishment';

type SuggestedForm = Fields<'details' | 'fromIntelligentReplenishment' | 'fromIntelligentBack'>;

/** Somebody else may have ordered or sent back the same since the suggestions were read. */
export function checkSuggested(
  { details, fromIntelligentReplenishment, fromIntelligentBack }: SuggestedForm,
  session: Session,
) {
  const lines = details as (Sku & { num: number })[];
  if (isOn(fromIntelligentReplenishment)) {
    const styleIds = new Set(lines.map(({ tenantSpuId }) => Number(tenantSpuId)));
    const wanted = new Set(suggestions(session, styleIds).map(skuKey));
    refuseOutdated(lines, (line) => wanted.has(skuKey(line)), session);
  } else if (isOn(fromIntelligentBack)) {
    const isThere = hasStock(session);
    refuseOutdated(lines, (line) => isThere(line, -line.num), session);
  }
}
