// @vitest-environment jsdom
import { beforeAll, expect, test, vi } from 'vitest';
import type { Form } from '../../server/core/people/session';
import { find, update } from '../../server/core/records/record';
import type { Kind } from '../../server/core/records/recordFields';
import { BillRecordType } from '../bill/BillRecordType';
import { SaleBillDetailsStore } from '../bill/details/SaleBillDetailsStore';
import { SaleParticularsStore } from '../bill/details/SaleParticularsStore';
import { ask, openTestShop } from '../bill/testShop';
import { AppAlert } from '../components/popup/AppAlert';
import { newHashKey } from '../core/saving/newHashKey';
import { stores } from '../core/stores';
import { OrderDetailStore } from '../finance/accounts/OrderDetailStore';
import { refundOrder } from '../finance/accounts/refundOrder';
import { cancelOrder, finishOrder } from '../orders/endOrder';
import { SaleOrderDetailsStore } from '../orders/SaleOrderDetailsStore';
import { CheckPlanDealModal } from '../stock/check/CheckPlanDealModal';
import { CheckPlanDetailStore } from '../stock/check/CheckPlanDetailStore';
import { deal } from '../stock/check/planActions';

vi.mock('../bill/refund/OrderQRCodePayDialog', () => ({ OrderQRCodePayDialog: {} }));

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };
let sku: Form;

beforeAll(async () => {
  await openTestShop();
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
type Page = [load: () => Promise<unknown>, act: () => Promise<unknown>];

function order(id: number, act: (store: SaleOrderDetailsStore) => Promise<unknown>): Page {
  const store = new SaleOrderDetailsStore(id);
  return [() => store.loadMallDetails(), () => act(store)];
}

function payment(id: number): Page {
  const store = new OrderDetailStore(id);
  return [() => store.loadOrderDetail(), () => refundOrder(store, () => undefined)];
}

function check(id: number): Page {
  const store = new CheckPlanDetailStore(id);
  return [() => store.reload(), () => deal.run(store)];
}

const place = () => save('vx-rofa-saveSaleOrder');
const collect = () => save('vx-rofa-saveBill', { srcType: BillRecordType.CollectionBill }, 0);
const plan = () => ask('vx-rofa-saveCheckPlan', { checkType: 0, hashKey: newHashKey() }).val;

test.each<[string, Kind, make: () => number, open: (id: number) => Page]>([
  ['an order is cancelled', 'order', place, (id) => order(id, cancelOrder)],
  ['an order ends', 'order', place, (id) => order(id, finishOrder)],
  ['a payment goes back', 'sale', collect, payment],
  ['a stock check is processed', 'checkPlan', plan, check],
])('%s as it was when somebody was asked about it', async (_deed, kind, make, open) => {
  for (const isChanged of [false, true]) {
    const id = make();
    const [load, act] = open(id);
    await load();
    const meanwhile = vi.fn(async () => {
      if (isChanged && meanwhile.mock.calls.length === 1) update(kind, id, {}, SESSION);
      await load();
    });
    vi.spyOn(AppAlert, 'alert').mockImplementation(async (_title, _message, buttons) => {
      await meanwhile();
      buttons?.at(-1)?.onPress?.();
    });
    vi.spyOn(CheckPlanDealModal, 'show').mockImplementation((done) => {
      meanwhile().then(() => done?.('2026-12-31'));
    });
    await act().catch(() => undefined);
    expect(meanwhile).toHaveBeenCalled();
    // Changed once: by the deed, or by somebody else.
    expect(find(kind, id, SESSION)).toMatchObject({ ver: 2 });
    if (!isChanged) continue;
    // He has seen it by now.
    await act();
    expect(find(kind, id, SESSION)).toMatchObject({ ver: 3 });
  }
});

test('a form over the page of a sale goes over nothing that others did meanwhile', async () => {
  const id = save('vx-rofa-saveBill');
  const details = new SaleBillDetailsStore(id);
  await details.load();
  const form = new SaleParticularsStore(details);
  await form.load();
  form.rem = 'Shorten the sleeves';
  const compId = customer();
  ask('vx-rofa-salesbill-changeParticulars', { id, compId, ownerIds: '101', rem: '' });
  await details.load();
  await expect(form.save()).rejects.toThrow('最新内容');
  await form.save();
  expect(find('sale', id, SESSION)).toMatchObject({ compId, rem: 'Shorten the sleeves' });
});
