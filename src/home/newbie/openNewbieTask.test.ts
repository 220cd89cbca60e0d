/*
 * Checks where openNewbieTask leads, with the navigation replaced by spies. One part changes the
 * front page while the task's status is being sent, the other looks at the parameters of the page
 * that opens.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { BillSubType } from '../../bill/BillSubType';
import { openTestShop } from '../../bill/testShop';
import { navigationRef } from '../../navigation/navigationRef';
import { NetClient } from '../../net/NetClient';
import { openNewbieTask } from './openNewbieTask';

/**
 * What the replaced getCurrentRouteName answers. Tests set it to play the user's moves.
 */
let front = 'IndexScreen';
vi.spyOn(navigationRef, 'getCurrentRouteName').mockImplementation(() => front);
vi.spyOn(navigationRef, 'popToTop').mockReturnValue();
const navigate = vi.spyOn(navigationRef, 'navigate').mockReturnValue();

// Forgets the calls but keeps the replacement, so each case counts from zero.
afterEach(() => navigate.mockClear());

test.each([
  ['who waits is led to the task', 'IndexScreen', 1],
  ['who has begun a sale meanwhile stays with it', 'SaleBillEditor', 0],
])('%s', async (_what, next, times) => {
  await openTestShop();
  front = 'IndexScreen';
  const post = vi.spyOn(NetClient, 'post').mockImplementation(async () => {
    // The user moves on while the request is under way, so the name read before it and the one
    // read after it differ.
    front = next;
    return { code: 0, data: {} };
  });
  await openNewbieTask('createSalesBill');
  post.mockRestore();
  // A sale begins at home, so the only call expected is the one that brings the home tab to the
  // front.
  expect(navigate).toHaveBeenCalledTimes(times);
});

test('who learns to send goods back to a supplier begins with a return, not with a purchase', async () => {
  await openTestShop();
  front = 'IndexScreen';
  await openNewbieTask('createPurBackBill');
  const params = { billSubType: BillSubType.PURCHASE_RETURN };
  // The editor opens through interactions.after, which may run after openNewbieTask has resolved.
  await vi.waitFor(() => expect(navigate).toHaveBeenCalledWith('PurchaseBillEditor', params));
});
