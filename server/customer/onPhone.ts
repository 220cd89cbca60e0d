import { push } from '../core/background/push';
import { moveLinks } from '../core/people/customerLinks';
import type { Session } from '../core/people/session';
import { run, value } from '../core/records/db';
import { onlyFields } from '../core/records/onlyFields';
import { annotate, get, type Rec, records, update } from '../core/records/record';
import { phoneName } from '../marketing/claimant';
import { settleLevel } from '../points/vipLevels';
import { settleCustomer } from '../standing/settle';
import { mergedProps } from './customerChanges';
import { cardsOf, passCard } from './takeCard';

/** Whether a customer has no bills and no points: `id` is what SQL finds him by. */
export const HAS_NOTHING = (id: string) =>
  `(NOT EXISTS (SELECT 1 FROM rec bill INDEXED BY rec_by_party
      WHERE bill.kind IN ('sale', 'order', 'recharge', 'timesCard', 'svipBill')
      AND json_extract(bill.data, '$.compId') = ${id})
    AND NOT EXISTS (SELECT 1 FROM total WHERE what = 'score' AND a = ${id} AND num <> 0))`;

export const hasNothing = (custId: number) => value(`SELECT ${HAS_NOTHING('?1')}`, custId) === 1;

/** Who has taken something on his phone, and whom nobody in the shop has named: he may be a regular. */
export const isOnlyOnPhone = ({ flag, userName, mobile }: Rec<'sc_user_cust'>) =>
  flag === 1 && userName === phoneName(String(mobile));

const BILLS = ['sale', 'order', 'recharge', 'timesCard', 'svipBill', 'pend'] as const;
const NOTES = [
  'custCoupon',
  'scoreChange',
  'custChange',
  'followUp',
  'receiverAddress',
  'familyMember',
  'tryOn',
  'referralReward',
] as const;
const ANY_FLAG = '-1,0,1,2,3';
const HIS = "what IN ('score', 'gift', 'balance', 'stored')";

/** All that one customer has bought, got and noted is another one's from now on. */
function passOn(from: number, to: number, session: Session) {
  for (const kind of BILLS)
    for (const { id } of records(kind, { compId: from, flag: ANY_FLAG }, session))
      annotate(kind, id, { compId: to }, session);
  for (const kind of NOTES)
    for (const { id } of records(kind, { custId: from, flag: ANY_FLAG }, session))
      annotate(kind, id, { custId: to }, session);
  for (const kind of ['sc_user_cust', 'referralReward'] as const)
    for (const { id } of records(kind, { referrerId: from, flag: ANY_FLAG }, session))
      annotate(kind, id, { referrerId: to }, session);
  for (const table of ['line', 'sold'])
    run(`UPDATE ${table} SET compId = ? WHERE compId = ?`, to, from);
  // Their sums follow what comes and goes.
  run(
    `INSERT INTO flow(bill, what, a, b, c, d, num, proDate)
     SELECT bill, what, ?, b, c, d, num, proDate FROM flow WHERE ${HIS} AND a = ?`,
    to,
    from,
  );
  run(`DELETE FROM flow WHERE ${HIS} AND a = ?`, from);
}

/** What is noted of somebody beside his name, his number and his card; what belongs together follows its first field. */
const NOTED = [
  'gender',
  'birthday birthMd birthLunarFlag',
  'avatar',
  'address',
  'rem',
  'staffIds',
  'discount',
  'priceType',
  'bodyHeight',
  'bodyWeight',
  'bodyBust',
  'bodyWaistline',
  'bodyHips',
  'footSizeId',
  'ebUserShopId',
  'referredDate',
] as const;

const isNoted = (given: unknown) => ![undefined, null, '', 0, '0'].includes(given as string);

const listOf = (...ids: unknown[]) =>
  [...new Set(ids.join().split(',').filter(Boolean).map(Number))].join();

/** What a customer's record says once another one of his has ended: what it lacked, the other one adds. */
function completed(known: Rec<'sc_user_cust'>, phone: Rec<'sc_user_cust'>) {
  const missing = NOTED.filter((fields) => !isNoted(known[fields.split(' ')[0] as 'birthday']));
  const shops = listOf(known.joinedShops, phone.shopId, phone.joinedShops).split(',');
  const own = [known.id, phone.id];
  return {
    ...onlyFields(phone, missing.join(' ')),
    // Nobody has brought himself.
    referrerId: [known, phone].find(
      ({ referrerId }) => Number(referrerId) && !own.includes(Number(referrerId)),
    )?.referrerId,
    labelIds: listOf(known.labelIds, phone.labelIds),
    extProps: mergedProps(phone.extProps, known.extProps),
    followUpDate: [known.followUpDate, phone.followUpDate].filter(Boolean).sort().at(-1),
    joinedShops: shops.filter((shop) => Number(shop) !== known.shopId).join(),
  };
}

/** Who is known by his phone alone is a customer whom the shop knows: it has one of him, and his phone shows that one. */
export function joinPhone(
  phone: Rec<'sc_user_cust'>,
  known: Rec<'sc_user_cust'>,
  session: Session,
) {
  const { taken } = cardsOf(phone, session);
  if (Number(phone.vipId) && !Number(known.vipId)) passCard(phone, known, session);
  else if (taken) update('cardVisitor', taken.id, { flag: -1 }, session);
  passOn(phone.id, known.id, session);
  annotate('sc_user_cust', known.id, completed(known, phone), session);
  update('sc_user_cust', phone.id, { flag: -1, mobile: '', joinedTo: known.id }, session);
  moveLinks('sc_user_cust', phone.id, known.id);
  settleLevel(known.id, session);
  settleCustomer(known.id, session);
  const { unitId } = session;
  push({ type: 'KZMessageSyncTableData', body: { val: 'sc_user_cust' } }, { unitId });
  return get('sc_user_cust', known.id, session);
}
