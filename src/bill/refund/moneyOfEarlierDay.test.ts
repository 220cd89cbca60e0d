import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { rows } from '../../../server/core/records/db';
import { dateText, records } from '../../../server/core/records/record';
import { AppAlert } from '../../components/popup/AppAlert';
import { newHashKey } from '../../core/saving/newHashKey';
import { stores } from '../../core/stores';
import { SVIPRankRecordDetailStore } from '../../customer/paidRanks/SVIPRankRecordDetailStore';
import { OrderDetailStore } from '../../finance/accounts/OrderDetailStore';
import { refundOrder } from '../../finance/accounts/refundOrder';
import { IncomeExpensesStore } from '../../finance/inExp/IncomeExpensesStore';
import type { InExpRow } from '../../finance/inExp/incomeExpenseApi';
import { voidOrder } from '../../orders/delivery/changeOrder';
import type { OrderDetailsStore } from '../../orders/delivery/OrderDetailsStore';
import { SaleOrderDetailsStore } from '../../orders/SaleOrderDetailsStore';
import { PurchaseOrderDetailsStore } from '../../purchase/details/PurchaseOrderDetailsStore';
import { BillRecordType } from '../BillRecordType';
import { BillType } from '../BillType';
import { invalidateRecord } from '../history/finance/invalidateRecord';
import { ask, openTestShop } from '../testShop';
import { cancelSavedBill } from './cancelSavedBill';

vi.mock('./OrderQRCodePayDialog', () => ({ OrderQRCodePayDialog: {} }));

const DAY = 86_400_000;
const YESTERDAY = dateText(new Date(Date.now() - DAY));

const alert = vi.spyOn(AppAlert, 'alert');
let cash: number;
let line: object;
let customer: number;
let supplier: number;
let rank: number;
let card: number;

/** Somebody pays 100 in cash, or gets them. */
function save(method: string, main: object, more: object = {}): number {
  const payways = [{ typeId: 1, tallyType: 1, payFlag: 1, accountId: cash, money: 100 }];
  const head = {
    hashKey: newHashKey(),
    shopId: 11,
    proDate: dateText(),
    totalMoney: 100,
    price: 100,
    ...main,
  };
  return ask(method, { isPend: 0, payways, fin: {}, main: head, ...more }).val;
}

const collect = () => {
  const srcType = BillRecordType.CollectionBill;
  const main = { compId: customer, srcType, totalMoney: 0 };
  return save('vx-rofa-saveBill', main, { fin: { balance: 100 } });
};

const cancelOrder = (order: OrderDetailsStore) => voidOrder(order, order.seen);
const record = (key: number) => ({ key, billNo: '', isCurrShopDocuments: true });
const inExp = (inExpType: number) => (id: number) =>
  new IncomeExpensesStore().voidBill({ id, inExpType } as InExpRow);

const BILLS: Record<string, [save: () => number, cancel: (id: number) => Promise<unknown>]> = {
  sale: [
    () => save('vx-rofa-saveBill', {}, { details: [line] }),
    (id) => cancelSavedBill(BillType.SALE, record(id)),
  ],
  purchase: [
    () => save('vx-rofa-savePurchaseBill', { compId: supplier }, { details: [line] }),
    (id) => cancelSavedBill(BillType.PURCHASE, record(id)),
  ],
  'top-up': [
    () => save('vx-mdm-payForRechargeMoney', { compId: customer, rechargeMoney: 100 }),
    (id) => invalidateRecord('recharge', record(id)),
  ],
  collection: [() => collect(), (id) => invalidateRecord('receipt', record(id))],
  'payment to a supplier': [
    () => ask('vx-mdm-payForGiveMoney', { compId: supplier, accountId: cash, payMoney: 100 }).val,
    (id) => invalidateRecord('pay', record(id)),
  ],
  'visit pass': [
    () =>
      save(
        'vx-rofa-timesCardRecharge-saveBill',
        { compId: customer },
        {
          details: [{ timesCardId: card, price: 100, num: 1, money: 100 }],
        },
      ),
    (id) => invalidateRecord('time_card', record(id)),
  ],
  'paid rank': [
    () => save('vx-rofa-svipBill-saveBill', { compId: customer, svipId: rank }),
    (id) => new SVIPRankRecordDetailStore(id).deleteBill({ id, ver: undefined }),
  ],
  order: [
    () => save('vx-rofa-saveSaleOrder', { compId: customer }, { details: [line] }),
    (id) => cancelOrder(new SaleOrderDetailsStore(id)),
  ],
  'order to a supplier': [
    () => save('vx-rofa-savePurchaseOrder', { compId: supplier }, { details: [line] }),
    (id) => cancelOrder(new PurchaseOrderDetailsStore(id)),
  ],
  income: [
    () => save('vx-rofa-finInBill-saveBill', {}, { details: [{ catId: 'in1', money: 100 }] }),
    inExp(1),
  ],
  expense: [
    () => save('vx-rofa-finExpBill-saveBill', {}, { details: [{ catId: 'out1', money: 100 }] }),
    inExp(2),
  ],
  'collection, from its account': [
    () => collect(),
    async (id) => {
      const store = new OrderDetailStore(id);
      await store.loadOrderDetail();
      await refundOrder(store, () => undefined);
    },
  ],
};

const drawers = () =>
  [YESTERDAY, dateText()].map((day) =>
    rows<{ num: number }>(
      "SELECT num FROM flow WHERE what = 'account' AND a = ? AND proDate = ?",
      cash,
      day,
    ).reduce((sum, { num }) => sum + num, 0),
  );

beforeAll(async () => {
  await openTestShop();
  cash = stores.accountsStore.filterAccounts.find(({ name }) => name === '现金')?.id ?? 0;
  const [{ tenantSpuId, colorId, sizeId }] = ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  line = { tenantSpuId, colorId, sizeId, num: 1, price: 100, realPrice: 100, money: 100 };
  customer = ask('vx-mdm-saveCustomer', { userName: '昨天付的' }).val;
  [{ id: supplier }] = ask('vx-mdm-fetchSupplierList', {}).rows;
  const { unitId, shopId, userId } = stores.commonStore;
  const session = { unitId, shopId, userId, id: '', isBoss: true, origin: '' };
  const [{ id }] = records('dres_style', { servFlag: 1 }, session);
  card = ask('vx-rofa-timesCard-save', {
    title: '十次卡',
    price: 100,
    times: 10,
    servGoods: { id },
  }).val;
  rank = ask('vx-rofa-svip-save', { name: '金卡', price: 100, effectiveMonths: 1 }).val;
});

afterEach(() => vi.useRealTimers());

test.each(Object.entries(BILLS))(
  'whoever cancels yesterday’s %s says whether its money moves today',
  async (_name, [enter, cancel]) => {
    for (const [answer, expected] of [
      ['当天记错了', [0, 0]],
      ['今天收付', [100, -100]],
    ] as const) {
      const before = drawers();
      vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - DAY });
      const id = enter();
      vi.useRealTimers();
      const asked: unknown[] = [];
      alert.mockImplementation((_title, message, buttons) => {
        const button = buttons?.find(({ text }) => text === answer);
        if (button) asked.push(message);
        (button ?? buttons?.at(-1))?.onPress?.();
      });
      await cancel(id);
      expect(asked).toEqual([expect.stringContaining(YESTERDAY)]);
      const moved = drawers().map((money, index) => Math.abs(money - before[index]));
      expect(moved).toEqual(expected.map(Math.abs));
    }
  },
);
