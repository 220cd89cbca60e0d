import { KINDS } from '../core/billKinds';
import { endSessionsOf } from '../core/people/authorizations';
import type { Session } from '../core/people/session';
import { storedId } from '../core/people/sessions';
import { rows, run } from '../core/records/db';
import { annotate, records, update } from '../core/records/record';
import type { Kind } from '../core/records/recordFields';

/** What can be cleared, with the kinds of records that go. */
const PARTS = {
  bills: [
    ...Object.keys(KINDS),
    'pend',
    'withdrawal',
    'topUp',
    'parcel',
    'verifyGoods',
    'transfer',
    'askBill',
    'chainTransfer',
    'requisition',
    'chainAskBill',
    'chainReplen',
    'checkPlan',
    'checkBill',
    'stockAdjust',
    'scoreChange',
    'billChange',
    'sharedPurchase',
    'seasonalMove',
    'ticket',
    'ticketAlbum',
    'receiptDone',
    'message',
  ],
  goods: [
    'dres_style',
    'dres_style_detail',
    'dres_shop_sku',
    'spuGroup',
    'offeredCard',
    'goodsAdjust',
    'goodsAdjustRows',
    'goodsSync',
    'goodsSyncRows',
  ],
  customers: [
    'sc_user_cust',
    'custCoupon',
    'custChange',
    'cardVisitor',
    // What else the shop knows of them.
    'familyMember',
    'followUp',
    'receiverAddress',
  ],
  suppliers: ['sc_org_supp', 'receiptSupp'],
};

export type Part = keyof typeof PARTS;

/**
 * The unit begins anew: its people and settings stay, and of the rest what isn't named. Bills always go,
 * since they speak of all others; stock, accounts and balances are what bills did to them. All others
 * log in again, as their devices show what is gone.
 */
export function resetUnit(session: Session, parts: Part[] = ['goods']) {
  const { unitId } = session;
  const kinds = new Set<Part>(['bills', ...parts]);
  const cleared = rows<{ id: number; kind: Kind }>(
    `SELECT id, kind FROM rec
     WHERE unitId = ? AND flag <> 0 AND kind IN (SELECT value FROM json_each(?))`,
    unitId,
    JSON.stringify([...kinds].flatMap((part) => PARTS[part])),
  );
  // Devices learn by the change of each record that it is gone.
  for (const { id, kind } of cleared) update(kind, id, { flag: 0 }, session);
  // What a demonstration plays ends with it.
  annotate('unit', unitId, { isOwn: 1 }, session);
  for (const table of ['line', 'sold', 'soldLine']) {
    run(`DELETE FROM ${table} WHERE unitId = ?`, unitId);
  }
  run('DELETE FROM flow WHERE bill IN (SELECT id FROM rec WHERE unitId = ?)', unitId);
  for (const table of ['checkLine', 'checkMove', 'checkResult', 'checkScope']) {
    run(`DELETE FROM ${table} WHERE abs(plan) IN (SELECT id FROM rec WHERE unitId = ?)`, unitId);
  }
  // Whoever clears may have to ask again what came of it.
  for (const { id } of records('hr_staff', {}, session)) {
    endSessionsOf(id, '店铺数据已清理，请重新登录', (other) => other.id !== storedId(session.id));
  }
}
