import { isDeepStrictEqual } from 'node:util';
import { minus } from '../../../src/core/numbers/DecimalMath';
import { fixedOn, holdings } from './holdings';
import { StoryCustomer } from './StoryCustomer';
import { type Story, withoutDetours } from './story';
import type { StoryShop } from './storyShop';

/** The same happens to somebody else, as far as it is possible for him. */
export function liveAgain(story: Story, shop: StoryShop) {
  const customer = new StoryCustomer(shop);
  for (const step of story) customer.live(step);
  return customer;
}

/** Points of a return stay on its paper: what their rounding leaves goes with the next return. Some shops have whole ones. */
const restOf = (score: number) => (Number.isInteger(score) ? 1 : 0.02);

const BILLS = ['sell', 'takeBack', 'collect', 'usePass'];

/**
 * What somebody has at the end of his story, beside what another one has to whom only that happened which was
 * left of it. Nothing where the two can't be compared.
 */
export function comparePair(one: StoryCustomer) {
  const rest = withoutDetours(one.story);
  if (isDeepStrictEqual(rest, one.story)) return undefined;
  const twin = liveAgain(rest, one.shop);
  // He never had the money, points or coupons that were spent.
  if (rest.some((step, place) => step && !twin.story[place])) return undefined;
  const places = [...rest.keys()].filter((place) => BILLS.includes(rest[place]?.does ?? ''));
  const [ownDays, otherDays] = [one, twin].map((customer) =>
    places.map((place) => fixedOn(customer, place)),
  );
  if (!isDeepStrictEqual(ownDays, otherDays)) return undefined;
  const [found, right] = [one, twin].map((customer) => holdings(customer, places));
  const isNear = Math.abs(minus(found.score, right.score)) <= restOf(right.score);
  const isSame = isNear && isDeepStrictEqual({ ...found, score: right.score }, right);
  return { found, right, isSame };
}
