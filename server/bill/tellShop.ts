import { TransfersTypes } from '../../src/bill/history/transfers/TransfersTypes';
import { Features } from '../../src/core/Features';
import { find } from '../core/record';
import type { Form, Session } from '../core/session';
import { tellPeople } from '../core/tellPeople';

const { transferIn, apply } = Features;

export type Step = 'made' | 'changed' | 'withdrawn';

interface News {
  tagOne: string;
  /** Opens the page to which the message leads. */
  right: string;
  titles: Record<Step, string>;
  body: (id: number) => Form;
}

const sent = {
  titles: { made: '调拨待收货', changed: '调拨单已修改', withdrawn: '调拨单已撤回' },
  body: (billId: number) => ({ billId, type: TransfersTypes.IN }),
};
const asked = { made: '新的要货单', changed: '要货单已修改', withdrawn: '要货单已撤回' };

/** What one shop does that another one has to know: goods are on their way to it, or wanted of it. */
const NEWS = {
  transfer: { ...sent, tagOne: '3700', right: transferIn.query },
  chainTransfer: { ...sent, tagOne: 'chainMoveBill', right: transferIn.chainTransferTab },
  askBill: {
    tagOne: '3900',
    right: apply.receivecCheck,
    titles: asked,
    body: (askBillId: number) => ({ askBillId }),
  },
  requisition: {
    tagOne: 'chainMoveOutAskCreated',
    right: transferIn.chainAskGoodsTab,
    titles: asked,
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
  const { tagOne, right, titles, body }: News = NEWS[kind];
  const content = `${find('shop', session.shopId, session)?.name}：${num}件`;
  // Who works in both shops knows what he has done.
  const doer = shop.unitId === session.unitId ? session.userId : undefined;
  tellPeople([right], { tagOne, title: titles[step], content, body: body(id) }, shop, doer);
}
