import type { Params } from '../../net/NetClient';
import { NetClient } from '../../net/NetClient';
import type { Rows } from '../../net/operation';

export interface BankBranch {
  bankCode: string;
  name: string;
}

/** What the bank holds of the unit's application. */
export interface ApplyRecord {
  /** 0 being checked, -1 refused, 5 passed. */
  status: number;
  /** Why it was refused. */
  reason?: string;
  subMerchant: Record<string, string>;
  settleAccount: {
    settleAcct: string;
    settleBankAllName: string;
    settleBankCode: string;
    isCiticAcct: boolean;
  };
  merchantPhoto?: Record<string, string>;
}

let serverURL = '';

/** The pay service has an address of its own, which ends where the name of the method's page begins. */
const operation =
  <Reply>(apiKey: string) =>
  (params: Params = {}) =>
    NetClient.postFullUrl<Reply>(`${serverURL}api.do`, { apiKey, ...params });

export const payApplyApi = {
  setServerURL(url: string) {
    serverURL = url;
  },
  loadBankWebsites: operation<Rows<BankBranch>>('vx-pay-findBanks'),
  fetchOnlinePayApplyRecord: operation<ApplyRecord | null>('vx-pay-citic-getApplyRecordbyTenantId'),
  submitApply: operation<{ val: number }>('vx-pay-citic-createRecordOnce'),
  applyForPay: operation('vx-pay-citic-applyPayForSubMch'),
};
