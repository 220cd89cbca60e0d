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
  const { customer, buyer, storedPayment } = bill;
  if (!customer) return;
  await buyer.renewBalance(customer.id);
  // The till may be at the next sale by now.
  if (bill.storedPayment !== storedPayment) return;
  // Points that couldn't be read aren't spent.
  if (bill.customer?.score !== undefined) bill.scorePayment.fit();
}

/** Works the sale out as its prices and offers are now. The refusal says what it costs: the customer was told another sum. */
async function renewSum(bill: SaleEditorStore, refusal: KZError) {
  const { promotions, prices, totalMoney: former } = bill;
  if (refusal.errorCode === PRICE_HAS_CHANGED) await prices.readAgain();
  await promotions.matchAnew();
  await promotions.settle().catch(() => undefined);
  const money = bill.totalMoney;
  if (money === former) return;
  refusal.message += `\n${t('sumByNewOffers', { former: moneyText(former), money: moneyText(money) })}`;
}

/** Saves or suspends a sale. What it was refused for is read again. */
export async function sendSale(bill: SaleEditorStore, form: SaleForm) {
  const { accounts, tracking, promotions } = bill;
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
    const { type, errorCode } = error as KZError;
    // Refused by the server means that nobody was charged.
    if (type === NetErrorType.BusinessError) {
      runInAction(() => {
        accounts.scanPaySubmitted = false;
      });
      if (errorCode === OFFER_HAS_ENDED || errorCode === PRICE_HAS_CHANGED) {
        await renewSum(bill, error as KZError);
      } else promotions.matchAnew();
      followCustomer(bill);
    }
    if (!isPending) tracking.failSaleTrackingSave(capture, error);
    throw error;
  }
}
