import { TransfersTypes } from '../../src/bill/history/transfers/TransfersTypes';
import { plus } from '../../src/core/numbers/DecimalMath';
import { Features } from '../../src/core/rights/Features';
import { peopleWith } from '../core/people/people';
import type { Session } from '../core/people/session';
import { get, records, saveRecord } from '../core/records/record';
import { joined, quoted } from '../core/texts/say';

const { transferIn, transferOut, apply } = Features;

export type Step = 'made' | 'changed' | 'withdrawn' | 'refused' | 'sentBack' | 'counted';

interface News {
  tagOne: string;
  /** Opens the page to which the message leads. */
  right: string;
  titles: Partial<Record<Step, string>>;
  /** The goods would go to whoever does it, not to whoever hears of it. */
  isWish?: boolean;
  body: (id: number) => object;
}

const sent = {
  titles: { made: '调拨待收货', changed: '调拨单已修改', withdrawn: '调拨单已撤回' },
  body: (billId: number) => ({ billId, type: TransfersTypes.IN }),
};
/** The receiver doesn't want them: whoever sent them sees that on his own side. */
const back = {
  titles: { refused: '调拨被拒收', sentBack: '调拨被退回', counted: '调拨实收数量不符' },
  body: (billId: number) => ({ billId, type: TransfersTypes.OUT }),
};
const wanted = {
  titles: { made: '新的要货单', changed: '要货单已修改', withdrawn: '要货单已撤回' },
  isWish: true,
};

/** What one shop does that another one has to know: goods are on their way to it, or wanted of it. */
const NEWS = {
  transfer: { ...sent, tagOne: '3700', right: transferIn.query },
  chainTransfer: { ...sent, tagOne: 'chainMoveBill', right: transferIn.chainTransferTab },
  transferBack: { ...back, tagOne: '3700', right: transferOut.query },
  chainTransferBack: { ...back, tagOne: 'chainMoveBill', right: transferIn.chainTransferTab },
  askBill: {
    ...wanted,
    tagOne: '3900',
    right: apply.receiveCheck,
    body: (askBillId: number) => ({ askBillId }),
  },
  requisition: {
    ...wanted,
    tagOne: 'chainMoveOutAskCreated',
    right: transferIn.chainAskGoodsTab,
    body: (billId: number) => ({ billId }),
  },
} satisfies Record<string, News>;

interface Told {
  /** As the shop that hears of it knows the bill. */
  id: number;
  num: number;
  /** So many pieces the bill had said, and of which goods another number came. */
  former?: { num: number; goods: string };
  shop: Session;
}

/** A shop as whoever works in another one reads of it. */
function nameFor({ unitId }: Session, { shopId, ...place }: Session) {
  const { name } = get('shop', shopId, place);
  return unitId === place.unitId
    ? name
    : quoted(joined(get('unit', place.unitId, place).name, name));
}

export function tellShop(
  kind: keyof typeof NEWS,
  step: Step,
  { id, num, former, shop }: Told,
  session: Session,
) {
  const { tagOne, right, titles, body, isWish }: News = NEWS[kind];
  const shops = [session, shop].map((one) => nameFor(shop, one));
  // Whoever counted what came speaks of goods on their way to him.
  if (isWish || step === 'counted') shops.reverse();
  const way = shops.join(' → ');
  const title = titles[step];
  const isOwn = shop.unitId === session.unitId;
  for (const { userId } of peopleWith([right], shop.shopId, shop)) {
    // Who works in both shops knows what he has done, but what is missing he has to look for.
    if (isOwn && step !== 'counted' && userId === session.userId) continue;
    // What another business goes on sending is one message until somebody reads it.
    const unread = isOwn ? [] : records('message', { userId, tagOne, title, readFlag: 0 }, shop);
    const earlier = unread.find(({ body: { from } }) => from === way);
    const all = plus(num, earlier?.body.num ?? 0);
    const count = 1 + (earlier?.body.count ?? 0);
    const more = former ? `，原为${former.num}件（${former.goods}）` : '';
    const content = `${way}：${all}件${count > 1 ? `，共${count}单` : more}`;
    const news = { ...body(id), ...(!isOwn && { from: way, num: all, count }) };
    const message = { tagOne, title, content, body: news, userId, readFlag: 0, createdBy: 0 };
    saveRecord('message', { ...message, id: earlier?.id }, shop);
  }
}
