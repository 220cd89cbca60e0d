import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { Features } from '../../src/core/rights/Features';
import { noteEdit } from '../bill/billChanges';
import { linesOf } from '../bill/billLines';
import { seenBill } from '../bill/billList';
import { noteSold } from '../bill/sold';
import type { Bill } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import { param, shopParam } from '../core/params';
import { may, rolesOf } from '../core/people/rights';
import { refuse, refuseEnded, type Session } from '../core/people/session';
import { run } from '../core/records/db';
import { annotate, get, idsIn, update } from '../core/records/record';
import { originsOf } from './lastBought';
import { refundsOf } from './moneyBack';

const { MODIFY_SALE_BILL_OWNER_ON_EDIT: ON_EDIT } = RoleParamKeys;

/** Whether the person may say who sold a saved bill, also where nothing else of it can change any more. */
export function mayChangeSellers({ flag, shopId }: Bill, session: Session) {
  if (flag !== 1 || shopId !== session.shopId || !may(Features.sale.update, session)) return false;
  return session.isBoss || rolesOf(session).every(({ id }) => param('role', id, ON_EDIT) !== '0');
}

/** Gives a sale to those who made it. Its goods and its money stay as they are. */
export function changeSellers({ id, ownerIds }: Fields<'id' | 'ownerIds'>, session: Session) {
  const sale = seenBill('sale', id, session);
  if (sale.flag !== 1) refuseEnded('单据已作废');
  if (!mayChangeSellers(sale, session)) refuse('您当前暂无该权限');
  const sellers = [...new Set(idsIn({ ids: ownerIds }))];
  if (!sellers.length) refuse('请选择店员');
  for (const seller of sellers) get('hr_staff', seller, session);
  const isShared = shopParam('achie_avg_model', session) === '1';
  if (sellers.length > 1 && !isShared) refuse('未开启业绩均分，只能选择一位店员');
  const [ownerId] = sellers;
  const changed = update(
    'sale',
    sale.id,
    { ownerId, ownerIds: isShared ? sellers.join() : '' },
    session,
  ) as Bill;
  run('UPDATE line SET ownerId = ? WHERE bill = ?', ownerId, sale.id);
  const lines = linesOf(sale.id);
  noteEdit('sale', { bill: sale, lines }, { bill: changed, lines }, session);
  noteSold(changed, session);
  for (const refund of refundsOf(sale.id)) giveReturn(refund.id, changed, session);
  return { val: sale.id, ver: changed.ver };
}

/** What came back of a sale counts no more for those who have sold it. */
export function giveReturn(id: number, { ownerId, ownerIds }: Bill, session: Session) {
  const refund = annotate('sale', id, { ownerId, ownerIds }, session) as Bill;
  run('UPDATE line SET ownerId = ? WHERE bill = ?', ownerId, id);
  noteSold(refund, session);
}

/**
 * What comes back on a bill of its own counts no more for who had sold it, as on the page of its sale; so does what a
 * cheaper piece in its place brings less. Of several people's goods nobody knows whose bill it is.
 */
export function giveToSeller({ id, salesNum, backNum, totalMoney }: Bill, session: Session) {
  if (!backNum || (salesNum && totalMoney >= 0)) return;
  const sold = originsOf(id).map((sale) => get('sale', sale, session) as Bill);
  const sellers = new Set(sold.map(({ ownerId, ownerIds }) => ownerIds || String(ownerId)));
  if (sellers.size === 1) giveReturn(id, sold[0], session);
}
