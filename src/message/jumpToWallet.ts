import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { withLoading } from '../components/popup/withLoading';
import { t } from '../core/i18n';
import type { Json } from '../core/Json';
import { stores } from '../core/stores';
import { walletRights } from '../core/walletRights';
import { ownedNavigation } from '../duo/ownedNavigation';
import { HomeSvc } from '../home/HomeSvc';
import { navigationRef } from '../navigation/navigationRef';
import { FinH5Svc, JumpPages } from './FinH5Svc';

const REFUSAL_SECONDS = 1.5;

const later = () => ownedNavigation(navigationRef as never);

/** Opens the shop's wallet, in which each finds what his rights allow. */
export async function openWallet() {
  const open = async () => {
    const params = { permission: walletRights(), ...(await HomeSvc.walletParams()) };
    await FinH5Svc.getInstance().jumpTo(JumpPages.WALLET, later(), params, true);
  };
  await withLoading(open).catch(showError);
}

/** The page of the last payments, for who was chosen to look them up. */
export async function paymentsPage() {
  const { payFlowQry, payFlowQryPreMinutes, shopStaffsList } = await HomeSvc.payNotifyConfig();
  const userId = String(stores.commonStore.userId);
  const isChosen = (shopStaffsList ?? []).some(({ staffs }: Json) =>
    staffs?.some(({ id, notifyFlag }: Json) => notifyFlag === 1 && String(id) === userId),
  );
  const params = { payFlowQryPreMinutes };
  return payFlowQry === 1 && isChosen ? { screen: 'OnlinePayFlowScreen', params } : undefined;
}

/** Shows where a payment went: the boss the wallet, others the last payments if they may see them. */
export async function jumpToWallet() {
  if (stores.userStore.isBoss()) return openWallet();
  const navigation = later();
  const page = await withLoading(paymentsPage).catch(() => undefined);
  if (page) navigation.navigate(page.screen, page.params);
  else Toast.show(t('noCheckWalletPre'), REFUSAL_SECONDS);
}
