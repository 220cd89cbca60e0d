import { TransfersTypes } from '../../src/bill/history/transfers/TransfersTypes';
import { Features } from '../../src/core/rights/Features';
import { tellPeople } from '../core/background/tellPeople';
import type { Session } from '../core/people/session';
import { find } from '../core/records/record';

const { transferIn, transferOut, apply } = Features;

export type Step = 'made' | 'changed' | 'withdrawn' | 'refused' | 'sentBack';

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
  titles: { refused: '调拨被拒收', sentBack: '调拨被退回' },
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
  shop: Session;
}

export function tellShop(
  kind: keyof typeof NEWS,
  step: Step,
  { id, num, shop }: Told,
  session: Session,
) {
  const { tagOne, right, titles, body, isWish }: News = NEWS[kind];
  const shops = [session, shop].map((one) => find('shop', one.shopId, one)?.name);
  if (isWish) shops.reverse();
  const content = `${shops.join(' → ')}：${num}件`;
  // Who works in both shops knows what he has done.
  const doer = shop.unitId === session.unitId ? session.userId : undefined;
  tellPeople([right], { tagOne, title: titles[step], content, body: body(id) }, shop, doer);
}
