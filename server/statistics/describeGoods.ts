import type { Session } from '../core/people/session';
import { say } from '../core/texts/say';
import { seenPrices } from '../goods/seenPrices';
import { allStyles } from '../goods/styleFilter';

/** What a report says of goods; a fee that no goods came to is none. */
export function describeGoods(id: number, session: Session) {
  const style = allStyles(session).get(id);
  if (!style) return { tenantSpuId: 0, dresName: say('其他费用'), dresCode: '', servFlag: 1 };
  const prices = Object.entries(style).filter(([name]) => /^stdprice\d$/.test(name));
  return {
    ...seenPrices(session)(Object.fromEntries(prices)),
    tenantSpuId: id,
    dresName: style.name,
    dresCode: style.code,
    fileId: style.docId,
    servFlag: style.servFlag ?? 0,
    shopSpuFlag: style.flag >= 0 ? 1 : -1,
  };
}
