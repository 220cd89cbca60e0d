import { seededRandom } from '../../core/random';
import { run } from '../../core/records/db';
import type { StoryShop } from '../stories/storyShop';
import { bringAllBack } from './bringAllBack';
import { type Deed, deedsOf } from './deeds';
import { type Fault, faultsAtEnd, faultsNow } from './faults';
import { Life } from './Life';

/** A deed with chances of its own: it stays possible when those before it are left out. */
export type Step = [deed: Deed, seed: number];

/** Lives through these steps, and brings everything back. Says what was wrong first of each kind. */
export function liveThrough(steps: readonly Step[], lastSeed: number, shop: StoryShop) {
  const decimals = lastSeed % 5 ? 2 : 0;
  const life = new Life(shop, {
    decimals,
    keepsGiftsApart: lastSeed % 3 > 0,
    keepsDebtsApart: false,
  });
  const all = deedsOf(life);
  const faults = new Map<string, Fault>();
  const note = (found: Fault[]) => {
    for (const fault of found) if (!faults.has(fault.what)) faults.set(fault.what, fault);
  };
  for (const [deed, seed] of steps) {
    life.random = seededRandom(seed);
    all.deeds[deed]();
    note(faultsNow(life));
  }
  life.random = seededRandom(lastSeed);
  const left = bringAllBack(life, all).map((bill) => life.titleOf(bill));
  const why = life.refusals.at(-1);
  note(left.length ? [{ what: `stuck: ${why}`, found: left, right: [] }] : faultsAtEnd(life));
  // What former customers did needs no recalculation.
  run("UPDATE rec SET flag = -1 WHERE kind IN ('sale', 'recharge') AND flag = 1");
  return { faults, told: life.told };
}
