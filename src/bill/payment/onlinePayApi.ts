import { newHashKey } from '../../core/saving/newHashKey';
import { NetClient, type Params, type RequestOptions } from '../../net/NetClient';

const LAUNCH_TIMEOUT_MS = 30_000;

interface PaymentAnswer {
  /** Whether the customer has paid. */
  val?: boolean;
  isVoid?: boolean;
}

/** The shop has to pay in first what its online balance lacks. */
interface RefundAnswer {
  rechargeUrl?: string;
}

const post = <Reply>(params: Params, options?: RequestOptions) =>
  NetClient.post<Reply | undefined>('/api.do', params, options);

/** The server's operations of the shop's payment channel. */
export const onlinePayApi = {
  onlinePay: (params: Params) => post(params, { timeout: LAUNCH_TIMEOUT_MS }),

  checkPayStatus: (params: Params, cancelHandle?: RequestOptions['cancelHandle']) =>
    post<PaymentAnswer>(params, { cancelHandle }),

  loadBill: (params: Params = {}) => NetClient.post<{ main: { flag: number } }>('/api.do', params),

  checkOnlinePayOpenStatus: () => post({ apiKey: 'vx-config-ugr-tenant-checkOnlinePayChannel' }),

  refund: (params: Params, isRecharge = false) =>
    post<RefundAnswer>({
      apiKey: isRecharge ? 'vx-rofa-viprecharge-refound' : 'vx-rofa-salesbill-refound',
      // A bill's money can come and go back more than once; what is cancelled goes back once.
      hashKey: params.billId ? newHashKey() : `refund ${params.finIoId}`,
      ...params,
    }),
};
