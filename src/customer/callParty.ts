import { Toast } from '../components/popup/Toast';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { t } from '../core/texts/i18n';
import { Validators } from '../core/texts/Validators';
import { phone } from '../platform/phone';

type Use = (number: string) => Promise<unknown>;

function withNumber(text: string | undefined, use: Use) {
  const number = Validators.getRealPhone(text ?? '');
  if (/^\+?\d+$/.test(number)) {
    use(number).catch(() => Toast.show(t('callNotSupportedYet')));
  } else Toast.show(t('phoneFormatWrong'));
}

export const callSupplier = (number?: string) => withNumber(number, phone.call);
export const writeToSupplier = (number?: string) => withNumber(number, phone.write);

/** A customer's number isn't everybody's. */
function ofCustomer(use: Use) {
  return (number?: string) => {
    if (PermissionSvc.hasPermission(Features.customer.checkPhone)) withNumber(number, use);
    else Toast.show(t('noViewPhoneNumPre'));
  };
}

export const callCustomer = ofCustomer(phone.call);
export const writeToCustomer = ofCustomer(phone.write);
