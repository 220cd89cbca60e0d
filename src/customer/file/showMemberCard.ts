import { DeviceEventEmitter } from 'react-native';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import type { Json } from '../../core/Json';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import { navigationRef } from '../../navigation/navigationRef';
import { CustomerApiSvc } from '../CustomerApiSvc';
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

/** A customer's card: one of the shop can be taken from him, one of the mall goes to somebody else. */
export function showMemberCard(custId: number, { vipId, cardNo, omcFlag, memberCode }: Json) {
  const isOfMall = Number(omcFlag) === 1;
  const number = isOfMall ? memberCode : cardNo;
  const message = Number(vipId) ? captioned(t('cardNumber'), number || '--') : t('noCardYet');
  const close = { text: t('close') };
  const mayChange = Number(vipId) && PermissionSvc.hasPermission(Features.customer.add);
  const change = isOfMall
    ? {
        text: t('changeBind'),
        onPress: () => navigationRef.push('ChangeBindVipScreen', { custId, vipId: Number(vipId) }),
      }
    : { text: t('stopBind'), onPress: () => unbind(custId, Number(vipId)) };
  AppAlert.alert(t('vipCard'), message, mayChange ? [close, change] : [close]);
}
