/*
 * Plays random customer lives in which each customer holds one coupon, and checks that he can't
 * have both the coupon and its saving. He buys, exchanges, brings back and cancels bills; after
 * each step the list value of what he holds is compared with what he has paid. The bills still
 * standing are the only record of his goods, so a cancelled one simply drops out. At the end
 * everything is brought back and the coupon has to be usable again.
 */
import { expect, test } from 'vitest';
import { seededRandom } from '../../../server/core/random';
import { total } from '../../../server/core/records/ledger';
import { get, insert, update } from '../../../server/core/records/record';
import { COUPON_STATE } from '../../../server/marketing/promotions';
import { minus, plus, times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { ask, openTestShop, removeAll, setParameters } from '../testShop';

/** Others are tried with `FROM=1000 LIVES=100`. */
const FROM = Number(process.env.FROM ?? 1);
/**
 * Each seed is a life with a customer and a coupon of its own.
 */
const LIVES = Number(process.env.LIVES ?? 8);
const STEPS = 8;
const PRICES = [100, 60];

/**
 * A negative number takes goods back.
 */
type Line = [goods: GoodsItem, num: number];

/** What the server asks first is confirmed; what it refuses stays as it was. */
function cancel(id: number, consent?: string): boolean {
  // The first call goes without consent. If the server throws, its message is sent back as the
  // consent; a second refusal returns false, and nothing is asked a third time.
  try {
    ask('vx-rofa-cancellationBill', { id, consent, returnUsedCoupons: true });
    return true;
  } catch (error) {
    return !consent && cancel(id, (error as Error).message);
  }
}

test('a coupon isn’t free while goods are cheaper by it, and is free once everything is back', async () => {
  const store = await openTestShop();
  await setParameters({ sales_discount_mode: '3', rofa_return_price_mode: '1', price_scale: '2' });
  removeAll('activity');
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
  const sizesOf = (style: unknown) => goods.filter(({ spuID }) => spuID === style).slice(0, 3);
  const plain = goods.filter(({ special, priceBySku }) => !special && !priceBySku);
  const skus = [...new Set(plain.map(({ spuID }) => spuID))]
    .filter((style) => sizesOf(style).length > 2)
    .slice(0, PRICES.length)
    .flatMap((style, place) => {
      // Record and copies get the same price, since the check below reckons with price1 while the
      // server reads the style.
      update('dres_style', style, { stdprice1: PRICES[place] }, session);
      return sizesOf(style).map((one) => GoodsItem.copy(one, { price1: PRICES[place] }));
    });
  const off = { title: '减15', shopIds: [-1], execDto: { execType: 5, execNum: 15 } };
  // One coupon serves for all lives; what is used up and freed is the custCoupon that each
  // customer gets.
  const { id: coupId } = insert('coupon', { ...off, spuRange: 1 }, session);
  const inAccounts = () =>
    plus(0, ...stores.accountsStore.availableAccounts.map(({ id }) => total('account', id)));

  for (let seed = FROM; seed < FROM + LIVES; seed += 1) {
    const { chance, int, pick } = seededRandom(seed);
    const name = `客人${seed}`;
    const { val: id } = ask('vx-mdm-saveCustomer', { userName: name });
    const given = { custId: id, coupId, effectiveDate: '2020-01-01' };
    const { id: coupon } = insert('custCoupon', given, session);
    // Earlier lives have left money in the accounts, so only the difference from here on is this
    // customer's.
    const before = inAccounts();
    const bills = new Map<number, Line[]>();
    const log: unknown[] = [{ seed }];
    // Summed from the bills each time: 3 bought on one and 1 brought back on another leave 2.
    const held = (sku: GoodsItem) =>
      plus(0, ...[...bills.values()].flat().map(([one, num]) => (one === sku ? num : 0)));

    /** He pays what it costs, and may use his coupon. */
    async function trade(...lines: Line[]) {
      store.reset();
      await store.buyer.choose({ id, name });
      for (const [sku, num] of lines) {
        await store.addDetailItem(GoodsItem.copy(sku), num);
        // A trade has at most one line taken back, so the first negative one is the right one.
        const back = store.detailItems.find((one) => one.num < 0);
        if (back && num < 0) await store.prices.loadReturnPrice(back);
      }
      await store.promotions.match();
      const { usableCoups = [] } = store.customer ?? {};
      // Only the coupon of this life counts, and only if it may be used for these goods.
      const usable = usableCoups.filter((one) => one.mineId === coupon && one.usableFlag === 1);
      // In the other cases he pays without it, so that bills with and without the coupon mix.
      if (chance(0.7)) store.promotions.usedCoups = usable;
      await store.preparePayment();
      const { data } = await store.save();
      bills.set(Number(data.val), lines);
      log.push(lines.map(([{ key }, num]) => `${num} ${key}`));
    }

    const steps = {
      buy: () => trade([pick(skus), int(1, 3)]),
      async exchange() {
        const sku = pick(skus.filter(held));
        if (!sku) return;
        const isOther = chance(0.2);
        // Mostly the same style and so the same price; one time in five any other goods may be
        // chosen.
        const others = skus.filter((one) => one !== sku && (isOther || one.spuID === sku.spuID));
        const num = int(1, held(sku));
        await trade([sku, -num], [pick(others), num]);
      },
      async bringBack() {
        const sku = pick(skus.filter(held));
        if (sku) await trade([sku, -int(1, held(sku))]);
      },
      cancel() {
        // One of the two newest bills still standing, as a Map keeps the order in which they were
        // added.
        const bill = pick([...bills.keys()].slice(-2));
        // If the server refuses, the bill stays in the map and its goods still count.
        if (bill && cancel(bill)) log.push({ cancelled: bills.delete(bill) });
      },
    };
    // Gives the later steps something to exchange, bring back or cancel.
    await steps.buy();
    for (let step = 0; step < STEPS; step += 1) {
      // Exchange stands in the list twice, so it comes up in two of five picks.
      await steps[pick(['exchange', ...Object.keys(steps)]) as keyof typeof steps]();
      const listed = plus(0, ...skus.map((sku) => times(held(sku), sku.price1 ?? 0)));
      // Taking away -before adds it back. Holding one piece listed at 100 after paying 85, he has
      // it 15 cheaper, so his coupon mustn't be usable.
      const cheaper = minus(listed, inAccounts(), -before);
      const isFree = get('custCoupon', coupon, session).flag === COUPON_STATE.usable;
      // Prices of several pieces are rounded.
      expect(isFree && cheaper >= 0.1, JSON.stringify([log, cheaper])).toBe(false);
    }
    // Each kind goes back whole on a bill of its own.
    for (const sku of skus.filter(held)) await trade([sku, -held(sku)]);
    // Read afresh, because the last returns may have changed its state.
    const { flag } = get('custCoupon', coupon, session);
    expect(flag, JSON.stringify(log)).toBe(COUPON_STATE.usable);
  }
});
