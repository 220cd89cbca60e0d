import type { TextKey } from '../../../core/i18n';

/** How much of an order has come, in the numbers of `doneFlag`; the last one was closed as it is. */
export const orderStates = {
  sale: ['delivery_none', 'delivery_some', 'deleveryAll', 'billDone'],
  purchase: ['storage_none', 'storage_some', 'storage_compelete', 'billDone'],
} satisfies Record<string, TextKey[]>;
