import { amount } from '../core/amounts';
import { total } from '../core/ledger';
import { type Form, refuse, type Session } from '../core/session';
import { isOn } from '../goods/styleFilter';
import { styleOf } from '../goods/styles';
import { type Sku, skuKey } from '../stock/openGoods';
import { suggestions } from '../stock/replenishment';

interface Line extends Sku {
  num: number;
}

function stillWanted(lines: Line[], session: Session) {
  const styleIds = new Set(lines.map(({ tenantSpuId }) => Number(tenantSpuId)));
  const wanted = new Set(suggestions([session.shopId], session, styleIds).map(skuKey));
  return (line: Line) => wanted.has(skuKey(line));
}

const stillThere =
  ({ shopId }: Session) =>
  ({ tenantSpuId, colorId, sizeId, num }: Line) =>
    total('stock', shopId, tenantSpuId, colorId, sizeId) >= -amount(num);

/** Somebody else may have ordered or sent back the same since the suggestions were read. */
export function checkSuggested(
  { details, fromIntelligentReplenishment, fromIntelligentBack }: Form,
  session: Session,
) {
  const lines = details as Line[];
  const isOpen = isOn(fromIntelligentReplenishment)
    ? stillWanted(lines, session)
    : isOn(fromIntelligentBack) && stillThere(session);
  const late = isOpen ? lines.filter((line) => !isOpen(line)) : [];
  if (!late.length) return;
  const { name } = styleOf(late[0].tenantSpuId, session) as Form;
  refuse(`${name}的建议已有变化，请核对后再试`, -1, { data: { outdated: late.map(skuKey) } });
}
