// @vitest-environment jsdom
import { act, fireEvent, screen } from '@testing-library/react';
import type { ComponentType } from 'react';
import { beforeAll, expect, test, vi } from 'vitest';
import { TransfersHistoryStore } from '../bill/history/transfers/TransfersHistoryStore';
import { TransfersTypes } from '../bill/history/transfers/TransfersTypes';
import { ask, openTestShop } from '../bill/testShop';
import { stores } from '../core/stores';
import { measurePages } from '../navigation/measurePages';
import { renderPages } from '../navigation/renderPages';
import { CheckBillsFragment } from './check/CheckBillsFragment';
import { CheckPlanFragment } from './check/CheckPlanFragment';
import { ApplyGoodsIndexScreen } from './requisition/ApplyGoodsIndexScreen';
import { TransfersTabScreen } from './shopBills/TransfersTabScreen';
import { ChainAskGoodsRecordScreen } from './upstreamRequisition/ChainAskGoodsRecordScreen';

vi.hoisted(() => {
  window.matchMedia = () => ({ matches: false, addEventListener: () => undefined }) as never;
});

vi.mock('react-native-qrcode-svg', () => ({ default: () => null }));
vi.mock('react-native-keyboard-controller', async () => {
  const { ScrollView } = await import('react-native');
  return { KeyboardAwareScrollView: ScrollView, KeyboardStickyView: ScrollView };
});

/** Bills that nobody needs any more. */
function cancelSome() {
  const [plan] = ask('vx-rofa-fetchCheckPlanList', { flag: 1 }).rows;
  const counts = ask('vx-rofa-checkBill-list', { planId: plan.id }).rows;
  ask('vx-rofa-deleteCheckBill', { id: counts[0].id });
  ask('vx-rofa-cancellationCheckPlan', { id: plan.id });
  const [{ id, ver }] = ask('vx-rofa-chain-askBill-list', { askFlag: 1 }).rows;
  ask('vx-rofa-chain-askBill-cancel', { id, ver });
}

beforeAll(async () => {
  measurePages();
  await openTestShop();
  cancelSome();
  stores.transfersOutHistoryStore = new TransfersHistoryStore(TransfersTypes.OUT);
});

test.each<[string, ComponentType<never>, string, object, string]>([
  [
    'transfers',
    TransfersTabScreen,
    'vx-inv-move-bill-list',
    { inOutType: 1 },
    'TransfersDetailsScreen',
  ],
  [
    'requisitions',
    ApplyGoodsIndexScreen,
    'vx-inv-askBill-listBill',
    { type: 1 },
    'ApplyGoodsDetailsScreen',
  ],
  ['checks', CheckPlanFragment, 'vx-rofa-fetchCheckPlanList', {}, 'CheckPlanDetailScreen'],
  ['counts', CheckBillsFragment, 'vx-rofa-checkBill-list', {}, 'CheckPlanBillScreen'],
  [
    'cancelled checks',
    CheckPlanFragment,
    'vx-rofa-fetchCheckPlanList',
    { flag: -1 },
    'CheckPlanDetailScreen',
  ],
  [
    'deleted counts',
    CheckBillsFragment,
    'vx-rofa-checkBill-list',
    { flag: -1 },
    'CheckPlanBillScreen',
  ],
  [
    'requests to the head office',
    ChainAskGoodsRecordScreen,
    'vx-rofa-chain-askBill-list',
    { flag: 1 },
    'ChainAskGoodsDetailsScreen',
  ],
  [
    'cancelled ones',
    ChainAskGoodsRecordScreen,
    'vx-rofa-chain-askBill-list',
    { flag: -1 },
    'ChainAskGoodsDetailsScreen',
  ],
])(
  'a whole number typed in the list of %s opens its bill',
  async (_list, List, method, form, page) => {
    const [{ billNo }] = ask(method, { pageSize: 1, ...form }).rows;
    const pages = await renderPages({ List, [page]: null } as never);
    const field = screen.getByRole('textbox');
    fireEvent.change(field, { target: { value: billNo } });
    await act(async () => void fireEvent.keyDown(field, { key: 'Enter' }));
    await vi.waitFor(() => expect(pages.current?.getCurrentRoute()?.name).toBe(page));
  },
);
