import { BillRecordType } from '../../src/bill/BillRecordType';
import { Features } from '../../src/core/rights/Features';
import type { Bill } from '../core/billKinds';
import { peopleWith } from '../core/people/people';
import type { Session } from '../core/people/session';
import { atShop } from '../core/places/shopClock';
import { find, get, insert, records } from '../core/records/record';

/** A buyer who works with this server too hears of what a wholesaler has sold to him. */
export function tellBuyer({ id, compId, totalNum, srcType }: Bill, session: Session) {
  const customer = find('sc_user_cust', compId, session);
  // What he himself has sent back is no news to him.
  if (!customer?.buyerUnitId || srcType === BillRecordType.WrReturn) return;
  const { buyerUnitId: unitId, buyerShopId } = customer;
  const { id: epid, uniCode: sn, name } = get('unit', session.unitId, session);
  const message = {
    title: '新的电子小票',
    content: `${name}：${totalNum}件`,
    tagOne: 'ticketBrief',
    readFlag: 0,
    body: { sn, epid, billId: id, type: '1' },
  };
  const buyer: Session = { ...session, unitId, shopId: buyerShopId };
  const shops = buyerShopId ? [buyerShopId] : records('shop', { flag: 1 }, buyer).map((s) => s.id);
  const readers = new Map(
    shops
      .flatMap((shopId) => peopleWith([Features.purchase.storage], shopId, buyer))
      .map((reader) => [reader.userId, reader]),
  );
  for (const [userId, reader] of readers) {
    // He reads the time by his own clock.
    atShop(reader, () => insert('message', { ...message, userId, createdBy: 0 }, buyer));
  }
}
