import type { SystemParamKeys } from '../../core/parameters/SystemParamKeys';
import { stores } from '../../core/stores';
import { NO_MANTISSA } from './profitPrice';

const isOn = (key: keyof typeof SystemParamKeys) => stores.commonStore.systemParam[key] === '1';

/** By which rules the shop works out the prices of new goods. */
export const priceSettings = {
  bySupplier: () => isOn('init_price_from_supp_purprice'),
  byClass: () => isOn('init_price_from_spu_class_price_rule'),
  /** The profit calculator is there. */
  byProfitRate: () => isOn('enable_profit_margin_calculator'),

  /** The digit with which the shop's worked out prices end. */
  mantissa(): number | string {
    try {
      const config = stores.commonStore.systemParam.profit_margin_calculator_config;
      const { status, value } = JSON.parse(config ?? '');
      return status && value !== '' ? value : NO_MANTISSA;
    } catch {
      return NO_MANTISSA;
    }
  },
};
