import { t } from '../core/texts/i18n';
import { BillCustomPayModelType } from './BillCustomPayModelType';

interface Way {
  typeId?: number;
  vxCaption?: Record<string, string>;
}

/** The account, or which of the customer's own money it was. */
export function payWayName({ typeId, vxCaption }: Way) {
  if (Number(typeId) === BillCustomPayModelType.balancePay) return t('payBalance');
  if (Number(typeId) === BillCustomPayModelType.storedGiftPay) return t('giftMoneyShort');
  return vxCaption?.accountId;
}
