import { device } from '../../platform/device';

const PRODUCT_CODES = {
  ios: { saas: 'darezuzadoz', other: 'rarudod' },
  other: { saas: 'rofasaasandroid', other: 'rederododaz' },
};

/** Under which the servers know this application. */
export const productCode = (isSaas = false) =>
  PRODUCT_CODES[device.os === 'ios' ? 'ios' : 'other'][isSaas ? 'saas' : 'other'];
