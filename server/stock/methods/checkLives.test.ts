/*
 * Plays random lives of one SKU in a test shop and checks that the books end up right. Each life
 * draws its steps from a seeded generator, sends them as requests, and keeps its own tally beside
 * them: there for the pieces that really lie in the shop, unseen for what changed since somebody
 * last looked. The books may lag behind while plans are open, so all of them are finished before
 * the comparison. The lives run one after another on the same shop, hence each first sets the
 * stock.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../../core/people/session';
import { seededRandom } from '../../core/random';
import { stockOf } from '../../core/records/ledger';
import { dateText } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const SHOP = 11;
const LIVES = Number(process.env.LIVES) || 40;

let boss: ReturnType<typeof logIn>;
let sku: Form;
let accountId: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  const { tenantSpuId, colorId, sizeId } = boss.ask('vx-syncdata', {
    table: 'dres_style_detail',
  }).rows[0];
  sku = { tenantSpuId, colorId, sizeId };
  accountId = boss.ask('vx-fin-acct-list-by-tenantReal', { shopId: SHOP }).rows[0].id;
});
afterAll(closeTestShop);

const booked = () =>
  stockOf(sku.tenantSpuId).find(
    ({ shopId, colorId, sizeId }) =>
      shopId === SHOP && colorId === sku.colorId && sizeId === sku.sizeId,
  )?.num ?? 0;

/**
 * A negative num is a return and brings pieces back. With a price of 1 the money equals the
 * number.
 */
function sell(num: number) {
  const main = { hashKey: randomUUID(), shopId: SHOP, proDate: dateText(), totalNum: num };
  boss.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { ...main, totalMoney: num },
    details: [{ ...sku, num, price: 1, realPrice: 1, money: num }],
    payways: [{ typeId: 1, accountId, money: num, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
}

interface Plan {
  id: number;
  /** Its count, which can be corrected. */
  bill?: Form;
  num?: number;
  /**
   * Set when the stock was adjusted after the count. A new count replaces the whole object and so
   * drops it.
   */
  isCorrected?: boolean;
}

/** Pieces that lie in a shop while some count them, some sell, and some vanish or turn up. */
function live(seed: number) {
  const { int, pick, chance } = seededRandom(seed);
  const open: Plan[] = [];
  const processed: Plan[] = [];
  const log: string[] = [];
  let there = int(3, 12);
  /** What nobody can know: it has happened since somebody looked. */
  let unseen = 0;

  const adjust = () =>
    boss.ask('vx-dres-adjustInv', { invId: SHOP, billDetails: [{ ...sku, commitNum: there }] });
  const finish = (place: number) => {
    // With no plan open, nothing is taken out and plan is undefined, so the step does nothing.
    const [plan] = open.splice(place, 1);
    if (!plan?.bill) return;
    // Only such a plan may be cancelled: the adjustment already booked what was seen. Cancelling
    // another would lose its count, and the final comparison would fail.
    if (plan.isCorrected && chance(0.5)) {
      boss.ask('vx-rofa-cancellationCheckPlan', { id: plan.id });
      return;
    }
    boss.ask('vx-rofa-dealCheckPlan', { id: plan.id, bizDate: dateText() });
    processed.push(plan);
  };
  const steps: Record<string, () => void> = {
    sell() {
      const num = there > 1 && chance(0.7) ? 1 : -1;
      sell(num);
      there -= num;
    },
    vanish() {
      // From 5 pieces, one that vanishes leaves there at 4 and unseen at 1. The books still say 5,
      // which is their sum.
      const num = there > 0 && chance(0.6) ? 1 : -1;
      there -= num;
      unseen += num;
    },
    count() {
      const plan = chance(0.6) ? pick(open) : undefined;
      // The same number again may be a remark that was added.
      if (plan?.num === there) return;
      // The random remark keeps the server from handing back a plan that was left empty.
      const { id, bill }: Plan = plan ?? {
        id: boss.ask('vx-rofa-saveCheckPlan', { checkType: 5, rem: randomUUID() }).val,
      };
      const form = { planId: id, billDetails: [{ ...sku, commitNum: there }] };
      const own = bill && { id: bill.val, ver: bill.ver };
      const counted = {
        id,
        num: there,
        bill: boss.ask('vx-rofa-saveCheckBill', { ...form, ...own }),
      };
      if (plan) open[open.indexOf(plan)] = counted;
      else open.push(counted);
      unseen = 0;
    },
    correct() {
      // Who leaves the number as it is has said nothing of it.
      if (booked() === there) return;
      adjust();
      for (const plan of [...open, ...processed]) plan.isCorrected = true;
      unseen = 0;
    },
    process: () => finish(int(0, open.length - 1)),
    // Takes back the plan processed last, since the server refuses one whose goods a later plan
    // has processed, and here all share one SKU.
    takeBack() {
      const plan = processed.pop();
      if (!plan) return;
      boss.ask('vx-rofa-rollBackCheckPlan', { id: plan.id });
      open.push(plan);
    },
  };

  adjust();
  for (let count = int(8, 24); count > 0; count -= 1) {
    const step = pick(Object.keys(steps));
    steps[step]();
    log.push(`${step}: ${there} there, ${booked()} booked`);
  }
  while (open.length) finish(int(0, open.length - 1));
  expect(booked(), `${seed}\n${log.join('\n')}`).toBe(there + unseen);
}

test('in whatever order goods are counted, sold and corrected, the shop has what was seen last', () => {
  for (let seed = 1; seed <= LIVES; seed += 1) live(seed);
});
