import { BillCustomPayModelType } from '../../../src/bill/BillCustomPayModelType';
import { UN_PAY_ONLINE_TYPEID } from '../../../src/bill/PayTypes';
import type { Fields } from '../../core/forms/form';
import type { ShopId } from './storyShop';

/** A bill as it was typed: its lines say by their place which one of a former bill they mean. */
export interface Typed {
  main?: Fields<'totalMoney' | 'usedScore' | 'favorMoney' | 'giftsMoney'>;
  details?: Fields<'tenantSpuId' | 'colorId' | 'sizeId' | 'num' | 'realPrice' | 'money' | 'line'>[];
  payways?: Fields<'typeId' | 'money'>[];
  fin?: Fields<'verifyMoney'>;
}

/** What a cashier typed. Bills are named by their place in the story, so that it can happen to others too. */
export interface Step {
  does:
    | 'sell'
    | 'takeBack'
    | 'collect'
    | 'recharge'
    | 'sellPass'
    | 'usePass'
    | 'sellRank'
    | 'change'
    | 'moveToOther'
    | 'scan'
    | 'payByPhone'
    | 'cancel';
  /** The step whose bill is taken back, used, changed, paid or cancelled. */
  of?: number;
  /** Those whose debts are paid along. */
  settles?: number[];
  /** The sale that brought the coupon which is spent. */
  couponOf?: number;
  shopId: ShopId;
  form?: Typed;
}

/** Nothing stands where a step wasn't possible. */
export type Story = (Step | undefined)[];

/** What is left of a story: nothing that was cancelled or somebody else's, and each bill as it was in the end. */
export function withoutDetours(story: Story): Story {
  const rest = [...story];
  for (const [place, step] of story.entries()) {
    if (step?.of === undefined) continue;
    const changed = rest[step.of];
    if (step.does === 'cancel' || step.does === 'moveToOther') rest[step.of] = undefined;
    else if (step.does === 'change' && changed) rest[step.of] = { ...changed, form: step.form };
    else continue;
    rest[place] = undefined;
  }
  for (const [place, step] of rest.entries()) {
    if (step && BY_PHONE.includes(step.does) && !rest[step.of ?? -1]) rest[place] = undefined;
  }
  return rest;
}

const WAYS: Record<number, string> = {
  1: 'in cash',
  [UN_PAY_ONLINE_TYPEID]: 'by phone',
  [BillCustomPayModelType.balancePay]: 'of his own',
  [BillCustomPayModelType.storedGiftPay]: 'of his gifts',
};

const ENDS: Step['does'][] = ['cancel', 'moveToOther'];
const BY_PHONE: Step['does'][] = ['scan', 'payByPhone'];

/** Where bills of these kinds were made that are still in force and the customer's, the oldest first. */
export function placesInForce(story: Story, kinds: Step['does'][]) {
  const gone = new Set(story.map((step) => (step && ENDS.includes(step.does) ? step.of : -1)));
  return [...story.keys()].filter((place) => {
    const step = story[place];
    return step && kinds.includes(step.does) && !gone.has(place);
  });
}

/** The steps as a person would tell them. */
export const tell = (story: Story) =>
  story.flatMap((step, place) => {
    if (!step) return [];
    const { does, of, settles, couponOf, shopId, form } = step;
    const { main, details = [], payways = [] }: Typed = form ?? {};
    const parts = [
      ...details.map(({ tenantSpuId, num, realPrice }) =>
        tenantSpuId ? `${num} of ${tenantSpuId} at ${realPrice}` : '',
      ),
      ...payways.map(({ typeId, money }) => `${money} ${WAYS[typeId]}`),
      main?.usedScore ? `${main.usedScore} points` : '',
      main?.favorMoney ? `${main.favorMoney} let off` : '',
      main?.giftsMoney ? `${main.giftsMoney} as a gift` : '',
      couponOf === undefined ? '' : `coupon of ${couponOf}`,
      settles?.length ? `settles ${settles}` : '',
    ];
    return `${place} ${does} ${of ?? ''} in ${shopId}: ${parts.filter(Boolean).join(', ')}`;
  });
