import { DeviceEventEmitter } from 'react-native';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { EventBus } from '../../../core/EventBus';
import { EventTypes } from '../../../core/EventTypes';
import { Features } from '../../../core/Features';
import { t } from '../../../core/i18n';
import { PermissionSvc } from '../../../core/PermissionSvc';
import { SaveKeys } from '../../../core/SaveKeys';
import { stores } from '../../../core/stores';
import { CustomerApiSvc } from '../../../customer/CustomerApiSvc';
import { DwxxChangeEvents } from '../../../customer/DwxxChangeEvents';
import type { BillHistoryRow } from '../BillHistoryRow';

const kinds = {
  recharge: {
    right: Features.customer.chargeCancel,
    send: (id: string, hashKey: string) =>
      CustomerApiSvc.canclePayForRechargeMoney({ id, hashKey }),
    change: DwxxChangeEvents.rechargeBillDidChanged,
  },
  receipt: {
    right: Features.customer.receiveMoney,
    send: (id: string, hashKey: string) =>
      CustomerApiSvc.canclePayForCollectMoney({ jsonParam: { isPend: 0, id, hashKey } }),
    change: DwxxChangeEvents.recieveBillDidChanged,
  },
};

const saveKeys = new SaveKeys();

/** Takes back what a customer paid in, after asking. What was paid by scan goes back from its own page. */
export async function invalidateRecord(kind: keyof typeof kinds, record: BillHistoryRow) {
  const { right, send, change } = kinds[kind];
  if (!PermissionSvc.hasPermissionAndShowMessage(right)) return;
  if (!record.isCurrShopDocuments) {
    Toast.show(t('pleaseSwitchShopToControl'));
    return;
  }
  const isSure = await asyncConfirmAlert({ message: t('isSureCancelBill'), showCancelBtn: true });
  if (!isSure) return;
  const id = String(record.key);
  const { compId } = record;
  try {
    await withLoading(() => saveKeys.save(`${kind} ${id}`, (hashKey) => send(id, hashKey)));
  } catch (error) {
    showError(error);
    return;
  }
  Toast.show(t('billCancelled'));
  EventBus.emit(EventTypes.SYNC_RCBILL);
  DeviceEventEmitter.emit(change);
  if (compId) stores.customerEditorStore?.updateDwxx(compId, 'customer').catch(() => undefined);
}
