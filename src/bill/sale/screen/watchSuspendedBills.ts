import { reaction } from 'mobx';
import { userAlert } from '../../../components/popup/userAlert';
import { t } from '../../../core/texts/i18n';
import { BillType } from '../../BillType';
import { PendingBillSvc } from '../../pending/PendingBillSvc';
import { afterPause } from './afterPause';
import type { SaleEditor } from './SaleEditor';

/** Reminds the user of bills that were put aside for the customer of a new one. */
export function watchSuspendedBills(editor: SaleEditor) {
  const { store, navigation } = editor;
  async function remind(custId: number) {
    const isOpen = () =>
      store.type === 'add' &&
      !store.isOrder &&
      !store.SPUDetails.size &&
      store.customer?.id === custId &&
      navigation.isFocused();
    if (!isOpen()) return;
    const { length: num } = await PendingBillSvc.list(BillType.SALE, '', custId);
    if (!num || !isOpen()) return;
    const message = t('pendingOrdersForUnhook', { name: store.customer?.name, num });
    await userAlert({ message, confirmBtnTxt: t('goToUnhook') });
    // Goods may have been scanned while the question was open.
    if (isOpen()) editor.openSuspendedBills(custId);
  }

  const reminder = afterPause(() => {
    const { customer } = store;
    if (customer?.id) remind(customer.id).catch(() => undefined);
  });
  const stop = reaction(() => store.customer?.id, reminder.ask);
  return () => {
    stop();
    reminder.cancel();
  };
}
