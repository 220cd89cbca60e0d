/*
 * Checks that functions without a page stay out of search and quick actions, and that supplier
 * scanning opens its page first. Two pages are registered by hand before the tests, and what is
 * found or offered follows from them. The last cases need no page, only the texts.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../bill/testShop';
import { ScanSvc } from '../components/scan/ScanSvc';
import { i18n } from '../core/i18n';
import { findFunctions } from '../home/search/finders';
import { scanToStorage } from '../home/search/functions/scanToStorage';
import { routeRegistry } from '../navigation/routeRegistry';
import { offeredActions } from './dealQuickAction';

beforeAll(async () => {
  await openTestShop();
  // Of the quick actions only sale_bill then has a page, which is why the list below has one
  // entry.
  for (const name of ['GoodsIndexScreen', 'SaleBillEditor']) {
    routeRegistry[name] = { screen: () => null };
  }
});

test('what has no page yet is neither found nor offered', async () => {
  expect(await findFunctions('分析', 20)).toEqual([]);
  expect(await findFunctions('货品列表', 20)).toMatchObject([{ title: 'goodsList' }]);
  expect(offeredActions().map(({ type }) => type)).toEqual(['sale_bill']);
});

test('nobody scans the bill of a supplier only to read that it can’t be taken in', () => {
  const scan = vi.spyOn(ScanSvc.shared(), 'scan');
  const navigation = { navigate: vi.fn(), push: vi.fn(), dispatch: vi.fn() };
  scanToStorage(navigation);
  expect(navigation.navigate).toHaveBeenCalledExactlyOnceWith('ScanStorageScreen');
  expect(scan).not.toHaveBeenCalled();
});

test.each([
  'CusomerTimesCardScreen',
  'TimesCardOpenScreen',
  'WrAssociateUpstreamScreen',
  'WrInventoryQuickcheckScreen',
  'WrSelectProviderScreen',
  'WrSettingScreen',
])('“%s” is called by a name that a shop knows', (name) => {
  // A name that comes back unchanged is taken to have no text.
  expect(i18n.t(name)).not.toBe(name);
});
