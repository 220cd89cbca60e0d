import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { withLoading } from '../components/popup/withLoading';
import { t } from '../core/i18n';
import type { Json } from '../core/Json';
import { stores } from '../core/stores';
import { walletRights } from '../core/walletRights';
import { HomeSvc } from '../home/HomeSvc';
import { navigationRef } from '../navigation/navigationRef';
import { FinH5Svc, JumpPages } from './FinH5Svc';

const REFUSAL_SECONDS = 1.5;

/** Shows where a payment went: the boss the wallet, others the last payments if they may see them. */
export async function jumpToWallet() {
  if (stores.userStore.isBoss()) {
    const open = async () => {
      const params = { permission: walletRights(), ...(await HomeSvc.walletParams()) };
      await FinH5Svc.getInstance().jumpTo(JumpPages.WALLET, navigationRef, params, true);
    };
    await withLoading(open).catch(showError);
    return;
  }
  const config = await withLoading(HomeSvc.payNotifyConfig).catch(() => undefined);
  const userId = String(stores.commonStore.userId);
  const isChosen = (config?.shopStaffsList ?? []).some(({ staffs }: Json) =>
    staffs?.some(({ id, notifyFlag }: Json) => notifyFlag === 1 && String(id) === userId),
  );
  if (config?.payFlowQry !== 1 || !isChosen) {
    Toast.show(t('noCheckWalletPre'), REFUSAL_SECONDS);
    return;
  }
  const { payFlowQryPreMinutes } = config;
  navigationRef.navigate('OnlinePayFlowScreen', { payFlowQryPreMinutes });
}
