import type { TextKey } from '../../core/texts/i18n';

const TITLES: Record<string, TextKey> = {
  1: 'sale_bill_detail',
  2: 'saleOrderDetail',
  3: 'deliveryBillDetail',
};

/** What a supplier's bill is; anything but the text of a kind is a plain receipt. */
export const receiptTitle = (type: unknown): TextKey =>
  (typeof type === 'string' && TITLES[type]) || 'ticketDetail';
