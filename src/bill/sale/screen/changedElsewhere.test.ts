// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { Toast } from '../../../components/popup/Toast';
import { EventBus } from '../../../core/events/EventBus';
import { EventTypes } from '../../../core/events/EventTypes';
import { stores } from '../../../core/stores';
import type { GoodsItem } from '../../../db/GoodsItem';
import { GoodsSvc } from '../../../db/GoodsSvc';
import { sounds } from '../../../platform/sounds';
import type { BillFullRecord } from '../../details/BillFullRecord';
import { mergeBill } from '../../editor/mergeBill';
import { settleDirectly } from '../../paying/settle/settleDirectly';
import { ask, openTestShop } from '../../testShop';
import type { SaleEditorStore } from '../SaleEditorStore';
import { commitSuspendBill } from './suspendBill';
import { answer, openSaleStack, ready, told } from './testSaleStack';

let store: SaleEditorStore;
let goods: GoodsItem[];
let stack: ReturnType<typeof openSaleStack>;
let count = 0;

vi.spyOn(sounds, 'play').mockResolvedValue();

beforeAll(async () => {
  store = await openTestShop();
  goods = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 2, getBarcode: true });
});
beforeEach(() => {
  stack = openSaleStack();
});
afterEach(() => stack.close());

const load = (id: number): BillFullRecord => ask('vx-rofa-getBillFull', { id, isPend: 0 });

function save(main: object, nums: readonly number[], lines: readonly object[] = []) {
  const details = nums.map((num, index) => {
    const { spuID: tenantSpuId, colorID: colorId, sizeID: sizeId } = goods[index];
    const sku = { tenantSpuId, colorId, sizeId, price: 10, realPrice: 10 };
    return { ...lines[index], ...sku, num, money: 10 * num };
  });
  const totalMoney = details.reduce((sum, { money }) => sum + money, 0);
  return ask('vx-rofa-saveBill', {
    isPend: 0,
    details,
    fin: { balance: 0 },
    payways: [],
    main: { compId: 0, ...main, totalMoney },
  }).val as number;
}

/** A saved sale of one and two pieces, open in the editor. */
async function openSaved() {
  count += 1;
  const compId = ask('vx-mdm-saveCustomer', {
    userName: `客人${count}`,
    mobile: `1390000000${count}`,
  }).val;
  const id = save({ hashKey: `changed ${count}`, compId }, [1, 2]);
  const data = load(id) as never;
  const readAnew = async () => load(id) as never;
  await ready(await stack.open({ type: 'edit', data, readAnew }));
  return id;
}

const saveHere = () =>
  settleDirectly({ store, billType: store.billType, onSaved: () => undefined });
const saved = (id: number) => {
  const { main, details = [] } = load(id);
  return [main.rem, details.map(({ num }) => num)];
};

test('two people change a saved sale, and both changes stay', async () => {
  const id = await openSaved();
  const { main, details = [] } = load(id);
  save(main, [1, 5], details);
  runInAction(() => {
    store.rem = '送货上门';
  });
  const toast = vi.spyOn(Toast, 'show').mockReturnValue();
  expect(await saveHere()).toBeUndefined();
  expect(told().at(-1)).toMatch(/2 → 5/);
  // Nothing covers what he is told.
  expect(toast).not.toHaveBeenCalled();
  toast.mockRestore();
  expect([store.rem, store.totalNum]).toEqual(['送货上门', 6]);
  expect(saved(id)).toEqual([undefined, [1, 5]]);
  await saveHere();
  expect(saved(id)).toEqual(['送货上门', [1, 5]]);
});

test('who is refused for what no part of the bill shows hears why', async () => {
  const id = await openSaved();
  const { main, details = [] } = load(id);
  // Such as another account for the money.
  save(main, [1, 2], details);
  runInAction(() => {
    store.rem = '送货上门';
  });
  await saveHere();
  expect(told().at(-1)).toMatch(/刚被他人修改/);
  await saveHere();
  expect(saved(id)).toEqual(['送货上门', [1, 2]]);
});

test('the bill after a changed one is new, also when its page opens anew', async () => {
  await openSaved();
  await saveHere();
  store.reset();
  EventBus.emit(EventTypes.BILL_AGAIN, true);
  await store.addDetailItem(goods[0]);
  await store.keepDraft();
  stack.editors.at(-1)?.close(true);
  await ready(await stack.open(stack.params()));
  expect([store.type, store.totalNum, store.rem]).toEqual(['add', 1, '']);
});

test('the bill after one that was put aside again is new, also when its page opens anew', async () => {
  const [first] = load(await openSaved()).details ?? [];
  stack.editors.at(-1)?.close();
  const data = { main: {}, details: [first] } as never;
  const editor = await stack.open({ type: 'pending', data });
  await ready(editor);
  expect(store.totalNum).toBe(1);
  await commitSuspendBill(editor);
  await store.addDetailItem(goods[0]);
  await store.keepDraft();
  expect(stack.params()).toEqual({});
  editor.close();
});

test('points, settled debts and coupons that somebody else added stay on the bill', async () => {
  const before = { main: { rem: '' }, details: [] };
  const typed = { main: { rem: '送货上门', usedScore: 0, notProduceScore: 0 }, couponKeys: [] };
  const theirs = {
    main: { ver: 2, usedScore: 500, notProduceScore: 1 },
    details: [],
    specials: [{ matCode: 'score', money: -5 }],
    fin: { verifyBillIds: '17', verifyMoney: -100 },
    coups: [{ coupId: 3, mineId: 9 }],
  };
  const { form, parts, isClash } = mergeBill(before as never, typed as never, theirs as never);
  expect(form).toMatchObject({ ...theirs, main: { rem: '送货上门', usedScore: 500 } });
  expect([parts, isClash]).toEqual([['积分', '积分抵扣', '核销', '优惠券'], false]);

  const own = { ...typed, fin: { verifyBillIds: '18', verifyMoney: -20 } };
  const both = mergeBill(before as never, own as never, theirs as never);
  expect([both.form.fin, both.isClash]).toEqual([own.fin, true]);
});

test('money that somebody else has taken meanwhile stays', async () => {
  const id = await openSaved();
  await store.preparePayment();
  store.resetPay();
  const { main, details = [] } = load(id);
  const [cash] = stores.accountsStore.availableAccounts;
  const payways = [{ typeId: 1, accountId: cash.id, money: 30, payFlag: 1, tallyType: 1 }];
  ask('vx-rofa-saveBill', { isPend: 0, details, fin: { balance: 0 }, payways, main });
  runInAction(() => {
    store.rem = '送货上门';
  });
  await saveHere();
  expect(told().at(-1)).toMatch(/支付方式/);
  await store.preparePayment();
  expect(store.accounts.amountOn(cash)).toBe(30);
});

test('what others change of a transfer stays, though only its editor knows prices', () => {
  const coat = { tenantSpuId: 1, colorId: 2, sizeId: 3 };
  const before = { main: { rem: '' }, details: [{ ...coat, num: 2 }] };
  const typed = { main: { rem: '急' }, details: [{ ...coat, num: 2, realPrice: 40 }] };
  const theirs = { main: { ver: 2, rem: '' }, details: [{ ...coat, num: 5 }] };
  const { form, isClash } = mergeBill(before as never, typed as never, theirs as never);
  expect([form.main.rem, form.details?.[0].num, isClash]).toEqual(['急', 5, false]);
});

test.each([
  ['继续', [3, 2]],
  ['放弃我的修改', [4, 2]],
])('where both changed the same, the user decides: %s', async (choice, nums) => {
  const id = await openSaved();
  const { main, details = [] } = load(id);
  save(main, [4, 2], details);
  runInAction(() => {
    store.detailItems[0].num = 3;
  });
  const saving = saveHere();
  expect(await answer(choice)).toMatch(/1 → 4/);
  await saving;
  await saveHere();
  expect(saved(id)[1]).toEqual(nums);
});
