/*
 * Random runs of purchases, orders and returns check that a cancelled bill leaves no trace in the
 * figures. A bill goes through correctBought right after its deed, which must change nothing. Then
 * it is either cancelled at once, back to the figures before it, or kept in inForce until the end,
 * where cancelling from the newest to the oldest must restore the first figures.
 */
import { expect, test } from 'vitest';
import { seededRandom } from '../core/random';
import { figures } from './figures';
import { nextDay, planShop } from './openStory';
import {
  type BoughtBill,
  buy,
  cancelBought,
  correctBought,
  enterGoods,
  orderThere,
  sendBack,
  storeOrdered,
} from './stockDeeds';

const open = planShop({
  goods: {},
  suppliers: ['Lee', 'Kim'],
  prepare() {
    enterGoods('coat', 100, 50, 10);
    enterGoods('belt', 40, undefined, 5);
    enterGoods('jacket', 90);
  },
});

const DEEDS = 7;

/** Others are tried with FROM=100 npm test -- server/stories/boughtAndCancelled */
const FROM = Number(process.env.FROM ?? 1);

test.each([0, 1, 2, 3, 4, 5].map((more) => FROM + more))(
  'a remark on a purchase changes nothing, and cancelled ones have never been (%i)',
  (seed) => {
    open();
    const { pick, int, chance } = seededRandom(seed);
    const goods = () => ({ [pick(['coat', 'belt', 'jacket'])]: int(1, 9) });
    const bought = () => {
      const pay = pick([{}, { cash: 30 }, { card: 20 }]);
      const from = pick(['Lee', 'Kim']);
      // Later goods win over earlier ones of the same name: coat 3 and coat 5 make 5, not 8.
      return { goods: { ...goods(), ...goods() }, price: pick([10, 19.9, 33.33, 50]), from, pay };
    };
    const deeds = [
      () => buy(bought()),
      () => buy(bought()),
      () => orderThere(bought()),
      () => sendBack(goods(), { from: pick(['Lee', 'Kim']) }),
    ];
    const first = figures();
    const inForce: BoughtBill[] = [];
    for (let deed = 0; deed < DEEDS; deed += 1) {
      if (chance(0.3)) nextDay();
      const before = figures();
      const bill = pick(deeds)();
      const after = figures();
      correctBought(bill);
      expect(figures()).toEqual(after);
      if (chance(0.4)) {
        cancelBought(bill);
        expect(figures()).toEqual(before);
        continue;
      }
      inForce.push(bill);
      if (bill.kind !== 'purchaseOrder') continue;
      // What is stored gets a bill of its own, pushed after its order, so the reversed list
      // cancels it first.
      const { val: id } = storeOrdered(bill, 1);
      inForce.push({ id, kind: 'purchase', form: {} });
    }
    for (const bill of inForce.reverse()) cancelBought(bill);
    expect(figures()).toEqual(first);
  },
);
