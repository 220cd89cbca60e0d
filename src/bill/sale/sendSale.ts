import { runInAction } from 'mobx';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { AppLogger } from '../../core/usage/AppLogger';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { BillApiSvc } from '../editor/BillApiSvc';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import type { SaleForm } from '../saleForm';
import { OFFER_HAS_ENDED, PRICE_HAS_CHANGED } from '../saveRefusals';
import type { SaleEditorStore } from './SaleEditorStore';

/** Another till may have spent what the customer had: what is left of it pays then. */
async function followCustomer(bill: SaleEditorStore) {
  const { customer, buyer, storedPayment, chosenPayment } = bill;
  if (!customer) return;
  const { isAllStored } = chosenPayment;
  await buyer.renewBalance(customer.id);
  // The till may be at the next sale by now.
  if (bill.storedPayment !== storedPayment) return;
  if (isAllStored) chosenPayment.leaveRestOpen();
  // Points that couldn't be read aren't spent.
  if (bill.customer?.score !== undefined) bill.scorePayment.fit();
}

/** Works a sale out without the offer that has ended. The refusal says what it costs now: the customer was told another sum. */
async function endOffer(bill: SaleEditorStore, refusal: KZError) {
  const { promotions, totalMoney: former } = bill;
  await promotions.matchAnew();
  await promotions.settle().catch(() => undefined);
  const money = bill.totalMoney;
  if (money === former) return;
  refusal.message += `\n${t('sumByNewOffers', { former: moneyText(former), money: moneyText(money) })}`;
}

/** Saves or suspends a sale. What it was refused for is read again. */
export async function sendSale(bill: SaleEditorStore, form: SaleForm) {
  const { accounts, tracking, promotions, prices } = bill;
  const isPending = form.isPend === 1;
  const containsScanPay = !isPending && ScanPayGuard.hasScanPay(form.payways);
  if (containsScanPay) {
    await ScanPayGuard.checkScanPayAvailable(true, false, () => accounts.handleClosedScanPay());
  }
  const capture = tracking.captureSaleTrackingSave(form);
  if (containsScanPay) ScanPayGuard.assertScanPayAvailable();
  runInAction(() => {
    accounts.scanPaySubmitted = containsScanPay;
  });
  try {
    const response = await BillApiSvc.saveSaleBill({ jsonParam: form });
    tracking.completeSaleTrackingSave(capture, isPending);
    AppLogger.logDefault(JSON.stringify(response));
    return response;
  } catch (error) {
    // Refused by the server means that nobody was charged.
    if ((error as KZError).type === NetErrorType.BusinessError) {
      runInAction(() => {
        accounts.scanPaySubmitted = false;
      });
      if (!isPending && (error as KZError).errorCode === OFFER_HAS_ENDED) {
        await endOffer(bill, error as KZError);
      } else promotions.matchAnew();
      if ((error as KZError).errorCode === PRICE_HAS_CHANGED) await prices.readAgain();
      followCustomer(bill);
    }
    if (!isPending) tracking.failSaleTrackingSave(capture, error);
    throw error;
  }
}
