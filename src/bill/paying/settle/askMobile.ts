/*
 * Prompts for a customer's mobile number, saves it through the customer service and hands it to
 * the caller. Faulty input and failed requests are shown while the prompt stays open, so the
 * promise settles on success or cancelling and doesn't reject for them.
 */
import { runInAction } from 'mobx';
import { PromptInputDialog } from '../../../components/popup/PromptInputDialog';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { t } from '../../../core/texts/i18n';
import { Validators } from '../../../core/texts/Validators';
import { CustomerApiSvc } from '../../../customer/CustomerApiSvc';
import { savedNumber } from '../../../customer/savedNumber';
import type { BillCustomer } from '../../editor/BillCustomer';
import { stopping } from '../../refund/withConsent';

const subTitleStyle = { marginTop: 10, fontSize: ScreenScale.fontSize(14) };

/** Asks for the mobile number that a customer hasn't left yet; nothing when the user cancels. */
export function askMobile(customer: BillCustomer): Promise<string | undefined> {
  return new Promise((resolve) => {
    async function take(text: string) {
      try {
        if (Validators.isEmpty(text)) throw new Error(t('phoneNumberCantBeNull'));
        // Converted before the check, so the number that is validated is the very one that is sent
        // and stored.
        const mobile = savedNumber(text);
        if (!Validators.isAnyPhone(mobile)) throw new Error(t('phoneNumberInvalid'));
        await stopping((form) => withLoading(() => CustomerApiSvc.updateMobile(form)))({
          custId: customer.id,
          mobile,
        });
        // Comes after the request, so a failed update leaves the customer as he was.
        runInAction(() => {
          customer.mobile = mobile;
        });
        resolve(mobile);
        return true;
      } catch (error) {
        showError(error);
        // Together with noDismissWhenCheckFail this keeps the prompt open for another try, with
        // the promise still pending.
        return false;
      }
    }
    PromptInputDialog.show({
      title: t('rechargePay'),
      subTitle: t('cantSendAndCheckPN'),
      subTitleStyle,
      hint: t('pleaseInputPhoneNumber'),
      keyboardType: 'numeric',
      isCode: true,
      noDismissWhenCheckFail: true,
      onConfirm: take,
      onCancel: () => resolve(undefined),
    });
  });
}
