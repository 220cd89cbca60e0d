import dayjs from 'dayjs';
import { runInAction } from 'mobx';
import { expect, test } from 'vitest';
import { seededRandom } from '../../../server/core/random';
import { post, total } from '../../../server/core/records/ledger';
import { insert } from '../../../server/core/records/record';
import type { Kind } from '../../../server/core/records/recordFields';
import { stores } from '../../core/stores';
import { CustomerQuery } from '../../db/CustomerQuery';
import { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import { TLDiscountActEditStore } from '../../marketing/discounts/TLDiscountActEditStore';
import type { BillDetailItem } from '../editor/BillDetailItem';
import { BillModel } from '../editor/BillModel';
import { BillDetailEditorStore } from '../grid/BillDetailEditorStore';
import { LineChanges } from '../lineCard/LineChanges';
import { PriceEntry } from '../lineCard/PriceEntry';
import { ask, openTestShop, setParameters } from '../testShop';
import type { SaleEditorStore } from './SaleEditorStore';

const BILLS = 30;
const { chance, int, pick } = seededRandom(31);

function record(kind: Kind, fields: object) {
  const { unitId, shopId, userId } = stores.commonStore;
  return insert(kind, fields, { unitId, shopId, userId, id: '', isBoss: true, origin: '' });
}

function makeOffers(goods: GoodsItem[], customers: { id: number }[]) {
  const spuList = (from: number, to: number) =>
    goods.slice(from, to).map(({ spuID: spuId }) => ({ spuId }));
  const acts = [
    {
      actType: 8,
      spuRange: 2,
      ruleType: 3,
      execVal: { execType: 21, execOther: [{ num: 3, value: 8.5 }] },
    },
    { actType: 15, spuList: spuList(0, 8), execVal: { autoExecDouble: 1, buyNum: 2, giveNum: 1 } },
    { actType: 10, spuList: spuList(8, 12), groupValueLimit: 2, execVal: { execNum: 99.9 } },
  ];
  for (const act of acts) record('activity', { shopIds: '-1', spuRange: 3, ...act });
  const { id: coupId } = record('coupon', { execDto: { execType: 1, execNum: 9.3 }, spuRange: 1 });
  for (const { id: custId } of customers) {
    for (let count = BILLS; count > 0; count -= 1) {
      record('custCoupon', { custId, coupId, effectiveDate: '2020-01-01' });
    }
  }
}

/** As a shop sets it up: every other style has a price of its own. */
async function saveDiscount(goods: GoodsItem[]) {
  const discount = new TLDiscountActEditStore();
  discount.setName('限时折扣');
  discount.setDay('startDate', dayjs().subtract(60, 'day').toDate());
  discount.setDay('endDate', new Date());
  discount.updateActRules(
    goods.map(({ spuID: spuId, name: spuName }, index) => ({
      spuId,
      spuName,
      ...(index % 2 ? { execType: 2, execNum: 59.9 } : { execType: 1, execNum: 87 }),
    })),
  );
  await discount.commit();
}

const loadOffers = async (store: SaleEditorStore) => {
  await store.promotions.load('fullReduction');
  await store.promotions.load('countLimit');
  await store.promotions.load('buyXFreeY');
};

const setRules = () =>
  setParameters({
    price_scale: pick(['2', '2', '1', '0']),
    sales_roundoff_mode: String(int(0, 5)),
    sales_price_roundoff_mode: pick(['0', '1', '2', '3', '4']),
    sales_detail_roundoff_mode: pick(['0', '1', '2', '3', '4']),
    full_reduction_model: String(int(0, 1)),
    sales_discount_mode: String(int(0, 3)),
    stored_pay_first: String(int(0, 1)),
    rofa_sales_auto_favor_config: pick(['', '{"enable":true,"rule":1}']),
  });

/** As the second layout of the editor does it: on the line itself, key by key. */
async function changeInPlace(store: SaleEditorStore, line: BillDetailItem) {
  const changes = new LineChanges(line, store);
  const take = (realPrice: number) => changes.changePrice(realPrice);
  const entry = new PriceEntry(new BillDetailEditorStore(line, store), take);
  entry.choose(pick(['realPrice', 'discount'] as const));
  for (const key of pick(['85', '9.5', '66.66', '120'])) entry.press(key);
  expect(await entry.confirm()).toBe(true);
  await changes.changeNum((num) => num + Math.sign(num));
}

async function fill(store: SaleEditorStore, goods: GoodsItem[], customer?: { id: number }) {
  if (customer) await store.buyer.choose({ ...customer, name: '' });
  for (let count = int(1, 5); count > 0; count -= 1) {
    const num = chance(0.2) ? -int(1, 2) : int(1, 3);
    const item = GoodsItem.copy(pick(goods), { price1: pick([99, 129, 99.9, 12.35, 59.5]) });
    await store.addDetailItem(item, num, num > 0 && chance(0.2));
  }
  if (chance(0.3)) store.updateDiscount(pick([0.88, 0.666]));
  for (const line of store.detailItems) if (chance(0.3)) await changeInPlace(store, line);
  await store.promotions.match();
  const usable = (store.customer?.usableCoups ?? []).filter(({ usableFlag }) => usableFlag === 1);
  runInAction(() => {
    store.promotions.usedCoups = chance(0.5) ? usable.slice(0, 1) : [];
  });
  await store.promotions.calculate();
}

async function preparePayment(store: SaleEditorStore) {
  store.setPayAccounts();
  store.wipeChangeOff();
  store.scorePayment.fit();
  await store.storedPayment.loadStoredGiftDeductionRule();
}

test('every bill comes to the same here and on the server, also when it is opened again', async () => {
  const store = await openTestShop();
  const goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 40 });
  const customers = await CustomerQuery.getCustomerItems();
  makeOffers(goods, customers);
  await saveDiscount(goods.slice(12, 16));

  for (let number = 1; number <= BILLS; number += 1) {
    if (number % 4 === 1) await setRules();
    const customer = chance(0.6) ? pick(customers) : undefined;
    const funds = ['stored', 'gift', 'score'] as const;
    const flows = funds.map((what) => {
      const a = customer?.id ?? 0;
      return { what, a, num: int(0, 500) - total(what, a) };
    });
    if (customer) post(-number, store.date, flows);

    store.reset();
    await loadOffers(store);
    await store.promotions.load('timeLimit');
    await fill(store, goods, customer);
    await preparePayment(store);
    runInAction(() => {
      const { optimalDeductionRule: most } = store.scorePayment;
      store.scorePayment.pay(most.money && chance(0.6) ? most : { money: 0, score: 0 });
      store.otherCost = pick([0, 0, 8]);
    });
    const { totalMoney, isReturn } = store;
    const seen = { number, totalMoney, isReturn, balance: 0 };
    expect({ ...seen, balance: store.balance }).toEqual(seen);
    const refused = (error: Error) => expect(error.message).toMatch(/赠送金支付/);
    const reply = await store.save().catch(refused);
    if (!reply) continue;
    const { data } = reply;

    const saved = ask('vx-rofa-getBillFull', { id: data.val });
    const bill = new BillModel(saved.main);
    runInAction(() => bill.applyDetail(saved));
    store.reset();
    await loadOffers(store);
    await store.loadEditor(bill, 'edit');
    await store.promotions.calculate();
    await preparePayment(store);
    const { totalMoney: again, isReturn: isStillReturn, balance } = store;
    expect({ number, totalMoney: again, isReturn: isStillReturn, balance }).toEqual(seen);
    expect((await store.save()).data.val).toBe(data.val);
  }
});
