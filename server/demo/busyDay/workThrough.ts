import type { RoundMode } from '../../../src/bill/RoundMode';
import { plus } from '../../../src/core/numbers/DecimalMath';
import { openBusyShop } from './busyShop';
import { goodsWork } from './goods';
import { paidInAdvance } from './paidInAdvance';
import { salesOf } from './sales';

/** The people of two shops, each of whose deeds makes or changes a bill of some kind; the same for the same seed. */
export function employ(seed: number, roundMode: RoundMode) {
  const shop = openBusyShop(seed, roundMode);
  const { deeds: sales, sold, coupon } = salesOf(shop);
  const { deeds: advances, used } = paidInAdvance(shop, coupon);
  const deeds: Record<string, () => void> = { ...sales, ...advances, ...goodsWork(shop) };
  const names = [...Object.keys(deeds), 'sell', 'sell', 'sell', 'sell', 'takeBack'];
  return { ...shop, sold, used, deeds, names };
}

/** A day of two shops at several tills, with bills of every kind in any order. */
export function workThrough(seed: number, steps: number, roundMode: RoundMode) {
  const { deeds, names, used, ...people } = employ(seed, roundMode);
  const { random, sold } = people;
  for (let step = 0; step < steps; step += 1) deeds[random.pick(names)]();
  return { ...people, sold: { money: plus(sold.money, used.money), num: sold.num + used.num } };
}
