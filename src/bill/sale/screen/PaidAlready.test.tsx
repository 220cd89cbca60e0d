// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { runInAction } from 'mobx';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { records } from '../../../../server/core/records/record';
import { stores } from '../../../core/stores';
import { renderPages } from '../../../navigation/renderPages';
import { ask, openTestShop } from '../../testShop';
import { SaleEditorStore } from '../SaleEditorStore';
import { PaidAlready } from './PaidAlready';

let store: SaleEditorStore;
const Editor = () => <PaidAlready store={store} />;

beforeAll(() => openTestShop());
afterEach(cleanup);

test('whoever sells to a customer sees what she has paid already, and goes on there', async () => {
  runInAction(() => {
    stores.commonStore.businessParams.rofa_times_card_enabled = '1';
  });
  const compId = ask('vx-mdm-saveCustomer', { userName: '王女士' }).val as number;
  const account = stores.accountsStore.availableAccounts.find(({ name }) => name === '现金');
  const cash = (money: number) => [
    { typeId: 1, accountId: account?.id, money, payFlag: 1, tallyType: 1 },
  ];
  const { shopId } = stores.commonStore;
  const [sku] = ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const saveOrder = (hashKey: string, payways: ReturnType<typeof cash>) =>
    ask('vx-rofa-saveSaleOrder', {
      main: { hashKey, shopId, compId, totalMoney: 500 },
      details: [{ tenantSpuId, colorId, sizeId, num: 1, price: 500, realPrice: 500, money: 500 }],
      payways,
    });
  const order = saveOrder('ordered', cash(200));
  const unpaid = saveOrder('of the old ledger', []);
  const paid = saveOrder('paid', cash(500));
  const session = { id: '', unitId: 1, shopId, userId: 101, isBoss: true, origin: '' };
  const [service] = records('dres_style', { servFlag: 1 }, session);
  const { val: timesCardId } = ask('vx-rofa-timesCard-save', {
    title: '干洗卡',
    price: 100,
    times: 10,
    servGoods: { id: service.id },
  });
  const card = ask('vx-rofa-timesCardRecharge-saveBill', {
    main: { hashkey: 'card', compId, totalMoney: 100, shopId },
    details: [{ timesCardId, price: 100, num: 1, money: 100 }],
    fin: { balance: 0 },
    payways: cash(100),
  });

  store = new SaleEditorStore();
  const pages = await renderPages(
    { Editor, OrderDetailsScreen: null, UseTimesCardScreen: null } as never,
    { keepsBeneath: true },
  );
  await act(() => store.buyer.choose({ id: compId, name: '王女士' }));
  fireEvent.click(await screen.findByText(`订单${order.billNo}还有货未取，定金 ¥200.00`));
  expect(pages.getCurrentRouteName()).toBe('OrderDetailsScreen');
  expect(pages.getCurrentRouteParams()).toEqual({ key: order.val });
  act(() => pages.goBack());
  fireEvent.click(await screen.findByText(/还有货未取，请/));
  expect(pages.getCurrentRouteParams()).toEqual({ key: unpaid.val });
  act(() => pages.goBack());
  fireEvent.click(await screen.findByText('次卡“干洗卡”还可用10次'));
  expect(pages.getCurrentRouteName()).toBe('UseTimesCardScreen');
  expect(pages.getCurrentRouteParams()).toMatchObject({ cardItem: { id: card.val } });
  act(() => pages.goBack());
  await act(() => store.buyer.choose(undefined));
  await waitFor(() => expect(screen.queryByText(/干洗卡|定金|订单/)).toBeNull());

  // Who isn't told what she has paid doesn't sell her the goods once more either.
  vi.spyOn(stores.commonStore, 'hasGeneralPermission').mockReturnValue(false);
  await act(() => store.buyer.choose({ id: compId, name: '王女士' }));
  await screen.findByText(new RegExp(`订单${paid.billNo}还有货未取`));
});
