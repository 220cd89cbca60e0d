// @vitest-environment jsdom
import { cleanup, waitFor } from '@testing-library/react';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { playServices } from '../../../server/core/outside';
import { ask, openTestShop } from '../../bill/testShop';
import { RemindView } from '../../components/reminder/RemindView';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { renderPages } from '../../navigation/renderPages';
import { CustomerIndexScreen } from '../older/CustomerIndexScreen';
import { PartyListsStore } from '../PartyListsStore';
import { CustomerIndexV2Screen } from './CustomerIndexV2Screen';

playServices('sms');
beforeAll(async () => {
  await openTestShop();
  stores.partyLists = new PartyListsStore();
  const birthday = `1990${DateUtl.currentDate().slice(4)}`;
  ask('vx-mdm-saveCustomer', { userName: '寿星', mobile: '13700991122', birthday });
});
afterEach(cleanup);

test.each([
  ['older', { CustomerIndexScreen }],
  ['newer', { CustomerIndexV2Screen }],
])('who opens the customers on the %s page hears of near birthdays', async (_page, pages) => {
  const show = vi.spyOn(RemindView, 'show').mockReset().mockReturnValue();
  await renderPages(pages);
  await waitFor(() => expect(show).toHaveBeenCalledOnce());
});
