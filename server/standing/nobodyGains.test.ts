import { afterAll, beforeAll, expect, test } from 'vitest';
import { seededRandom } from '../core/random';
import { demoSecurityCode } from '../demo/seedUnit';
import { closeTestShop } from '../testShop';
import type { Deed } from './lives/deeds';
import { liveThrough, type Step } from './lives/liveThrough';
import { openLivesShop } from './lives/openLivesShop';
import type { StoryShop } from './stories/storyShop';

const LIVES = Number(process.env.LIVES ?? 40);
const FROM = Number(process.env.FROM ?? 1);
const STEPS = Number(process.env.STEPS ?? 8);

/** How often customers do what, beside each other. */
const SHARES: Record<Deed, number> = {
  buy: 5,
  exchange: 4,
  correct: 4,
  name: 3,
  collect: 2,
  deliver: 2,
  bringBack: 1,
  passBy: 1,
  takeBack: 1,
  recharge: 2,
  cancel: 1,
  payOut: 1,
  payByPhone: 1,
  order: 1,
  pass: 1,
  rank: 1,
};
const DEEDS = (Object.keys(SHARES) as Deed[]).flatMap((deed) =>
  new Array<Deed>(SHARES[deed]).fill(deed),
);

let shop: StoryShop;

beforeAll(() => {
  shop = openLivesShop(demoSecurityCode);
});
afterAll(closeTestShop);

function stepsOf(seed: number) {
  const { pick, int } = seededRandom(seed);
  return Array.from({ length: STEPS }, (): Step => [pick(DEEDS), int(1, 1e9)]);
}

/** The fewest steps after which the same is wrong. */
function shorten(steps: Step[], seed: number, what: string): Step[] {
  for (const place of [...steps.keys()].reverse()) {
    const fewer = steps.toSpliced(place, 1);
    if (liveThrough(fewer, seed, shop).faults.has(what)) return shorten(fewer, seed, what);
  }
  return steps;
}

// Others are tried with FROM=1000 LIVES=500 npx vitest run server/standing/nobodyGains
test('whoever brings everything back has what he had, and nobody gains on the way', () => {
  const seedsOf = new Map<string, number[]>();
  for (let seed = FROM; seed < FROM + LIVES; seed += 1) {
    const { faults } = liveThrough(stepsOf(seed), seed, shop);
    for (const what of faults.keys()) {
      seedsOf.set(what, [...(seedsOf.get(what) ?? []), seed]);
    }
  }
  const found = [...seedsOf].map(([what, seeds]) => {
    const steps = shorten(stepsOf(seeds[0]), seeds[0], what);
    const { faults, told } = liveThrough(steps, seeds[0], shop);
    return { ...faults.get(what), lives: seeds.length, seeds: seeds.slice(0, 9).join(), told };
  });
  expect(found).toEqual([]);
});
