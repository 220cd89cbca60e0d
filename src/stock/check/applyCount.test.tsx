// @vitest-environment jsdom
import { act, fireEvent, screen } from '@testing-library/react';
import { beforeAll, expect, test, vi } from 'vitest';
import { BillResult } from '../../bill/editor/BillResult';
import { BillSuccessScreen } from '../../bill/success/BillSuccessScreen';
import { ask, openTestShop } from '../../bill/testShop';
import { renderPages } from '../../navigation/renderPages';
import { CheckPlanDealModal } from './CheckPlanDealModal';
import { CheckPlanDetailScreen } from './CheckPlanDetailScreen';
import { CheckPlanDetailStore } from './CheckPlanDetailStore';
import { PlanState } from './checkPlans';

// It ships its sources, which only the application's bundler reads.
vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));

beforeAll(openTestShop);

test('who has saved a count has the stock follow it from there', async () => {
  const { val: id, billNo } = ask('vx-rofa-saveCheckPlan', { checkType: 5 });
  const [{ tenantSpuId, colorId, sizeId }] = ask('vx-syncdata', {
    table: 'dres_style_detail',
    pageSize: 1,
  }).rows;
  const billDetails = [{ tenantSpuId, colorId, sizeId, commitNum: 77 }];
  ask('vx-rofa-saveCheckBill', { planId: id, billDetails });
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
  const data = Object.assign(new BillResult(), { val: 1, billNo });
  const successBackScreen = 'CheckPlanDetailScreen';
  act(() => pages.navigate('BillSuccessScreen', { type: 'check', data, successBackScreen }));
  fireEvent.click(await screen.findByRole('button', { name: '处理并更新库存' }));
  await vi.waitFor(() => expect(store.checkBasicInfo.flag).toBe(PlanState.processed));
  expect(pages.current?.getCurrentRoute()?.name).toBe('CheckPlanDetailScreen');
});
