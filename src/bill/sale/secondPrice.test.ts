import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import type { ShownLine } from '../../../server/bill/saleBill';
import { seededRandom } from '../../../server/core/random';
import { insert, update } from '../../../server/core/records/record';
import { type Step, tried } from '../../../server/marketing/triedOffers';
import { stores } from '../../core/stores';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { ActivityType, ruleRecord } from '../../marketing/activities/activityRule';
import type { BillCustomer } from '../editor/BillCustomer';
import { ask, openTestShop, setParameters } from '../testShop';
import type { SaleEditorStore } from './SaleEditorStore';

/** More bills and other ones: `PRICED=2000 PRICE_SEED=7`. */
const BILLS = Number(process.env.PRICED) || 40;
const { chance, int, pick } = seededRandom(Number(process.env.PRICE_SEED) || 3);
const BILLS_BY_RULES = 20;

const cents = (money: number) => Math.round(money * 100 + 1e-7) / 100 + 0;
const total = (amounts: number[]) => amounts.reduce((sum, own) => sum + own, 0);

interface Piece {
  group: Group;
  goods: GoodsItem;
  price: number;
}

interface Group {
  goods: GoodsItem[];
  /** What its pieces cost together, by their prices; without it their sum. */
  paid?: (prices: number[]) => number;
  /** What one piece costs instead of its price. */
  offered?: (price: number) => number;
  /** Its goods keep their list price where the shop wants it so. */
  isHeld?: boolean;
}

const session = () => {
  const { unitId, shopId, userId } = stores.commonStore;
  return { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
};

const always = {
  flag: 1,
  shopIds: '-1',
  spuRange: 3,
  startDate: '2020-01-01',
  endDate: '2099-12-31',
};

/** Offers for two styles each, as a shop might have them. */
function makeOffers(styles: GoodsItem[]): { groups: Group[]; end: () => void } {
  const ids: number[] = [];
  const goodsOf = (place: number) => styles.slice(place * 2, place * 2 + 2);
  const offer = (place: number, actType: ActivityType, fields: object, each?: object) => {
    const spuList = goodsOf(place).map(({ spuID: spuId }) => ({ spuId, ...each }));
    ids.push(insert('activity', { ...always, actType, spuList, ...fields }, session()).id);
  };
  const bySteps = (type: ActivityType, steps: Step[], isLadder: boolean) => {
    const written = steps.map(([num, value]) => ({ num: String(num), value: String(value) }));
    return ruleRecord(type, { isLadder, steps: written, condition: 'money', perform: 'money' });
  };
  const { fullReduction, countPrice, buyXFreeY, nthPiece, timeLimitDiscount } = ActivityType;

  const [from, off] = [int(100, 250), int(5, 60)];
  offer(
    0,
    fullReduction,
    bySteps(
      fullReduction,
      [
        [from, off],
        [from * 2, off * 2.5],
      ],
      true,
    ),
  );
  const heaps: Step[] = [
    [2, int(90, 180)],
    [3, int(120, 260)],
  ];
  offer(1, countPrice, bySteps(countPrice, heaps, true));
  const free: Step[] = [[int(1, 3), int(1, 2)]];
  offer(2, buyXFreeY, bySteps(buyXFreeY, free, false));
  const nth: Step[] = [
    [2, int(0, 9)],
    [3, int(0, 9)],
  ];
  const isLadder = chance(0.5);
  offer(3, nthPiece, bySteps(nthPiece, isLadder ? nth : [nth[0]], isLadder));
  const percent = int(50, 95);
  const fixed = int(40, 130);
  offer(4, timeLimitDiscount, {}, { execVal: { execType: 1, execNum: percent / 10 } });
  offer(5, timeLimitDiscount, {}, { execVal: { execType: 2, execNum: fixed } });

  const groups: Group[] = [
    {
      goods: goodsOf(0),
      isHeld: true,
      paid(prices) {
        const sum = cents(total(prices));
        if (sum >= from * 2) return sum - off * 2.5;
        return sum >= from ? sum - off : sum;
      },
    },
    { goods: goodsOf(1), paid: (prices) => tried.countPrice(prices, heaps) },
    { goods: goodsOf(2), isHeld: true, paid: (prices) => tried.buyXFreeY(prices, free, false) },
    {
      goods: goodsOf(3),
      isHeld: true,
      paid: (prices) => tried.nthPiece(prices, isLadder ? nth : [nth[0]], isLadder),
    },
    { goods: goodsOf(4), offered: (price) => (price * percent) / 100 },
    { goods: goodsOf(5), offered: () => fixed },
    { goods: goodsOf(6) },
  ];
  return {
    groups,
    end() {
      for (const id of ids) update('activity', id, { flag: 0 }, session());
    },
  };
}

interface Terms {
  discount: number;
  keepsListPrice: boolean;
  coupon: { from: number; off: number };
}

/** What one piece stands on the bill for. */
function unitPrice({ group, price }: Piece, { discount, keepsListPrice }: Terms) {
  const usual = group.isHeld && keepsListPrice ? price : price * discount;
  return cents(Math.min(usual, group.offered?.(price) ?? usual));
}

/** What each piece costs in the end: goods bear together what is taken off them, each by its price. */
function secondPrices(pieces: Piece[], terms: Terms, hasCoupon: boolean) {
  const listed = pieces.map((piece) => unitPrice(piece, terms));
  const afterOffers = pieces.map(({ group }, index) => {
    const own = listed.filter((_price, place) => pieces[place].group === group);
    const sum = total(own);
    // Half a cent that is taken off is a whole one.
    const off = group.paid ? cents(sum - group.paid(own)) : 0;
    return ((sum - off) * listed[index]) / sum;
  });
  const paid = cents(total(afterOffers));
  const { from, off } = terms.coupon;
  const due = hasCoupon && paid >= from ? cents(Math.max(0, paid - off)) : paid;
  return { due, shares: afterOffers.map((own) => (paid ? (own * due) / paid : 0)) };
}

async function begin(store: SaleEditorStore, buyer: BillCustomer, terms: Terms) {
  store.reset();
  for (const kind of ['fullReduction', 'countLimit', 'buyXFreeY', 'common', 'timeLimit'] as const) {
    await store.promotions.load(kind);
  }
  await store.buyer.choose(buyer);
  store.updateDiscount(terms.discount);
}

/** Lets the server work the bill out, with a coupon of the customer where it can be used. */
async function settle(store: SaleEditorStore, coupId?: number) {
  await store.promotions.match();
  const { usableCoups = [] } = store.customer ?? {};
  runInAction(() => {
    store.promotions.usedCoups = usableCoups.filter(
      (own) => own.coupId === coupId && own.usableFlag === 1,
    );
  });
  await store.promotions.calculate();
}

async function pay(store: SaleEditorStore) {
  store.setPayAccounts();
  await store.storedPayment.loadStoredGiftDeductionRule();
  return (await store.save()).data.val as number;
}

/** Takes pieces back on a bill that doesn't name their sale; says what the customer gets. */
async function bringBack(store: SaleEditorStore, buyer: BillCustomer, terms: Terms, some: Piece[]) {
  await begin(store, buyer, terms);
  for (const { goods, price } of some) {
    await store.addDetailItem(GoodsItem.copy(goods, { price1: price }), -1);
  }
  await settle(store);
  const { totalMoney } = store;
  await pay(store);
  return totalMoney;
}

/** The same from the sale itself. */
function refund(saleId: number, some: Piece[]) {
  const sale = ask('vx-rofa-getBillFull', { id: saleId, isPend: 0 });
  const details = (sale.details as ShownLine[]).flatMap((line) => {
    const num = some.filter(({ goods }) => goods.spuID === line.tenantSpuId).length;
    if (!num) return [];
    const { tenantSpuId, colorId, sizeId, price, moneyForReturn } = line;
    const realPrice = moneyForReturn / (line.num - line.returnNum);
    const money = -cents(realPrice * num);
    const goods = { tenantSpuId, colorId, sizeId, num: -num, price, realPrice, money };
    return { ...goods, relBillDetId: line.id };
  });
  const totalMoney = cents(total(details.map(({ money }) => money)));
  const { compId, shopId, proDate } = sale.main;
  const accountId = stores.accountsStore.availableAccounts.find(({ chanId }) => chanId === 0)?.id;
  const main = { compId, shopId, proDate, totalMoney, relBillId: saleId, srcType: 9 };
  ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { ...main, hashKey: `${saleId} ${Math.random()}` },
    details,
    payways: [{ typeId: 1, accountId, money: totalMoney, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
  return -totalMoney;
}

test('random bills cost what a second calculation says, and bring back what was paid', async () => {
  const store = await openTestShop();
  await setParameters({
    sales_discount_mode: '3',
    sales_roundoff_mode: '0',
    sales_detail_roundoff_mode: '0',
    sales_price_roundoff_mode: '0',
    price_scale: '2',
    rofa_return_price_mode: '1',
    rofa_sales_auto_favor_config: '',
    sales_use_lastsaleprice: '0',
    stored_pay_first: '0',
  });
  const found = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 200 });
  const styles = [...new Map(found.map((item) => [item.spuID, item])).values()].filter(
    ({ isSpecialPrice }) => !isSpecialPrice,
  );

  let shop = makeOffers(styles);
  let terms: Terms = { discount: 1, keepsListPrice: true, coupon: { from: 0, off: 0 } };
  for (let bill = 0; bill < BILLS; bill += 1) {
    if (bill % BILLS_BY_RULES === 0) {
      shop.end();
      shop = makeOffers(styles);
      const coupon = { from: pick([0, 0, 150]), off: int(5, 40) };
      terms = { discount: pick([1, 0.88]), keepsListPrice: chance(0.5), coupon };
      await setParameters({ full_reduction_model: terms.keepsListPrice ? '0' : '1' });
    }
    const mobile = String(13_000_000_000 + bill);
    const { val: id } = ask('vx-mdm-saveCustomer', { userName: `客${bill}`, mobile });
    const { off: execNum, from: groupValueLimit } = terms.coupon;
    const kind = { execDto: { execType: 5, execNum }, groupValueLimit, spuRange: 1, title: '券' };
    const coupId = insert('coupon', kind, session()).id;
    insert('custCoupon', { custId: id, coupId, effectiveDate: '2020-01-01' }, session());
    const buyer = { id, name: '', haveCoup: true } as unknown as BillCustomer;
    const hasCoupon = chance(0.3);

    const prices = new Map(styles.map((goods) => [goods, pick([20, 59.9, 88, 99, 100, 120])]));
    const piece = (): Piece => {
      const group = pick(shop.groups);
      const goods = pick(group.goods);
      return { group, goods, price: prices.get(goods) ?? 0 };
    };
    const pieces: Piece[] = [];
    const check = () => {
      const bought = pieces.map(({ group, price }) => `${shop.groups.indexOf(group)}: ${price}`);
      const seen = { bill, bought, terms, hasCoupon };
      const { due } = secondPrices(pieces, terms, hasCoupon);
      expect({ ...seen, due: store.totalMoney }).toEqual({ ...seen, due });
    };
    const take = async (taken: Piece[]) => {
      for (const { goods, price } of taken) {
        await store.addDetailItem(GoodsItem.copy(goods, { price1: price }));
      }
      pieces.push(...taken);
      await settle(store, hasCoupon ? coupId : undefined);
      check();
    };
    await begin(store, buyer, terms);
    await take(Array.from({ length: int(1, 6) }, piece));
    const before = store.totalMoney;
    const more = piece();
    await take([more]);
    // A coupon may hold from an amount that an offer undercuts.
    if (!hasCoupon || !terms.coupon.from) {
      const most = cents(before + unitPrice(more, terms));
      expect(Math.max(most, store.totalMoney)).toBe(most);
    }
    if (!chance(0.3)) continue;

    const { due, shares } = secondPrices(pieces, terms, hasCoupon);
    const sale = await pay(store);
    const isLoose = chance(0.5);
    let left = pieces.map((_piece, index) => index);
    let back = 0;
    while (left.length) {
      const portion = left.filter(() => chance(0.6));
      if (!portion.length) continue;
      left = left.filter((index) => !portion.includes(index));
      const some = portion.map((index) => pieces[index]);
      const money = isLoose ? await bringBack(store, buyer, terms, some) : refund(sale, some);
      const own = total(portion.map((index) => shares[index]));
      // Each piece may lose or win a cent by rounding.
      expect(Math.abs(money - own)).toBeLessThan(0.011 * pieces.length);
      back += money;
    }
    const lost = cents(due - back);
    expect({ bill, lost: isLoose ? Math.min(0, lost) : lost }).toEqual({ bill, lost: 0 });
    expect(lost).toBeLessThan(0.011 * pieces.length);
  }
});
