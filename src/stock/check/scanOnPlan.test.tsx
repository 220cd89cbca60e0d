// @vitest-environment jsdom
import { act, waitFor } from '@testing-library/react';
import { beforeAll, expect, test } from 'vitest';
import { ask, openTestShop } from '../../bill/testShop';
import { stores } from '../../core/stores';
import { GoodsSvc } from '../../db/GoodsSvc';
import { SmartScannerSvc } from '../../devices/SmartScannerSvc';
import { renderPages } from '../../navigation/renderPages';
import { CheckBillEditor } from './CheckBillEditor';
import { CheckBillEditorStore } from './CheckBillEditorStore';
import { CheckPlanDetailScreen } from './CheckPlanDetailScreen';
import { CheckPlanDetailStore } from './CheckPlanDetailStore';

beforeAll(openTestShop);

test('what is scanned on the page of a plan begins a count, however fast it is', async () => {
  const counter = new CheckBillEditorStore();
  // Set before any page is rendered, so that the scans which the pages take in end up in the
  // object that the test reads.
  stores.checkEditorStore = counter;
  const { val } = ask('vx-rofa-saveCheckPlan', { checkType: 5 });
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1, getBarcode: true });
  const pages = await renderPages(
    { IndexTabScreen: null, CheckPlanDetailScreen, CheckBillEditor },
    { keepsBeneath: true },
  );
  const store = new CheckPlanDetailStore(val);
  act(() => pages.navigate('CheckPlanDetailScreen', { store }));
  // All three scans go out in one go with nothing awaited between them, so the second and third
  // arrive before the editor had a chance to be drawn.
  act(() => {
    for (let num = 0; num < 3; num += 1) SmartScannerSvc.dispatch(String(shirt.barcode));
  });
  // Counting ends some time after the dispatch, hence the polling: three scans of one barcode must
  // make 3 pieces, with none lost while the pages change.
  await waitFor(() => expect(counter.totalNum).toBe(3), { timeout: 20_000 });
  expect(pages.current?.getCurrentRoute()?.name).toBe('CheckBillEditor');
  // One more scan with the editor in front must bring the total from 3 to 4.
  act(() => SmartScannerSvc.dispatch(String(shirt.barcode)));
  await waitFor(() => expect(counter.totalNum).toBe(4), { timeout: 20_000 });
});
