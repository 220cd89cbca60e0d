/*
 * Runs the loaders against a mocked `ParameterSvc` and looks at what reaches the common store:
 * fields derived from codes, codes that vanish from an answer, and answers that come late or not
 * at all. Each test starts with new stores and a new user id, since kept answers outlive the
 * stores. Ending the session and loading again plays a second start, in which the kept answer has
 * to serve first.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { LoginRecord } from '../../net/LoginRecord';
import { UserStore } from '../../net/UserStore';
import { CommonStore } from '../CommonStore';
import { stores } from '../stores';
import { setupLogger } from '../usage/AppLogger';
import { ParameterSvc } from './ParameterSvc';
import { loadFuncParams, loadTenantParams } from './parameterLoaders';
import { loadPrinterPrefixMap } from './systemLoaders';

let userId = 0;

beforeEach(() => {
  vi.restoreAllMocks();
  // Nothing is kept for somebody new.
  userId += 1;
  setupLogger();
  stores.commonStore = new CommonStore();
  stores.userStore = new UserStore();
  stores.userStore.saveUser({ userId, unitId: 1, shopId: 11, tenantId: 9 } as LoginRecord);
});

const answer = (data: Record<string, string>) => Promise.resolve({ code: 0, data });

// The rows show what absence means: without `mall_open` the mall can open, and without a code of
// their own suppliers follow the customers' code. The last row proves that an explicit "2" for
// suppliers beats that fallback.
test.each([
  [{}, { canOpenMall: true, salesVerifyOvershop: false, searchGoodsWithBarcode: false }],
  [
    { mall_open: '0', sales_verify_overshop: '2', search_goods_with_barcode: '2' },
    { canOpenMall: false, salesVerifyOvershop: true, searchGoodsWithBarcode: false },
  ],
  [
    { client_search_diffby_shop: '1' },
    { salesDiffClientByinvid: true, suppSearchDiffByShop: true },
  ],
  [
    { client_search_diffby_shop: '1', supp_search_diffby_shop: '2' },
    { salesDiffClientByinvid: true, suppSearchDiffByShop: false },
  ],
])('a unit whose parameters are %j', async (values: Record<string, string>, expected) => {
  vi.spyOn(ParameterSvc, 'ofUnit').mockReturnValue(answer(values));
  await loadFuncParams();
  expect(stores.commonStore).toMatchObject(expected);
});

test('what is no longer said is off; an unknown word leaves collection as it was', async () => {
  const request = vi.spyOn(ParameterSvc, 'ofTenant');
  request.mockReturnValueOnce(answer({ enable_chain: '1', rofa_close_scan_pay: '1' }));
  await loadTenantParams();
  expect(stores.commonStore.tenantParams.enable_chain).toBe('1');
  // This answer lacks `enable_chain`, which must switch it off, and has "2" for collection, which
  // is neither "0" nor "1", so the earlier "1" must survive.
  request.mockReturnValue(answer({ rofa_close_scan_pay: '2' }));
  await loadTenantParams(['enable_chain', 'rofa_close_scan_pay']);
  expect(stores.commonStore.tenantParams.enable_chain).toBeUndefined();
  expect(stores.commonStore.scanPayClosed).toBe(true);
});

test('a fresh answer follows the kept one, but never into another shop', async () => {
  const request = vi.spyOn(ParameterSvc, 'ofTenant');
  request.mockReturnValueOnce(answer({ enable_chain: '1' }));
  await loadTenantParams();
  // Replaced by the promise's own `resolve` below, so that the test decides when the answer comes.
  let arrive = (_response: Awaited<ReturnType<typeof answer>>) => {};
  request.mockReturnValueOnce(
    new Promise((resolve) => {
      arrive = resolve;
    }),
  );
  stores.commonStore.endSession();
  await loadTenantParams();
  // The second request is still open, so this value can't come from it.
  expect(stores.commonStore.tenantParams.enable_chain).toBe('1');
  // Shop 12 instead of 11 makes it another session before the old answer arrives.
  stores.userStore.saveUser({ userId, unitId: 1, shopId: 12 } as LoginRecord);
  arrive({ code: 0, data: { enable_chain: '0' } });
  // A timer fires after the promise callbacks that are waiting. Without this pause the last check
  // could pass simply because the late answer hadn't been handled yet.
  await new Promise((resolve) => setTimeout(resolve));
  expect(stores.commonStore.tenantParams.enable_chain).toBe('1');
});

test('a system without names for its printers leaves the settings after them as they are, also offline', async () => {
  const request = vi.spyOn(ParameterSvc, 'ofSystem');
  request.mockReturnValueOnce(
    answer({ rofa_cloud_device_net_config_models: 'S1', rofa_attendance_version: 'v2' }),
  );
  await loadPrinterPrefixMap();
  // The store doesn't hold the version word for word: "v2" is expected as "h5".
  const expected = { cloudDeviceNetConfigModelsRaw: 'S1', attendanceVersion: 'h5' };
  expect(stores.commonStore).toMatchObject(expected);

  stores.commonStore.endSession();
  // A promise that never settles stands for being offline; the load has to finish from what was
  // kept.
  request.mockReturnValueOnce(new Promise(() => undefined));
  await loadPrinterPrefixMap();
  expect(stores.commonStore).toMatchObject(expected);
});
