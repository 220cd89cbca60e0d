/*
 * Logs one mall in three times against a spied server call: two answers with different sessions
 * and tenants, then a refusal.
 */
import { expect, test, vi } from 'vitest';
import { UserStore } from '../../net/UserStore';
import { CommonStore } from '../CommonStore';
import { CommonSvc } from '../CommonSvc';
import { stores } from '../stores';

test('a mall keeps its tenant while its session is renewed, until the shop has none', async () => {
  stores.userStore = new UserStore();
  stores.commonStore = new CommonStore();
  const { mall } = stores.commonStore;
  const request = vi.spyOn(CommonSvc, 'logInToMall');
  for (const data of [
    { sessionId: 'a', tenantId: 1, clusterCode: '' },
    { sessionId: 'b', tenantId: 2, clusterCode: '' },
  ]) {
    request.mockResolvedValueOnce({ data });
    await mall.logIn();
  }
  // The second answer only renews sessionId, because logIn returns before the tenant once isOpen
  // is true.
  expect(mall).toMatchObject({ isOpen: true, sessionId: 'b', tenantId: 1 });
  // This is the one errorCode that closes the mall.
  request.mockRejectedValueOnce({ errorCode: -2001 });
  await mall.logIn();
  expect(mall.isOpen).toBe(false);
});
