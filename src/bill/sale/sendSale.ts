import { runInAction } from 'mobx';
import { AppLogger } from '../../core/AppLogger';
import type { Json } from '../../core/Json';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { BillApiSvc } from '../editor/BillApiSvc';
import { ScanPayGuard } from '../payment/ScanPayGuard';
import { PRICE_HAS_CHANGED } from '../saveRefusals';
import type { SaleEditorStore } from './SaleEditorStore';

/** Saves or suspends a sale. What it was refused for is read again. */
export async function sendSale(bill: SaleEditorStore, form: Json) {
  const { accounts, tracking, promotions, prices, buyer } = bill;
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
      promotions.matchAnew();
      if ((error as KZError).errorCode === PRICE_HAS_CHANGED) await prices.readAgain();
      // Another till may have spent what the customer had.
      if (bill.customer) buyer.renewBalance(bill.customer.id);
    }
    if (!isPending) tracking.failSaleTrackingSave(capture, error);
    throw error;
  }
}
