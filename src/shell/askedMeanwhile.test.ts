// @vitest-environment jsdom
import { act, cleanup } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import { linesOf } from '../../server/bill/billLines';
import type { Form } from '../../server/core/people/session';
import { dateText, get, update } from '../../server/core/records/record';
import type { Kind } from '../../server/core/records/recordFields';
import { BillRecordType } from '../bill/BillRecordType';
import { billActions } from '../bill/details/billActions';
import { SaleBillDetailsStore } from '../bill/details/SaleBillDetailsStore';
import { SaleParticularsStore } from '../bill/details/SaleParticularsStore';
import { TransfersHistoryStore } from '../bill/history/transfers/TransfersHistoryStore';
import { TransfersTypes } from '../bill/history/transfers/TransfersTypes';
import { ask, openTestShop } from '../bill/testShop';
import type { SwipeAction } from '../components/list/SwipeRow';
import { AppAlert } from '../components/popup/AppAlert';
import { showError } from '../components/popup/showError';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { newHashKey } from '../core/saving/newHashKey';
import { stores } from '../core/stores';
import { OrderDetailStore } from '../finance/accounts/OrderDetailStore';
import { refundOrder } from '../finance/accounts/refundOrder';
import { measurePages } from '../navigation/measurePages';
import { renderPages } from '../navigation/renderPages';
import { cancelOrder, finishOrder } from '../orders/endOrder';
import { SaleOrderDetailsStore } from '../orders/SaleOrderDetailsStore';
import { NaviOptionType, PurchaseDetailsStore } from '../purchase/details/PurchaseDetailsStore';
import { purchaseActions } from '../purchase/details/purchaseActions';
import { CheckPlanDealModal } from '../stock/check/CheckPlanDealModal';
import { CheckPlanDetailStore, detailOf } from '../stock/check/CheckPlanDetailStore';
import { CheckPlanHistoryStore } from '../stock/check/CheckPlanHistoryStore';
import type { CheckPlan } from '../stock/check/checkPlans';
import { deal } from '../stock/check/planActions';
import { ApplyGoodsDetailsScreen } from '../stock/requisition/ApplyGoodsDetailsScreen';
import { TransfersDetailsScreen } from '../stock/shopBills/TransfersDetailsScreen';
import { TransfersTabScreen } from '../stock/shopBills/TransfersTabScreen';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

/** What the page between shops that was drawn last offers, and the version of its bill. */
let shown: { bill?: { ver?: number }; onSelect: (option: string) => unknown };
let swiped: SwipeAction[];

vi.mock('../stock/shopBills/ShopBillDetails', () => ({
  ShopBillDetails(props: typeof shown) {
    shown = props;
    return null;
  },
}));
vi.mock('../components/list/SwipeRow', () => ({
  SwipeRow({ rightActions }: { rightActions: SwipeAction[] }) {
    swiped = rightActions;
    return null;
  },
}));

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
let sku: Form;

beforeAll(async () => {
  measurePages();
  await openTestShop();
  stores.transfersOutHistoryStore = new TransfersHistoryStore(TransfersTypes.OUT);
  [sku] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
});

const customer = (): number => ask('vx-mdm-saveCustomer', { userName: newHashKey() }).val;

/** Somebody pays 100 in cash, for two pieces that cost 200 or for what he owes. */
function save(method: string, main: Form = {}, due = 200): number {
  const { tenantSpuId, colorId, sizeId } = sku;
  const line = { tenantSpuId, colorId, sizeId, num: 2, price: 100, realPrice: 100, money: 200 };
  const cash = stores.accountsStore.availableAccounts.find(({ name }) => name === '现金');
  return ask(method, {
    isPend: 0,
    details: due ? [line] : [],
    payways: [{ typeId: 1, tallyType: 1, payFlag: 1, accountId: cash?.id, money: 100 }],
    fin: { balance: 100 - due },
    main: { hashKey: newHashKey(), shopId: 11, compId: customer(), totalMoney: due, ...main },
  }).val;
}

/** How the page of a saved record reads itself, also behind a question, and what is done there. */
type Page = [load: () => Promise<unknown>, act: () => unknown];

function order(id: number, end: (store: SaleOrderDetailsStore) => Promise<unknown>): Page {
  const store = new SaleOrderDetailsStore(id);
  return [() => store.loadMallDetails(), () => end(store)];
}

function payment(id: number): Page {
  const store = new OrderDetailStore(id);
  return [() => store.loadOrderDetail(), () => refundOrder(store, () => undefined)];
}

function check(id: number): Page {
  const store = new CheckPlanDetailStore(id);
  return [() => store.reload(), () => deal.run(store)];
}

/** The list of the plans, on a device that hears nothing of the others. */
function checkList(id: number): Page {
  const list = new CheckPlanHistoryStore();
  let reading = list.reload();
  EventBus.on(EventTypes.SYNC_CHECK_PLAN_LIST, () => {
    reading = list.reload();
  });
  const swipe = async () => {
    await reading;
    return deal.run(detailOf(list.rowsByKey.get(String(id)) as CheckPlan));
  };
  return [() => reading, swipe];
}

function sale(id: number): Page {
  const store = new SaleBillDetailsStore(id);
  return [() => store.load(), () => billActions(store, {} as never).invalid()];
}

function purchase(id: number): Page {
  const store = new PurchaseDetailsStore(id);
  const { menu } = purchaseActions(store, {} as never);
  return [() => store.updateBillItem(), () => menu[NaviOptionType.cancellation]()];
}

/** A page that hears by `event` that its bill has changed. */
const between =
  (kind: Kind, screen: typeof TransfersDetailsScreen, event: string, option: string) =>
  async (id: number): Promise<Page> => {
    const pages = await renderPages({ IndexTabScreen: null, screen });
    act(() => pages.navigate('screen', { id }));
    const load = async () => {
      EventBus.emit(event);
      const { ver } = get(kind, id, SESSION);
      await vi.waitFor(() => expect(shown?.bill?.ver).toBe(ver));
    };
    return [load, () => shown.onSelect(option)];
  };

async function transferList(id: number): Promise<Page> {
  const list = stores.transfersOutHistoryStore;
  list?.setInjectIds(String(id));
  swiped = [];
  await renderPages({ TransfersTabScreen });
  await vi.waitFor(() => expect(swiped).toHaveLength(1));
  return [async () => list?.reload(), () => swiped[0].onPress()];
}

const place = () => save('vx-rofa-saveSaleOrder');
const collect = () => save('vx-rofa-saveBill', { srcType: BillRecordType.CollectionBill }, 0);
const sell = () => save('vx-rofa-saveBill');
const buy = () =>
  save('vx-rofa-savePurchaseBill', { compId: ask('vx-mdm-fetchSupplierList', {}).rows[0].id });
const plan = () => ask('vx-rofa-saveCheckPlan', { checkType: 0, hashKey: newHashKey() }).val;

/** Between this shop and the second one. */
const goods = () => {
  const { tenantSpuId, colorId, sizeId } = sku;
  return [{ tenantSpuId, colorId, sizeId, num: 1, commitNum: 1, price: 50, money: 50 }];
};
const transfer = () =>
  ask('vx-rofa-saveTransfersBill', {
    hashKey: newHashKey(),
    otherShopId: 12,
    bizDate: dateText(),
    billDetails: goods(),
  }).val;
const request = () =>
  ask('vx-inv-askBill-saveBill', {
    hashKey: newHashKey(),
    targetShopId: 12,
    bizDate: dateText(),
    billDetails: goods(),
  }).val;

/** Another till hands out one of the two pieces that were ordered. */
function deliver(id: number) {
  const [{ tenantSpuId, colorId, sizeId, id: relBillDetId }] = linesOf(id);
  const { compId } = get('order', id, SESSION);
  const line = { tenantSpuId, colorId, sizeId, relBillDetId, num: 1, price: 100, realPrice: 100 };
  ask('vx-rofa-saveBill', {
    isPend: 0,
    details: [{ ...line, money: 100 }],
    payways: [],
    fin: {},
    main: { hashKey: newHashKey(), shopId: 11, compId, totalMoney: 100 },
  });
}

interface Deed {
  kind: Kind;
  make: () => number;
  open: (id: number) => Page | Promise<Page>;
  /** What others do; any change of the record if nothing else is said. */
  change?: (id: number) => void;
}

const DEEDS: Record<string, Deed> = {
  'a sale is cancelled': { kind: 'sale', make: sell, open: sale },
  'a purchase is cancelled': { kind: 'purchase', make: buy, open: purchase },
  'an order is cancelled': { kind: 'order', make: place, open: (id) => order(id, cancelOrder) },
  'an order ends': { kind: 'order', make: place, open: (id) => order(id, finishOrder) },
  'an order ends of which nothing had gone out': {
    kind: 'order',
    make: place,
    open: (id) => order(id, finishOrder),
    change: deliver,
  },
  'a payment goes back': { kind: 'sale', make: collect, open: payment },
  'a stock check is processed': { kind: 'checkPlan', make: plan, open: check },
  'a stock check is processed in the list': { kind: 'checkPlan', make: plan, open: checkList },
  'a transfer is cancelled': {
    kind: 'transfer',
    make: transfer,
    open: between('transfer', TransfersDetailsScreen, EventTypes.SYNC_TRANSFERS, 'cancellation'),
  },
  'a transfer is cancelled in its list': { kind: 'transfer', make: transfer, open: transferList },
  'a request for goods ends': {
    kind: 'askBill',
    make: request,
    open: between('askBill', ApplyGoodsDetailsScreen, EventTypes.APPLY_GOODS_BILL_SUCCESS, 'end'),
  },
};

test.each(Object.entries(DEEDS))(
  '%s as it was when somebody was asked about it',
  async (_deed, { kind, make, open, change = (id) => update(kind, id, {}, SESSION) }) => {
    for (const isChanged of [false, true]) {
      cleanup();
      const id = make();
      const version = () => get(kind, id, SESSION).ver;
      const [load, take] = await open(id);
      await load();
      let before = 0;
      const meanwhile = vi.fn(async () => {
        if (!before) {
          if (isChanged) change(id);
          before = version();
        }
        await load();
      });
      const alert = vi.spyOn(AppAlert, 'alert');
      alert.mockImplementation(async (_title, _message, buttons) => {
        if (!buttons) return;
        await meanwhile();
        buttons.at(-1)?.onPress?.();
      });
      vi.spyOn(CheckPlanDealModal, 'show').mockImplementation((done) => {
        meanwhile().then(() => done?.('2026-12-31'));
      });
      const press = async () => take();
      await press().catch(showError);
      expect(meanwhile).toHaveBeenCalled();
      if (isChanged) {
        expect(alert.mock.lastCall?.[0]).toContain('最新内容');
        expect(version()).toBe(before);
        // He has seen it by now.
        await press();
      }
      expect(version()).toBe(before + 1);
    }
  },
);

test('a form over the page of a sale goes over nothing that others did meanwhile', async () => {
  const id = sell();
  const details = new SaleBillDetailsStore(id);
  await details.load();
  const form = new SaleParticularsStore(details);
  await form.load();
  form.rem = 'Shorten the sleeves';
  const compId = customer();
  ask('vx-rofa-salesbill-changeParticulars', { id, compId, ownerIds: '101', rem: '' });
  await details.load();
  await form.save();
  expect(get('sale', id, SESSION)).toMatchObject({ compId, rem: 'Shorten the sleeves' });
});
