// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import {
  type ChangedModel,
  linesOfChange,
  SaleBillModifyRecordStore,
} from '../../bill/changes/SaleBillModifyRecordStore';
import { ask, openTestShop, openTestShopAs } from '../../bill/testShop';
import { Toast } from '../../components/popup/Toast';
import { stores } from '../../core/stores';
import { renderPages } from '../../navigation/renderPages';
import { PayRecordsDetailV3Screen } from './PayRecordsDetailV3Screen';

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

let billId: number;

beforeAll(async () => {
  await openTestShop();
  const { val: compId } = ask('vx-mdm-saveCustomer', { userName: '改充值' });
  const account = stores.accountsStore.availableAccounts.find(({ name }) => name === '现金');
  const { shopId } = stores.commonStore;
  const recharge = (money: number, main: object) =>
    ask('vx-mdm-payForRechargeMoney', {
      isPend: '0',
      main: { hashKey: `recharge ${money}`, shopId, compId, rechargeMoney: money, ...main },
      payways: [{ typeId: 1, accountId: account?.id, money, payFlag: 1, tallyType: 1 }],
    }).val as number;
  billId = recharge(1000, {});
  recharge(100, { id: billId });
});
afterEach(cleanup);

test('a clerk who typed 1000 for 100 hears which colleague changes or cancels it', async () => {
  const rights = vi.spyOn(stores.commonStore, 'hasPermission').mockReturnValue(false);
  const routes = { Home: null, PayRecordsDetailV3Screen, RechargeV2Screen: null };
  const pages = await renderPages(routes as never);
  act(() => pages.navigate('PayRecordsDetailV3Screen', { billType: 'RECHARGE', billId }));
  const said = vi.spyOn(Toast, 'show').mockReturnValue();
  for (const [action, right] of [
    ['编辑', '修改充值单'],
    ['作废', '作废充值单'],
  ]) {
    fireEvent.click(await screen.findByRole('button', { name: action }));
    const text = `需要有“${right}”权限的同事办理`;
    await waitFor(() => expect(said).toHaveBeenLastCalledWith(text, expect.anything()));
  }
  expect(pages.getCurrentRouteName()).toBe('PayRecordsDetailV3Screen');
  rights.mockRestore();
  said.mockRestore();
});

test('what was changed of a recharge is read as on other bills', async () => {
  const routes = { Home: null, PayRecordsDetailV3Screen, SaleBillModifyRecordScreen: null };
  const pages = await renderPages(routes as never);
  act(() => pages.navigate('PayRecordsDetailV3Screen', { billType: 'RECHARGE', billId }));
  fireEvent.click(await screen.findByText('修改记录'));
  expect(pages.getCurrentRouteName()).toBe('SaleBillModifyRecordScreen');
  const { id, model } = pages.getCurrentRouteParams() as { id: number; model: ChangedModel };
  const store = new SaleBillModifyRecordStore(id, model);
  await store.reload();
  expect(linesOfChange(store.dataSource[0])).toEqual([
    {
      type: 'edit',
      items: [['充值金额: ¥1,000.00 → ¥100.00'], ['账户: 现金', '金额: ¥1,000.00 → ¥100.00']],
    },
  ]);
});

test('who reads no recharges doesn’t read their changes', async () => {
  const asked = { model: 'recharge_bill', modelId: billId };
  expect(ask('vx-rofa-getBillModifyRecord', asked).rows).toHaveLength(1);
  await openTestShopAs('13800000003');
  expect(ask('vx-rofa-getBillModifyRecord', asked).rows).toEqual([]);
});
