import { track } from '../../core/usage/track';

/** Records what becomes of a supplier's code. */
export const trackSupplierCode = (path2: string, path3: string, fields: object = {}) =>
  track('UA_PROVIDER', { step: '编码维护', path2, path3, ...fields });
