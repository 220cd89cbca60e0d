import { DeviceEventEmitter } from 'react-native';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { navigationRef } from '../../navigation/navigationRef';
import { CustomerApiSvc } from '../CustomerApiSvc';
import type { CustomerFigures } from '../CustomerFigures';
import { hasCard } from '../card/hasCard';
import { onOpenVIPCard } from '../memberCard/onOpenVIPCard';
import { PartyChangeEvents } from '../PartyChangeEvents';

async function unbind(custId: number, vipId: number) {
  const isSure = await asyncConfirmAlert({
    message: t('stopBindTip'),
    confirmBtnTxt: t('stopBind'),
    showCancelBtn: true,
  });
  if (!isSure) return;
  try {
    await withLoading(() => CustomerApiSvc.unbindVip(custId, vipId));
    EventBus.emit(EventTypes.CHANGE_VIP_BIND);
    DeviceEventEmitter.emit(PartyChangeEvents.customerDidChanged);
    Toast.success(t('stopBindSuccess'));
  } catch (error) {
    showError(error);
  }
}

/**
 * A customer's card: one of the shop can be taken from him, one of the mall goes to somebody else. Who
 * has none takes one by the code of the shop's card. To read, it only tells its number.
 */
export function showMemberCard(custId: number, card: CustomerFigures, isReadOnly = false) {
  const { vipId, cardNo, omcFlag, memberCode } = card;
  const isOfMall = Number(omcFlag) === 1;
  const number = isOfMall ? memberCode : cardNo;
  const close = { text: t('close') };
  if (!hasCard(card)) {
    const offer = { text: t('offerMemberCard'), onPress: () => onOpenVIPCard(navigationRef) };
    const mayOffer = !isReadOnly && PermissionSvc.hasPermission(Features.appMarket.vipCard);
    AppAlert.alert(t('vipCard'), t('noCardYet'), mayOffer ? [close, offer] : [close]);
    return;
  }
  const message = captioned(t('cardNumber'), number || '--');
  // One of plastic stays its holder's.
  const isBound = Number(vipId) > 0;
  const mayChange = isBound && !isReadOnly && PermissionSvc.hasPermission(Features.customer.add);
  const change = isOfMall
    ? {
        text: t('changeBind'),
        onPress: () => navigationRef.push('ChangeBindVipScreen', { custId, vipId: Number(vipId) }),
      }
    : { text: t('stopBind'), onPress: () => unbind(custId, Number(vipId)) };
  AppAlert.alert(t('vipCard'), message, mayChange ? [close, change] : [close]);
}
