import { runInAction } from 'mobx';
import { AppAlert } from '../../../components/popup/AppAlert';
import { withLoading } from '../../../components/popup/withLoading';
import { t } from '../../../core/i18n';
import { stores } from '../../../core/stores';
import type { KZError } from '../../../net/KZError';
import type { ServerResponse } from '../../../net/NetClient';
import { NetErrorType } from '../../../net/NetErrorType';
import { RequestSvc } from '../../../net/RequestSvc';
import { isSaleBill, type PayableBill } from '../PayableBill';
import { StoredPayCodeDialog } from '../stored/StoredPayCodeDialog';
import { askMobile } from './askMobile';

/** The server asks whether goods really come back after so long. */
const RETURN_IS_LATE = -5001;

const DECIDED: string[] = [NetErrorType.BusinessError, NetErrorType.requestSettingError];

/** Whether the bill may have been saved although nobody said so. */
export const isUnclear = ({ type }: Partial<KZError>) =>
  Boolean(type) && !DECIDED.includes(String(type));

const sendCode = (mobile: string) =>
  RequestSvc.startRequest({ apiKey: 'vx-rofa-storedPayCaptcha-send', mobile });

async function save(store: PayableBill, verifyCode?: string): Promise<ServerResponse> {
  try {
    return await withLoading(() => store.save(verifyCode));
  } catch (error) {
    const { errorCode, message } = error as KZError;
    if (errorCode !== RETURN_IS_LATE || !isSaleBill(store)) throw error;
    await new Promise<void>((resolve, reject) => {
      // Whoever declines has read the message already.
      const decline = () => reject(new Error(''));
      AppAlert.alert(
        t('hint'),
        message,
        [
          { text: t('cancel'), onPress: decline },
          { text: t('continue'), onPress: () => resolve() },
        ],
        { onSuppressed: decline },
      );
    });
    runInAction(() => {
      store.backExpireDaysAffirm = true;
    });
    return save(store, verifyCode);
  }
}

/** What the customer agrees to with his code. */
function consentText({ balancePayMoney, storedGiftPayMoney }: { [name: string]: number }) {
  const { curMoneySymbol } = stores.commonStore;
  const principal = `${t('payBalance')}:${curMoneySymbol}${balancePayMoney}`;
  if (!storedGiftPayMoney) return principal;
  return `${principal}/${t('giftDeduction')}:${curMoneySymbol}${storedGiftPayMoney}`;
}

/**
 * Saves the bill, with a code from the customer's phone where his money needs it. Gives nothing when
 * the user leaves the code out.
 */
export async function saveBill(store: PayableBill): Promise<ServerResponse | undefined> {
  if (!store.balancePayShouldCheck || !isSaleBill(store) || !store.customer) return save(store);
  const mobile = store.customer.mobile || (await askMobile(store.customer));
  if (!mobile) return undefined;
  await withLoading(() => sendCode(mobile));

  let response: ServerResponse | undefined;
  let failure: unknown;
  await StoredPayCodeDialog.show({
    mobile,
    subTitle: consentText(store as never),
    onSendVerifyCode: () => sendCode(mobile),
    async onConfirm(code) {
      try {
        response = await save(store, code);
      } catch (error) {
        // Another code won't help when nobody knows what became of this one.
        if (!isUnclear(error as KZError)) throw error;
        failure = error;
      }
    },
  });
  if (failure) throw failure;
  return response;
}
