import { linked, linkTo } from '../core/people/customerLinks';
import { ownerOfShop, type Session } from '../core/people/session';
import { visitorAddress } from '../core/visitorAddress';
import { shownPrice } from './seenPrices';
import { styleOf } from './styles';

/** Where customers look at a style that somebody in the shop has sent them. */
export const sharedStylePath = '/web/goods';

const WITHOUT_PRICE = 'without price';

/** The way to a style for customers; there is none to goods that aren't sold any more. */
export function shareStyle(id: unknown, session: Session) {
  const style = styleOf(id, session);
  if (style?.flag !== 1) return {};
  // Whoever may not see the price would read it there.
  const isPriced = shownPrice(session)(style) !== undefined;
  const terms = `${session.shopId} ${isPriced ? '' : WITHOUT_PRICE}`.trim();
  const shareId = linkTo('dres_style', style.id, terms);
  return { shareId, shareUrl: visitorAddress(session, `${sharedStylePath}?shareId=${shareId}`) };
}

/** What stands behind such a link, and whether it tells the price. */
export function sharedStyle(shareId: unknown) {
  const { record: style, proof = '' } = linked(shareId, 'dres_style') ?? {};
  if (style?.flag !== 1) return undefined;
  const shop = ownerOfShop({ unitId: style.unitId, shopId: Number.parseInt(proof, 10) });
  return { style, shop, isPriced: !proof.endsWith(WITHOUT_PRICE) };
}
