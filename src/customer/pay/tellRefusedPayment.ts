import { runInAction } from 'mobx';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { returnHome } from '../../navigation/returnHome';
import type { KZError } from '../../net/KZError';
import { CustomerApiSvc } from '../CustomerApiSvc';

/** The shop's gift rule has changed since the tier was chosen. */
const RECHARGE_RULE_HAS_CHANGE = -5003;
/** Where only tiers can be paid, the older pages can't recharge. */
const FIXED_RECHARGE_SHOULD_USE_NEW_MODE = -5004;

async function turnNewPagesOn() {
  try {
    await withLoading(() => CustomerApiSvc.turnNewPagesOn({ mode: 1 }));
    runInAction(() => {
      stores.commonStore.userParams.rofa_new_cust_front = '1';
    });
    returnHome();
  } catch (error) {
    showError(error);
  }
}

/** Says why a payment wasn't saved, and offers the way out where there is one. */
export function tellRefusedPayment(error: unknown, reselect?: () => void) {
  const { errorCode, message } = error as KZError;
  const ways: Record<number, { text: string; onPress?: () => void }> = {
    [RECHARGE_RULE_HAS_CHANGE]: { text: t('reselect'), onPress: reselect },
    [FIXED_RECHARGE_SHOULD_USE_NEW_MODE]: { text: t('confirm'), onPress: turnNewPagesOn },
  };
  const way = errorCode === undefined ? undefined : ways[errorCode];
  if (!way?.onPress) return showError(error);
  AppAlert.alert(t('reminder'), message, [{ text: t('cancel') }, way]);
}
