import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { AppConfig } from '../../core/AppConfig';
import { tellUnreached } from '../../core/market/tellUnreached';
import { EPayBankType } from '../../core/onlinePay/ePayStates';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { EventName } from '../../core/usage/EventName';
import { OpsNotifySvc } from '../../core/usage/OpsNotifySvc';
import { track } from '../../core/usage/track';
import { ownedNavigation } from '../../duo/ownedNavigation';
import { navigationRef } from '../../navigation/navigationRef';
import { ApplyState } from './OnlinePayApplyStore';

function isAllowed() {
  if (tellUnreached('bank')) return false;
  const mayOpen = PermissionSvc.hasPermission(Features.shop.scanPay);
  if (!mayOpen) Toast.show(t('hasNoPermission'));
  return mayOpen;
}

/** Which page leads on, by the shop's bank and how far its application is. */
async function nextPage(): Promise<[name: string, params?: object] | undefined> {
  const { onlinePayApplyStore } = stores;
  await onlinePayApplyStore.asyncGetServerURL();
  const { isOpen, bankType } = stores.commonStore.onlinePay;
  if (!isOpen || bankType === EPayBankType.CMBC) return ['EPaymentApplyScreen'];
  if (bankType !== EPayBankType.CITIC) return;
  const state = await onlinePayApplyStore.fetchApplyState();
  const isKnown = Object.values<number | undefined>(ApplyState).includes(state);
  return isKnown ? ['OnlinePayApplyScreen', { mode: 2 }] : ['HasBusinessLicenseScreen'];
}

/** Goes on with the shop's way to online payment, from wherever the user is. */
export async function openOnlinePay() {
  if (!isAllowed()) return;
  const navigation = ownedNavigation(navigationRef as never);
  try {
    const page = await withLoading(nextPage);
    if (page) navigation.navigate(...page);
  } catch (error) {
    showError(error);
  }
}

/** First tells what online payment is. */
export function openOnlinePayDesc() {
  if (!isAllowed()) return;
  OpsNotifySvc.push('OPEN_ONLINE_PAY_GUILD');
  navigationRef.navigate('WebScreen', {
    url: `${AppConfig.commonWebDocUrl}openOnlinePayDesc`,
    messageHandler({ eventName }: { eventName?: string }) {
      if (eventName !== 'openOnlinPay') return;
      openOnlinePay();
      track(EventName.INTO_ONLINE_PAY);
    },
  });
}
