import { Toast } from '../components/popup/Toast';
import { withLoading } from '../components/popup/withLoading';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { ownedNavigation } from '../duo/ownedNavigation';
import { navigationRef } from '../navigation/navigationRef';
import { PayNoticeSvc } from '../settings/payNotice/PayNoticeSvc';

const later = () => ownedNavigation(navigationRef as never);

/** Opens the shop's wallet, in which each finds what his rights allow. */
export const openWallet = () => later().navigate('WalletManagerScreen');

/** The page of the last payments, for who was chosen to look them up. */
export async function paymentsPage() {
  const { payFlowQry, payFlowQryPreMinutes, shopStaffsList } = await PayNoticeSvc.load();
  const userId = String(stores.commonStore.userId);
  const isChosen = (shopStaffsList ?? []).some(({ staffs }) =>
    staffs?.some(({ id, notifyFlag }) => notifyFlag === 1 && String(id) === userId),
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
  else Toast.show(t('noCheckWalletPre'));
}
