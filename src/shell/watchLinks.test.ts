// @vitest-environment jsdom
import { runInAction } from 'mobx';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { openTestShop } from '../bill/testShop';
import { stores } from '../core/stores';
import { navigationRef } from '../navigation/navigationRef';
import { appLinks } from '../platform/appLinks';
import { linksWidget } from './offeredActions';
import { watchLinks } from './watchQuickActions';

const PAGES = ['SaleBillEditor', 'PurchaseBillEditor', 'CommonScanScreen'];
const CASES = linksWidget().links.map(({ url }, index) => [url, PAGES[index]]);

let open = (_url: string) => {};
let stop = () => {};

const enterShop = (screenInit: boolean) =>
  runInAction(() => {
    stores.commonStore.screenInit = screenInit;
  });

function start(initial: string | null) {
  vi.spyOn(appLinks, 'initial').mockResolvedValue(initial);
  vi.spyOn(appLinks, 'subscribe').mockImplementation((listener) => {
    open = listener;
    return () => undefined;
  });
  stop = watchLinks();
  const pages: string[] = [];
  vi.spyOn(navigationRef, 'dispatch').mockImplementation(({ payload }) => {
    pages.push((payload as { name: string }).name);
  });
  return pages;
}

beforeAll(() => openTestShop());

afterEach(() => {
  enterShop(false);
  stop();
  vi.restoreAllMocks();
});

test.each(CASES)('%s opens %s', async (url, page) => {
  const opened = start(url);
  await Promise.resolve();
  // Whoever isn't logged in does that first.
  expect(opened).toEqual([]);
  enterShop(true);
  await vi.waitFor(() => expect(opened).toEqual([page]));
  open(url);
  await vi.waitFor(() => expect(opened).toEqual([page, page]));
  // The same after he has logged out.
  enterShop(false);
  open(url);
  expect(opened).toHaveLength(2);
  enterShop(true);
  await vi.waitFor(() => expect(opened).toEqual([page, page, page]));
});
