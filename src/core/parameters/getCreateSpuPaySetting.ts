import type { CommonStore } from '../CommonStore';

/** How goods are paid that come into being while a delivery is put into stock. */
export function getCreateSpuPaySetting({ businessParams }: CommonStore) {
  return businessParams.create_spu_pay_setting;
}
