import { randomUUID } from 'node:crypto';
import { UNSOLD_IDS } from '../bill/unsold';
import type { Fields } from '../core/forms/form';
import { linkTo } from '../core/people/customerLinks';
import { ownerOfShop, refuse, type Session } from '../core/people/session';
import { provesNumber } from '../core/people/smsCodes';
import { rows } from '../core/records/db';
import { annotate, find, get, type Rec, update } from '../core/records/record';
import { forgetPhones, hasNumber } from '../customer/ownPage';
import { ownerOfNumber } from '../marketing/claimant';

export type Sold = Rec<'sale' | 'order'>;

/** Where a customer finds the paper of what he bought. */
export const ticketLink = (kind: 'sale' | 'order', id: number) =>
  `/web/eTicket?ticket=${linkTo(kind, id)}`;

type Bought = Pick<Sold, 'compId' | 'unitId' | 'shopId'>;

const buyerOf = ({ compId, unitId }: Bought) => find('sc_user_cust', compId, { unitId });

/** Whether the shop knows a number of who bought it: by that he gets later tickets too. */
export const hasKnownBuyer = (sold: Sold) => Boolean(buyerOf(sold)?.mobile);

/** From now on tickets come to the phone of whoever proves his number, also where he got this one from another customer. */
export function takeTickets(sold: Bought, mobile: string, code: string): Rec<'sc_user_cust'> {
  provesNumber(mobile, code, 'ticket', sold);
  const own = [buyerOf(sold), ownerOfNumber(mobile, ownerOfShop(sold))];
  const buyer = own.find((customer) => customer?.flag === 1 && hasNumber(customer, mobile));
  if (!buyer) refuse('这不是您在店里登记的手机号，请联系店员');
  if (buyer.ebUserShopId) return buyer;
  return annotate('sc_user_cust', buyer.id, { ebUserShopId: randomUUID() }, ownerOfShop(sold));
}

/** They come there only when he scans one again. */
export function endTickets(
  { ebUserShopId, compId }: Fields<'ebUserShopId' | 'compId'>,
  session: Session,
) {
  const customer = get('sc_user_cust', compId, session);
  if (customer.ebUserShopId !== ebUserShopId) refuse('电子小票绑定已变更，请重新打开');
  forgetPhones(customer.id);
  return { val: update('sc_user_cust', customer.id, { ebUserShopId: '' }, session).id };
}

const MOST = 50;

/** The latest tickets of a customer, the newest first. What nobody has paid yet he hasn't bought. */
export const ticketsOf = ({ id }: Rec<'sc_user_cust'>) =>
  rows<{ data: string }>(
    `SELECT data FROM rec INDEXED BY rec_by_party WHERE kind IN ('sale', 'order') AND flag = 1
     AND json_extract(data, '$.compId') = ? AND id NOT IN (${UNSOLD_IDS}) ORDER BY id DESC LIMIT ${MOST}`,
    id,
  ).map(({ data }): Sold => JSON.parse(data));
