import { expect, test } from 'vitest';
import { plus } from '../../src/core/numbers/DecimalMath';
import { saveParam } from '../core/params';
import { seededRandom } from '../core/random';
import {
  type Bill,
  bringBack,
  cancel,
  collect,
  correct,
  finishOrder,
  order,
  recharge,
  sell,
} from '../stories/deeds';
import { type Figures, figures } from '../stories/figures';
import { daysLater, nextDay, planShop, shop } from '../stories/openStory';
import { ask, HERE, THERE } from '../stories/people';
import { setUsualRules } from '../stories/usualRules';

const LIVES = Number(process.env.LIVES ?? 4);
const FROM = Number(process.env.FROM ?? 1);
const DEEDS = 5;

const GOODS = ['coat', 'dress', 'shirt', 'belt'];

const open = planShop({ prepare: setUsualRules });

const balanceOf = (name: string) =>
  ask('vx-acct-get-balanceAndScore', { traderKind: 2, traderId: shop.customers[name] }).balance;

/** What a customer did on some ordinary days, by numbers that look random; what a page refuses doesn't happen. */
function liveOn(seed: number, shopId: number) {
  const random = seededRandom(seed);
  const bills: { bill: Bill; told: string }[] = [];
  const some = () => Object.fromEntries([[random.pick(GOODS), random.pick([1, 1, 2])]]);
  let isAway = true;
  const at = () => (isAway && random.chance(0.3) ? shopId : HERE);
  const sales = () => bills.filter(({ told }) => told.startsWith('buys'));
  const deeds: Record<string, () => Bill | undefined> = {
    'buys in cash': () => sell({ goods: some(), shopId: at() }),
    'buys for a half': () => sell({ goods: some(), pay: { cash: 25 } }),
    'buys on credit': () => sell({ goods: some(), pay: {}, shopId: at() }),
    'buys with a coupon': () => sell({ goods: { coat: 1 }, coupon: true }),
    'buys with older debts': () => sell({ goods: some(), settles: true }),
    'pays what is owed': () => collect({ cash: Math.max(10, -balanceOf('Anna')), shopId: at() }),
    'is let off 5': () => collect({ cash: Math.max(10, -balanceOf('Anna') - 5), letOff: 5 }),
    recharges: () => recharge({ cash: random.pick([300, 1000]) }),
    'brings back for money': () => bringBack(random.pick(sales()).bill),
    'leaves it as credit': () => bringBack(random.pick(sales()).bill, { as: 'credit' }),
    'exchanges for less': () => sell({ goods: { dress: -1, belt: 1 } }),
    orders: () => order({ goods: some(), pay: { cash: 50 } }),
    'has an order finished': () => {
      const made = bills.findLast(({ told }) => told === 'orders');
      if (made) finishOrder(made.bill);
      return undefined;
    },
  };
  const told: string[] = [];
  const live = (name = random.pick(Object.keys(deeds))) => {
    try {
      const bill = deeds[name]();
      told.push(name);
      if (bill) bills.push({ bill, told: name });
      return bill;
    } catch {
      return undefined;
    }
  };
  while (told.length < DEEDS) {
    live();
    if (random.chance(0.3)) nextDay();
  }
  // What is taken back or changed at once was done here.
  isAway = false;
  return { random, told, live };
}

/** Figures that somebody looks at; on which of her bills a debt stands is another matter. */
function look(): Figures {
  const all = figures();
  const unpaid = Object.keys(all).filter((name) => name.startsWith('unpaid for'));
  const kept = Object.keys(all).filter(
    (name) => !/ today$|^(stock of|worth|cost of|unpaid for)/.test(name),
  );
  return {
    ...Object.fromEntries(kept.map((name) => [name, all[name]])),
    unpaid: plus(0, ...unpaid.map((name) => all[name])),
  };
}

/** Those that are others than before. */
function changesSince(before: Figures) {
  const after = look();
  const names = Object.keys({ ...before, ...after });
  const changed = names.filter(
    (name) => Math.abs((after[name] ?? 0) - (before[name] ?? 0)) > 0.011,
  );
  return Object.fromEntries(changed.map((name) => [name, [before[name] ?? 0, after[name] ?? 0]]));
}

type Life = ReturnType<typeof liveOn>;

/** Each of them leaves everybody with what he had: no more and no less. */
const NOTHING: Record<string, (life: Life) => unknown> = {
  'what is cancelled at once': ({ live }) => {
    const before = look();
    const bill = live();
    if (!bill) return {};
    cancel(bill);
    return changesSince(before);
  },
  'a remark a week later': ({ live }) => {
    const bill = live();
    const before = look();
    daysLater(7);
    try {
      if (bill) correct(bill);
    } catch {
      // Some can't be changed any more.
    }
    return changesSince(before);
  },
  'an exchange there and back': ({ random }) => {
    const had = random.pick(GOODS);
    const other = random.pick(GOODS.filter((name) => name !== had));
    const postage = random.pick([0, 20]);
    sell({ goods: { [had]: 1 }, postage, pay: balanceOf('Anna') < 0 ? {} : undefined });
    const before = look();
    for (const [from, to] of [
      [had, other],
      [other, had],
    ]) {
      nextDay();
      const pay = balanceOf('Anna') < 0 ? {} : undefined;
      sell({ goods: { [from]: -1, [to]: 1 }, pay });
    }
    return changesSince(before);
  },
};

const WAYS = {
  'one purse': { isApart: '0', shopId: HERE },
  'two purses': { isApart: '1', shopId: HERE },
  'two shops': { isApart: '0', shopId: THERE },
};

// Others are tried with FROM=1000 LIVES=200 npx vitest run server/standing/nothingHappens
test.each(
  Object.keys(NOTHING).flatMap((what) =>
    Object.keys(WAYS).map((ways) => [what, ways as keyof typeof WAYS] as const),
  ),
)('%s changes nothing, with %s', (what, ways) => {
  const { isApart, shopId } = WAYS[ways];
  const found = [];
  for (let seed = FROM; seed < FROM + LIVES; seed += 1) {
    open();
    const session = { id: '', unitId: 1, shopId: HERE, userId: 101, isBoss: true, origin: '' };
    saveParam('shop', HERE, 'rofa_enable_verification', isApart, session);
    saveParam('shop', THERE, 'rofa_enable_verification', isApart, session);
    const life = liveOn(seed, shopId);
    const changed = NOTHING[what](life);
    if (Object.keys(changed as object).length) found.push({ seed, told: life.told, changed });
  }
  expect(found).toEqual([]);
});
