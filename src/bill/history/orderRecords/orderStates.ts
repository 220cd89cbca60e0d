import type { StatusTone } from '../../../components/list/StatusTag';
import type { TextKey } from '../../../core/texts/i18n';
import type { FooterTag } from '../BillHistoryRow';

/** How much of an order has come, in the numbers of `doneFlag`; the last one was closed as it is. */
export const orderStates = {
  sale: ['delivery_none', 'delivery_some', 'deliveryAll', 'billDone'],
  purchase: ['storage_none', 'storage_some', 'storage_complete', 'billDone'],
} satisfies Record<string, TextKey[]>;

/** Of these something is still to come. */
export const OPEN_ORDERS = '0,1';

/** What waits stands out from what is there. */
const TONES: StatusTone[] = ['error', 'warning', 'success', 'default'];

export const orderTag = (billType: keyof typeof orderStates, doneFlag?: number): FooterTag => ({
  content: orderStates[billType][Number(doneFlag) || 0],
  tone: TONES[Number(doneFlag) || 0],
  status: 'normal',
});
