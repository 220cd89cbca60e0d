import type { TextKey } from '../../core/texts/i18n';

/** What is to be done with a supplier's bill: goods that he takes back leave the stock. */
export const takeInText = (isReturn: boolean): TextKey =>
  isReturn ? 'sendGoodsBack' : 'goInStock';
