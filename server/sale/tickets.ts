import { randomUUID } from 'node:crypto';
import { UNSOLD_IDS } from '../bill/unsold';
import type { Fields } from '../core/forms/form';
import { linkTo } from '../core/people/customerLinks';
import { refuse, type Session } from '../core/people/session';
import { rows } from '../core/records/db';
import { annotate, find, get, type Rec, update } from '../core/records/record';
import { forgetPhones } from '../customer/ownPage';
import { ownerOfNumber } from '../marketing/claimant';

export type Sold = Rec<'sale' | 'order'>;

/** Where a customer finds the paper of what he bought. */
export const ticketLink = (kind: 'sale' | 'order', id: number) =>
  `/web/eTicket?ticket=${linkTo(kind, id)}`;

/** Whether the shop knows a number of who bought it: by that he gets later tickets too. */
export const hasKnownBuyer = ({ compId, unitId }: Sold) =>
  Boolean(find('sc_user_cust', compId, { unitId })?.mobile);

/** From now on the tickets of whoever has proved his number come to his phone. */
export function takeTickets(mobile: string, session: Session): Rec<'sc_user_cust'> {
  const buyer = ownerOfNumber(mobile, session);
  if (buyer?.flag !== 1) refuse('这不是您在店里登记的手机号，请联系店员');
  if (buyer.ebUserShopId) return buyer;
  return annotate('sc_user_cust', buyer.id, { ebUserShopId: randomUUID() }, session);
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
