// @vitest-environment jsdom
import { act, screen } from '@testing-library/react';
import { test } from 'vitest';
import { stores } from '../../core/stores';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { GoodsSvc } from '../../db/GoodsSvc';
import { StaffQuery } from '../../db/StaffQuery';
import { renderPages } from '../../navigation/renderPages';
import { BillType } from '../BillType';
import { StaffItem } from '../editor/StaffItem';
import { openTestShop } from '../testShop';
import { BillPendingScreen } from './BillPendingScreen';

test('two clerks at one till tell their waiting sales by who sells them', async () => {
  const store = await openTestShop();
  await DbSyncSvc.execTask('hr_staff', true);
  const { userId } = stores.commonStore;
  const clerks = (await StaffQuery.getStaffItems('')).filter(({ id }) => id !== userId).slice(0, 2);
  const [shirt] = await GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 });
  for (const { id, userName } of clerks) {
    await store.loadEditor(null);
    store.setStaffs([new StaffItem({ id, name: userName })]);
    await store.addDetailItem(shirt);
    await store.suspend();
    store.reset();
  }
  const pages = await renderPages({ Home: null, BillPendingScreen });
  act(() => pages.navigate('BillPendingScreen', { billType: BillType.SALE }));
  for (const { userName } of clerks) await screen.findByText(userName, { exact: false });
});
