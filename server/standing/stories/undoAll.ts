import type { StoryCustomer } from './StoryCustomer';
import { placesInForce, tell } from './story';
import { HERE } from './storyShop';

/** What somebody has spent isn't taken from him. */
const IS_SPENT = /已使用，不能撤回/;

/**
 * Cancels all of a customer's bills, the newest first: nothing names it then. Says which one can't be cancelled, and
 * why, or what he has left afterwards.
 */
export function undoAll(customer: StoryCustomer) {
  const { story } = customer;
  const before = [...story];
  const kinds = [
    'sell',
    'takeBack',
    'collect',
    'recharge',
    'sellPass',
    'usePass',
    'sellRank',
  ] as const;
  for (const of of placesInForce(story, [...kinds]).reverse()) {
    const isEnded = customer.live({ does: 'cancel', of, shopId: story[of]?.shopId ?? HERE });
    if (isEnded) continue;
    if (IS_SPENT.test(customer.refusal)) return undefined;
    return { story: tell(before), of, refusal: customer.refusal };
  }
  const { balance, storedBalance, giftBalance, score } = customer.purse();
  const left = { balance, storedBalance, giftBalance, score, coupons: customer.coupons().length };
  return Object.values(left).some(Boolean) ? { story: tell(before), left } : undefined;
}
