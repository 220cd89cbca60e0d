import { useEffect, useState } from 'react';
import { endEditing } from '../../components/form/endEditing';
import { showError } from '../../components/popup/showError';
import { captureSession } from '../../core/loading/captureSession';
import { t } from '../../core/texts/i18n';
import { openScannedBill } from '../../devices/openScannedBill';
import { refuseCode } from '../../devices/refuseCode';
import { useScannedCodes } from '../../devices/useScannedCodes';
import { whyNoBill } from '../../devices/whyNoBill';
import { isDuoNavigatorCapableAtLaunch } from '../../duo/isDuoNavigatorCapableAtLaunch';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { KZError } from '../../net/KZError';
import { isBeingSaved, leaveEndedBill, saveOnce } from '../editor/saveOnce';
import { hasEnded } from '../saveRefusals';
import { BillPayingScreenStore, type PaidBill } from './BillPayingScreenStore';
import { leaveSettledBill, type SuccessParams } from './leaveSettledBill';
import type { PaidOff } from './settle/settleBill';

export interface PaymentParams extends PaidBill, SuccessParams {
  title?: string;
  /** Goes on here with all that was entered on another page. */
  payment?: BillPayingScreenStore;
}

function paymentOf({ navigation, route }: ScreenProps<PaymentParams>) {
  const isFocused = () => navigation.isFocused();
  const payment = route.params.payment ?? new BillPayingScreenStore(route.params, isFocused);
  payment.isFocused = isFocused;
  payment.goBack = () => navigation.goBack();
  return payment;
}

/** The payment behind a page: it is prepared, paid once, and leads on to the result. */
export function useBillPayment({ navigation, route }: ScreenProps<PaymentParams>) {
  const { params } = route;
  const [page] = useState(() => paymentOf({ navigation, route }));

  const [goOn] = useState(() => (bill?: PaidOff, mayMoveOn = () => page.isOpen) => {
    if (bill) leaveSettledBill(bill, { navigation, route }, mayMoveOn);
  });
  const [reload] = useState(() => async () => {
    try {
      goOn(await page.refresh());
    } catch (error) {
      if (!hasEnded(error as KZError)) throw error;
      await leaveEndedBill({ navigation, route, store: params.store }, error as Error);
    }
  });

  useScannedCodes(async (code) => {
    try {
      await endEditing();
      if (await openScannedBill(code)) return;
      if (await page.takeCard(code)) await reload();
      else {
        const isTooLate = isBeingSaved(params.store);
        refuseCode(whyNoBill(code) ?? t(isTooLate ? 'scanAfterSave' : 'scanOnBill'));
      }
    } catch (error) {
      showError(error);
    }
  });

  // The next page has to open also when the network goes with the last answer.
  useEffect(() => {
    import('../success/BillSuccessScreen').catch(() => undefined);
    if (isDuoNavigatorCapableAtLaunch) {
      import('../success/SaleBillSuccessScreen').catch(() => undefined);
    }
  }, []);

  useEffect(() => {
    const isSameSession = captureSession();
    let wasCovered = false;
    const stopBlur = navigation.addListener('blur', () => {
      wasCovered = true;
    });
    const stopFocus = navigation.addListener('focus', () => {
      if (wasCovered) reload();
      wasCovered = false;
    });
    // The bill is read while it is saved: leaving would take its payment away. Also then the editor beneath
    // closes the page where somebody else has changed the bill, and nobody stays who was logged out.
    const stopLeaving = navigation.addListener('beforeRemove', (event) => {
      const { source = route.key } = event.data.action;
      if (page.isBusy && source === route.key && isSameSession()) event.preventDefault();
    });
    reload();
    return () => {
      stopLeaving();
      stopBlur();
      stopFocus();
      const { routes } = navigation.getState();
      const isHandedOn = routes.some((other) => (other.params as PaymentParams)?.payment === page);
      if (!isHandedOn) page.close();
    };
  }, [navigation, page, reload, route.key]);

  async function pay({ change, letsRestOff }: { change?: number; letsRestOff?: boolean } = {}) {
    // Nobody hands out money for a change that can't be saved.
    if (change === undefined && page.needsColleague) {
      page.goBack();
      return;
    }
    const saved = await saveOnce({ navigation, route, store: params.store }, async () => {
      await endEditing();
      if (change !== undefined) params.store.accounts.change = change;
      return page.onPayingConfirm(letsRestOff);
    });
    if (saved) goOn(saved.answer, saved.mayMoveOn);
  }

  return { page, pay, reload };
}
