// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import { total } from '../../../server/core/records/ledger';
import { BillType } from '../../bill/BillType';
import { settleDirectly } from '../../bill/paying/settle/settleDirectly';
import { BillSuccessScreen } from '../../bill/success/BillSuccessScreen';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { GoodsSvc } from '../../db/GoodsSvc';
import { renderPages } from '../../navigation/renderPages';
import { CheckBillEditorStore } from './CheckBillEditorStore';
import { CheckPlanDealModal } from './CheckPlanDealModal';
import { CheckPlanDetailScreen } from './CheckPlanDetailScreen';
import { CheckPlanDetailStore } from './CheckPlanDetailStore';

// It ships its sources, which only the application's bundler reads.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

beforeAll(openTestShop);

test.each([
  ['there', false],
  ['there, though a colleague has processed the plan while he counted', true],
])('who has saved a count has the stock follow it from %s', async (_where, isProcessed) => {
  const { val: id, billNo } = ask('vx-rofa-saveCheckPlan', { checkType: 5 });
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  const { spuID, colorID, sizeID } = shirt;
  const stock = () => total('stock', stores.commonStore.shopId, spuID, colorID, sizeID);
  const counter = new CheckBillEditorStore();
  counter.openPlan({
    id,
    billNo,
    scope: { suppIds: [], classIds: [], brandIds: [], seasonIds: [] },
  });
  await counter.loadEditor(null);
  const num = stock() + 6;
  await counter.addDetailItem(shirt, num);
  const save = () =>
    settleDirectly({ store: counter, billType: BillType.CHECK, onSaved: () => undefined });
  if (isProcessed) {
    ask('vx-rofa-dealCheckPlan', { id });
    await expect(save()).rejects.toThrow('已处理');
    await counter.goOnAsNew();
  }
  const data = (await save())?.data;
  vi.spyOn(CheckPlanDealModal, 'show').mockImplementation((onDone) => onDone?.('2026-12-30'));

  const pages = await renderPages(
    {
      IndexTabScreen: null,
      CheckPlanDetailScreen,
      CheckBillEditor: null,
      BillSuccessScreen,
    },
    { keepsBeneath: true },
  );
  const store = new CheckPlanDetailStore(id);
  act(() => pages.navigate('CheckPlanDetailScreen', { store }));
  act(() => pages.navigate('CheckBillEditor'));
  const successBackScreen = 'CheckPlanDetailScreen';
  act(() => pages.navigate('BillSuccessScreen', { type: 'check', data, successBackScreen }));
  fireEvent.click(await screen.findByRole('button', { name: '处理并更新库存' }));
  await vi.waitFor(() => expect(stock()).toBe(num));
  expect(pages.current?.getCurrentRoute()?.name).toBe('CheckPlanDetailScreen');
  cleanup();
});
