import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { captureSession } from '../../core/loading/captureSession';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { CustomerPayStore } from './CustomerPayStore';
import { settlePayment } from './settlePayment';
import { tellRefusedPayment } from './tellRefusedPayment';

interface Page extends Pick<ScreenProps, 'navigation' | 'route'> {
  store: CustomerPayStore;
  /** The page that says what was saved; without one the page before does. */
  success?: string;
  /** Chooses another tier of the shop's rule. */
  reselect?: () => void;
}

/** Saves the form of a page and goes on to its result, or back when the online money didn't come. */
export async function leavePayment({ navigation, route, store, success, reselect }: Page) {
  const isSameSession = captureSession();
  const isOpen = () =>
    isSameSession() && navigation.getState().routes.some(({ key }) => key === route.key);
  try {
    const { data, isPaid } = await settlePayment(store);
    if (!isOpen()) return;
    const { completeHandler, isForBill } = route.params ?? {};
    // A changed bill is read where it was opened.
    if (!isPaid || !success || store.isEdit) navigation.goBack();
    else navigation.replace(success, { data, completeHandler, isForBill });
    completeHandler?.();
    if (success === 'RechageSuccessV2Screen')
      NewbieTaskManager.shared().report('createRechargeBillPay');
  } catch (error) {
    if (isSameSession()) tellRefusedPayment(error, reselect);
  }
}
