import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import { ownedNavigation } from '../../../duo/ownedNavigation';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { ConsumerToSendCouponsStore } from './ConsumerToSendCouponsStore';

/** Opens what new customers get, for whoever may change it. */
export async function openNewUserCouponsEntry(
  navigation: ScreenProps['navigation'],
  store = new ConsumerToSendCouponsStore(),
) {
  const right = Features.coupons.coupons;
  if (!PermissionSvc.hasPermissionAndShowMessage(right, t('notAutoSendPre'))) return;
  const { navigate } = ownedNavigation(navigation);
  try {
    await withLoading(() => store.fetchGiveCoupsPlan());
  } catch (error) {
    return showError(error);
  }
  navigate('NewUserToSendCoupons', { store, couponsType: 2 });
}
