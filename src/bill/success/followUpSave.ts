import { opensHereOnly } from '../../components/picture/opensHereOnly';
import { showError } from '../../components/popup/showError';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { BillType } from '../BillType';
import { billKind } from '../billKinds';
import { ElectronicTicketModal } from './ElectronicTicketModal';
import { makeAnother } from './leaveSavedBill';
import { offerSms } from './offerSms';
import { printAtOnce } from './printAtOnce';
import { printKind, printSavedBill } from './printSavedBill';
import type { SuccessPage } from './SuccessPage';

function wantsTicket({ route, navigation }: SuccessPage) {
  const { type, data } = route.params;
  const hasCustomer = Number(data.customerID) > 0;
  const { enableElectronTicket } = stores.commonStore;
  const isSold = billKind(type).isSold;
  return enableElectronTicket && isSold && hasCustomer && navigation.isFocused();
}

/** Whether the customer was shown how to get the ticket on his phone, which then needs no paper. */
async function showTicket(page: SuccessPage) {
  const { store, navigation } = page;
  const ticket = await store.loadElectronQRCode?.();
  const isOutOfReach = opensHereOnly(ticket?.qrCode);
  if (ticket?.ebUserShopId || isOutOfReach || !navigation.isFocused()) return false;
  ElectronicTicketModal.show({
    qrCode: ticket?.qrCode,
    ...(store.enableBillAgain && { onNextBill: () => makeAnother(page) }),
  });
  return true;
}

/**
 * What follows a save by itself: offers to the shop, the customer's electronic ticket, else paper.
 * It holds nobody up: who has gone on to the next bill gets the paper, but no pop-up over his goods.
 */
export async function followUpSave(page: SuccessPage) {
  const { type, data } = page.route.params;
  if (type === BillType.CHECK) return;
  const isOffered = billKind(type).isSold && data.customerItem?.mobile && (await offerSms(page));
  try {
    if (!isOffered && wantsTicket(page) && (await showTicket(page))) return;
  } catch (error) {
    if (page.navigation.isFocused()) {
      showError(error, t('electronicTicket'));
      return;
    }
  }
  await printAtOnce(printKind(page), () => printSavedBill(page, 'auto'));
}
