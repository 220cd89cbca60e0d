import { expect, test } from 'vitest';
import { maySeeTransferPrices as maySeeOnServer } from '../../server/bill/transferPrices';
import { findSession } from '../../server/core/people/sessions';
import { stores } from '../core/stores';
import { maySeeTransferPrices } from './maySeeTransferPrices';
import { openTestShop, openTestShopAs, setParameters } from './testShop';

const MANAGER = '13800000002';
const CLERK = '13800000003';

test.each([
  ['what goods cost', '0', '0'],
  ['what goods cost, by price rights', '0', '1'],
  ['a list price', '1', '0'],
  ['a list price, by price rights', '1', '1'],
])('who may see the prices of a transfer at %s', async (_case, movesumprice, byRights) => {
  const seen = [];
  for (const person of [MANAGER, CLERK]) {
    await openTestShop();
    await setParameters({ movesumprice, inv_move_price_view_by_price_auth: byRights });
    await openTestShopAs(person);
    const session = findSession(stores.userStore.user?.sessionId, '');
    if (!session) throw new Error('Nobody is logged in');
    seen.push([maySeeTransferPrices(), maySeeOnServer(session)]);
  }
  expect(seen).toEqual([
    [true, true],
    [false, false],
  ]);
});
