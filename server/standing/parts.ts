import { sum } from '../core/records/amounts';
import { groupedBy } from '../core/records/groupedBy';

/** What goods are worth to their customer, by the purchase that promised him something for them. */
export interface Part {
  /** 0 where that is unknown. */
  sale: number;
  worth: number;
  /** What the goods had cost that came back for these: up to that, dearer ones are the same purchase. */
  first: number;
  gift: number;
  /** Its purchase's price, as if all of that lay in the goods that earn cash. */
  earning: number;
  /** The points that these goods brought, and those that paid them. */
  score: number;
  usedScore: number;
  /** Whether they are goods of that purchase, or another size of them: these cost what the first ones did. */
  isOwn: boolean;
}

/** What belongs to some worth goes with its share. */
const NO_SHARES = { first: 0, gift: 0, earning: 0, score: 0, usedScore: 0 };
const SHARED = Object.keys(NO_SHARES) as (keyof typeof NO_SHARES)[];

/** Goods whose purchase nobody knows promise nothing. */
export const unknownParts = (worth: number): Part[] =>
  worth > 0 ? [{ ...NO_SHARES, sale: 0, worth, first: worth, isOwn: false }] : [];

export const worthOf = (parts: readonly Part[]) => sum(parts.map(({ worth }) => worth));

/** A share of the worth of some goods, and what is left without it. */
export function split(part: Part, worth: number): [taken: Part, left: Part] {
  const share = part.worth ? worth / part.worth : 0;
  const taken = { ...part, worth };
  const left = { ...part, worth: sum([part.worth, -worth]) };
  for (const name of SHARED) {
    taken[name] = sum([part[name] * share]);
    left[name] = sum([part[name], -taken[name]]);
  }
  return [taken, left];
}

/** Takes so much worth off some goods, the latest purchase first. */
export function takeOff(parts: readonly Part[], worth: number) {
  let rest = worth;
  const [taken, left]: [Part[], Part[]] = [[], []];
  for (const part of parts.toReversed()) {
    const [some, others] = split(part, Math.min(rest, part.worth));
    rest = sum([rest, -some.worth]);
    if (some.worth || !part.worth) taken.unshift(some);
    left.unshift(others);
  }
  return { taken, left };
}

/** What belongs to one purchase is one part, the oldest first. */
export const together = (parts: readonly Part[]) =>
  [...groupedBy(parts, ({ sale }) => sale).values()]
    .map((same) => {
      const all = { ...same[0] };
      for (const name of ['worth', ...SHARED] as const)
        all[name] = sum(same.map((one) => one[name]));
      return { ...all, isOwn: same.some((one) => one.isOwn) };
    })
    .sort((a, b) => a.sale - b.sale);

/** Gift money has paid so much of some goods: what their purchases don't know of yet, it paid of the latest. */
export function withGift(parts: readonly Part[], gift: number): readonly Part[] {
  // Most goods know of none, and copies of thousands take their time.
  if (!gift && parts.every((part) => !part.gift)) return parts;
  let more = sum([gift, ...parts.map((part) => -part.gift)]);
  return parts
    .toReversed()
    .map((part) => {
      const own = Math.min(part.worth, Math.max(0, part.gift + more));
      more = sum([more, part.gift, -own]);
      return { ...part, gift: own };
    })
    .reverse();
}

/** New goods are the purchases that came back for them, up to what these had cost first. What is dearer is their own. */
export function partsOf(
  { id, price }: { id: number; price: number },
  back: readonly Part[],
): readonly Part[] {
  let rest = price;
  const parts = back.map((part) => {
    // Another size for what cost no money has all that had paid it.
    const used = part.isOwn && !part.worth ? part : split(part, Math.min(rest, part.worth))[0];
    rest = sum([rest, -used.worth]);
    return { ...used, first: part.first };
  });
  for (const part of parts) {
    const more = Math.min(rest, Math.max(0, sum([part.first, -part.worth])));
    const growth = part.worth ? sum([part.worth, more]) / part.worth : 1;
    part.earning = part.worth ? part.earning * growth : more;
    part.score *= growth;
    part.worth = sum([part.worth, more]);
    rest = sum([rest, -more]);
  }
  // Begun with a spread, these took as long as all the rest of an account.
  const none = { gift: 0, score: 0, usedScore: 0 };
  return [...parts, { sale: id, worth: rest, first: rest, earning: rest, isOwn: true, ...none }];
}
