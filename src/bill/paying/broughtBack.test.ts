/*
 * Plays random customer lives against a test shop and checks the money after each trade. A life is
 * a series of purchases, exchanges, returns and changes of offers, after which he brings back all
 * he still holds. Each trade goes through the shared bill store and a payment page, whose figures
 * are read before saving and compared with what the accounts and his balance really moved by. What
 * he paid over his whole life must in the end nearly match what stands on his balance.
 */
import { expect, test, vi } from 'vitest';
import { seededRandom } from '../../../server/core/random';
import { total } from '../../../server/core/records/ledger';
import { insert, update } from '../../../server/core/records/record';
import { AppAlert } from '../../components/popup/AppAlert';
import { minus, plus, times } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { BillType } from '../BillType';
import { ask, openTestShop, removeAll, setParameters } from '../testShop';
import { BillPayingScreenStore } from './BillPayingScreenStore';
import { VerifyBillListStore } from './writeOff/VerifyBillListStore';

/** Others are tried with `FROM=1000 LIVES=100 STEPS=14`. */
const FROM = Number(process.env.FROM ?? 30998);
/**
 * A failing life can be run alone with FROM set to the seed in its log, LIVES=1 and the same
 * STEPS, since the steps use up the random numbers.
 */
const LIVES = Number(process.env.LIVES ?? 6);
const STEPS = Number(process.env.STEPS ?? 8);
/**
 * One price for each style, so the length also limits how many styles are traded: three styles of
 * three goods give at most nine.
 */
const PRICES = [100, 60, 35];
/**
 * Every use is added up, as this money never comes in and widens what the last check lets through.
 */
const WIPED_OFF = 2;

/**
 * A negative number takes goods back.
 */
type Line = [goods: GoodsItem, num: number];

/**
 * Read at each call, because the shop is opened only within the test.
 */
const session = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
};

/** Three sizes or colours of each of some styles. */
async function stock() {
  // Special goods and those priced one by one are left out, so that a single price can hold for a
  // whole style.
  const found = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 400 });
  const plain = found.filter(({ special, priceBySku }) => !special && !priceBySku);
  const styles = [...new Set(plain.map(({ spuID }) => spuID))]
    .map((style) => plain.filter(({ spuID }) => spuID === style))
    .filter(({ length }) => length > 2);
  // The price goes both into the style's record and into the copies, so that the server and the
  // page reckon with the same one.
  return styles.slice(0, PRICES.length).flatMap((style, place) => {
    const price1 = PRICES[place];
    update('dres_style', style[0].spuID, { stdprice1: price1, priceBySku: 0 }, session());
    return style.slice(0, 3).map((goods) => GoodsItem.copy(goods, { price1 }));
  });
}

/**
 * One of these is picked at a time. Its own fields win over the general ones in changeOffer, so
 * the last keeps its spuRange of 3 and holds only for the style of the goods passed in.
 */
const offersFor = ({ spuID: spuId }: GoodsItem) => [
  { actType: 8, ruleType: 2, execVal: { execType: 22, execOther: [{ num: 100, value: 30 }] } },
  { actType: 8, ruleType: 3, execVal: { execType: 21, execOther: [{ num: 2, value: 8 }] } },
  { actType: 15, execVal: { autoExecDouble: 1, buyNum: 2, giveNum: 1 } },
  { actType: 9, spuRange: 3, spuList: [{ spuId, execVal: { execType: 2, execNum: 60 } }] },
];

test('who brings back all that he bought has no more than he paid, and each page says what is booked', async () => {
  // What isn't paid out may stay on his balance.
  const told = vi.spyOn(AppAlert, 'alert').mockImplementation((_title, _message, buttons) => {
    // Each alert is answered at once with its last button, so that no trade waits for a cashier.
    buttons?.at(-1)?.onPress?.();
  });
  const store = await openTestShop();
  await setParameters({
    sales_discount_mode: '3',
    rofa_return_price_mode: '1',
    rofa_sales_auto_favor_config: '',
    price_scale: '2',
  });
  // From here on only the offers that a life adds itself can change a price.
  removeAll('activity');
  const skus = await stock();
  const inAccounts = () =>
    plus(0, ...stores.accountsStore.availableAccounts.map(({ id }) => total('account', id)));

  for (let seed = FROM; seed < FROM + LIVES; seed += 1) {
    const { chance, int, pick } = seededRandom(seed);
    const name = `客人${seed}`;
    const { val: id } = ask('vx-mdm-saveCustomer', { userName: name });
    // The keys are the very objects in skus. Trades put copies on the page but count under these
    // originals.
    const held = new Map(skus.map((goods) => [goods, 0]));
    const offers: number[] = [];
    const log: unknown[] = [{ seed }];
    let paid = 0;
    let wipedOff = 0;
    const has = () => plus(total('balance', id), total('stored', id));

    /** Sells some goods and takes others back; the customer pays a part of what the page proposes. */
    async function trade(lines: Line[], part = 1) {
      store.reset();
      // Loaded again for each trade, because changeOffer may have added or ended an offer since
      // the last one.
      for (const kind of ['fullReduction', 'buyXFreeY', 'timeLimit'] as const) {
        await store.promotions.load(kind);
      }
      await store.buyer.choose({ id, name });
      for (const [goods, num] of lines) {
        await store.addDetailItem(GoodsItem.copy(goods), num);
        const back = store.detailItems.find(
          (one) => one.num < 0 && one.goodsItem.key === goods.key,
        );
        // Only lines taken back need this: they are priced by the return, not as a new sale.
        if (back && num < 0) await store.prices.loadReturnPrice(back);
      }
      if (chance(0.2)) store.updateDiscount(pick([0.95, 0.7]));
      await store.promotions.match();
      const page = new BillPayingScreenStore({ store, type: BillType.SALE }, () => true);
      await page.refresh();
      const open = new VerifyBillListStore({ compId: id });
      if (chance(0.25)) await open.reload();
      for (const bill of open.rowsByKey.values()) if (chance(0.6)) open.toggle(bill);
      if (open.selectedBill.size) page.setVerifiedBills(open.finish());
      // The check has to come back with nothing before the money is wiped off.
      if (chance(0.15) && !page.checkFavorMoney(WIPED_OFF)) {
        page.changeFavorMoney(String(WIPED_OFF));
        wipedOff += WIPED_OFF;
      }
      const [proposed] = store.accounts.filled;
      // Only the first filled account is cut: of a proposed 200, a part of 0.4 leaves 80 and a
      // part of 0 leaves nothing paid.
      if (part < 1 && proposed) page.setAmount(proposed, store.toPrice(proposed.value * part));

      // Taken before the save, so that the page's promise is compared with the booking and not
      // with itself.
      const { isReturn, endedDebt, verifyMoney, totalSum, totalMoney, storedMoney } = store;
      const sign = isReturn ? -1 : 1;
      // What his balance should move by. With 120 left owing on a sale and nothing else involved
      // this is -120; on a return the sign turns it into +120.
      const credit = minus(endedDebt, times(sign, page.payingStore.owe), verifyMoney, storedMoney);
      const goods = lines.map(([{ key }, num]) => `${num} ${key}`);
      log.push({ goods, totalMoney, totalSum, endedDebt, verifyMoney, isReturn });
      const before = [inAccounts(), has()];
      const saved = await page.onPayingConfirm();
      expect(saved?.isPaid, JSON.stringify([log, told.mock.lastCall])).toBe(true);
      const booked = [minus(inAccounts(), before[0]), minus(has(), before[1])];
      // Adding 0 turns -0 into 0, which toEqual would otherwise tell apart when a return moves no
      // money.
      expect(booked, JSON.stringify(log)).toEqual([times(sign, totalSum) + 0, credit + 0]);
      paid = plus(paid, booked[0]);
      // Counted only once the booking has proved right; lines taken back lower the number.
      for (const [one, num] of lines) held.set(one, (held.get(one) ?? 0) + num);
      page.close();
    }

    const owned = () => skus.filter((goods) => held.get(goods));
    const some = (goods: GoodsItem) => int(1, held.get(goods) ?? 1);
    const steps = {
      // The first goods are always bought, so a purchase is never empty. Half of the purchases are
      // paid as proposed, a quarter to 0.4 and a quarter not at all.
      buy: () =>
        trade(
          skus.filter((_goods, place) => !place || chance(0.25)).map((goods) => [goods, int(1, 3)]),
          pick([1, 1, 0.4, 0]),
        ),
      async exchange() {
        const goods = pick(owned());
        if (!goods) return;
        const isOther = chance(0.5);
        // As many pieces go out as come back, mostly of the same style in half the cases;
        // otherwise any other goods will do, which may cost more or less.
        const others = skus.filter(
          (one) => one !== goods && (isOther || one.spuID === goods.spuID),
        );
        const num = some(goods);
        await trade([
          [goods, -num],
          [pick(others), num],
        ]);
      },
      async bringBack() {
        const goods = pick(owned());
        if (goods) await trade([[goods, -some(goods)]], pick([1, 0.5]));
      },
      async changeOffer() {
        // The newest offer is ended. If there is none, pop gives undefined and a new one is added
        // instead.
        const ended = chance(0.5) && offers.pop();
        if (ended) update('activity', ended, { flag: 0 }, session());
        const days = { startDate: '2020-01-01 00:00:00', endDate: '2099-12-31 23:59:59' };
        const act = { actName: '活动', shopIds: '-1', flag: 1, spuRange: 1, ...days };
        if (!ended)
          offers.push(insert('activity', { ...act, ...pick(offersFor(skus[0])) }, session()).id);
      },
    };
    for (let step = 0; step < STEPS; step += 1) {
      await steps[pick(Object.keys(steps)) as keyof typeof steps]();
    }
    // Offers belong to the whole shop, so those still running would reach into the next life.
    for (const offer of offers) update('activity', offer, { flag: 0 }, session());
    // Ends because each round brings back at least one piece of the first goods he still holds.
    while (owned().length) {
      const [first, ...others] = owned();
      const back = [first, ...others.filter(() => chance(0.5))];
      await trade(back.map((goods) => [goods, -some(goods)]));
    }
    // Prices of several pieces are rounded down.
    const lost = minus(paid, has());
    // Below zero he would have gained. If money was wiped off twice, up to 2 * 2 + 1 = 5 may be
    // missing, because it lowered what he paid or got.
    expect(lost, JSON.stringify(log)).toBeGreaterThan(-0.05);
    expect(lost, JSON.stringify(log)).toBeLessThan(wipedOff + 1);
  }
});
