import { NetClient, type Params, type RequestOptions } from '../../net/NetClient';

const LAUNCH_TIMEOUT_MS = 30_000;

const post = (params: Params, options?: RequestOptions) =>
  NetClient.post('/api.do', params, options);

/** The server's operations of the shop's payment channel. */
export const onlinePayApi = {
  onlinePay: (params: Params) => post(params, { timeout: LAUNCH_TIMEOUT_MS }),

  checkPayStatus: (params: Params, cancelHandle?: RequestOptions['cancelHandle']) =>
    post(params, { cancelHandle }),

  loadBill: (params: Params = {}) => NetClient.post<{ main: { flag: number } }>('/api.do', params),

  checkOnlinePayOpenStatus: () => post({ apiKey: 'vx-config-ugr-tenant-checkOnlinePayChannel' }),

  refund: (params: Params, isRecharge = false) =>
    post({
      apiKey: isRecharge ? 'vx-rofa-viprecharge-refound' : 'vx-rofa-salesbill-refound',
      hashKey: `refund ${params.billId ?? params.finIoId}`,
      ...params,
    }),
};
