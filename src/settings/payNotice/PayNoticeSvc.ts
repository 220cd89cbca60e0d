import { operation } from '../../net/operation';

export interface NoticedStaff {
  id: number;
  userName: string;
  notifyFlag?: number;
}

interface PayNoticeConfig {
  notifyFlag?: number;
  payFlowQry?: number;
  payFlowQryPreMinutes?: number;
  shopStaffsList?: { shopId: number; shopName: string; staffs: NoticedStaff[] }[];
}

const load = operation<PayNoticeConfig | undefined>('vx-rofa-payNotifyConfig');

/** Who hears of payments with the shop's printed code, and may look them up. */
export const PayNoticeSvc = {
  async load(): Promise<PayNoticeConfig> {
    const { data } = await load();
    return data ?? {};
  },
  save: operation('vx-rofa-payNotifyConfig-save'),
};
