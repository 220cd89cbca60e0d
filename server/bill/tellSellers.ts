import type { Bill } from '../core/billKinds';
import type { Session } from '../core/people/session';
import { caption } from '../core/records/captions';
import { idsIn, insert } from '../core/records/record';

const sellersOf = ({ ownerIds, ownerId }: Bill) => String(ownerIds || ownerId || '');

/** Who had sold something reads who gave it, or a part of it, to somebody else: his month's figures are less by it. */
export function tellSellers(old: Bill, now: Bill, session: Session) {
  const [former, current] = [old, now].map((bill) => idsIn({ ids: sellersOf(bill) }));
  const losers = former.filter((id) => !current.includes(id) || current.length > former.length);
  const [by, from, to] = [String(session.userId), sellersOf(old), sellersOf(now)].map((ids) =>
    caption('ownerIds', ids, session),
  );
  const message = {
    title: '您的销售单改了营业员',
    content: `${by}把单据${now.billNo}（${now.totalMoney}元）的营业员由${from}改为${to}`,
    tagOne: 'sellerChanged',
    readFlag: 0,
  };
  for (const userId of losers) {
    if (userId !== session.userId) insert('message', { ...message, userId }, session);
  }
}
