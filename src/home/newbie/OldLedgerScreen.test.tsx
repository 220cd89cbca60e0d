// @vitest-environment jsdom
import { act, cleanup, fireEvent, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test } from 'vitest';
import { openTestShop } from '../../bill/testShop';
import { renderPages } from '../../navigation/renderPages';
import { OldLedgerScreen } from './OldLedgerScreen';

// The screen leaves out the parts for which the user has no right, so a shop must be open before
// it is rendered.
beforeAll(() => openTestShop());
afterEach(cleanup);

test('each part of an old ledger has its way: goods one by one or many at once, and open orders', async () => {
  // Only the ledger has a component here; the other two routes are null, as the test looks at
  // route names and parameters alone.
  const pages = await renderPages(
    { OldLedgerScreen, AddGoodsGuideModal: null, SaleBillEditor: null } as never,
    { keepsBeneath: true },
  );
  fireEvent.click(screen.getByText('库存'));
  // Goods pass through ifChainAllows first, so the page may come later. The order below navigates
  // straight from the press and is checked at once.
  await waitFor(() => expect(pages.getCurrentRouteName()).toBe('AddGoodsGuideModal'));
  act(() => pages.goBack());
  fireEvent.click(screen.getByText('客户未取的订单'));
  expect(pages.getCurrentRouteName()).toBe('SaleBillEditor');
  expect(pages.getCurrentRouteParams()).toEqual({ isOrder: true });
});
