// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { GoodsSvc } from '../../db/GoodsSvc';
import { renderPages } from '../../navigation/renderPages';
import { OrderDetailsScreen } from '../../orders/OrderDetailsScreen';
import { jumpToConsumer } from '../jumpHelper';
import { PayRecordsDetailV3Screen } from '../payRecords/PayRecordsDetailV3Screen';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));
vi.mock('../jumpHelper', () => ({ jumpToConsumer: vi.fn() }));

const NAME = '付过押金的客人';
let custId: number;

beforeAll(async () => {
  await openTestShop();
  custId = ask('vx-mdm-saveCustomer', { userName: NAME }).val;
});
afterEach(cleanup);

const cash = () => {
  const account = stores.accountsStore.availableAccounts.find(({ name }) => name === '现金');
  return [{ typeId: 1, accountId: account?.id, money: 300, payFlag: 1, tallyType: 1 }];
};

async function order() {
  const [{ spuID, colorID, sizeID }] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const sku = { tenantSpuId: spuID, colorId: colorID, sizeId: sizeID };
  const main = { hashKey: 'order', compId: custId, totalMoney: 80 };
  const details = [{ ...sku, num: 1, price: 80, realPrice: 80, money: 80 }];
  return ask('vx-rofa-saveSaleOrder', { isPend: 0, main, details, payways: cash(), fin: {} }).val;
}

function recharge() {
  const main = { hashKey: 'recharge', compId: custId, rechargeMoney: 300 };
  return ask('vx-mdm-payForRechargeMoney', { isPend: 0, main, payways: cash() }).val;
}

test.each([
  ['an order', 'OrderDetailsScreen', async () => ({ key: await order() })],
  [
    'a recharge',
    'PayRecordsDetailV3Screen',
    async () => ({ billType: 'RECHARGE', billId: recharge() }),
  ],
])('from %s one comes to its customer, and can pay his money back', async (_what, name, save) => {
  const routes = { Home: null, OrderDetailsScreen, PayRecordsDetailV3Screen };
  const params = await save();
  const pages = await renderPages(routes as never);
  act(() => pages.navigate(name, params));
  fireEvent.click(await screen.findByText(NAME));
  expect(jumpToConsumer).toHaveBeenLastCalledWith(custId, undefined, true);
});
