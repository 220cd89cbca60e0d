import { runInAction } from 'mobx';
import { AppAlert } from '../../components/popup/AppAlert';
import { captureSession } from '../../core/loading/captureSession';
import { ParameterSvc } from '../../core/parameters/ParameterSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { askTwice } from '../../net/askTwice';
import { AccountsTypes } from '../AccountsTypes';
import { isOnline } from './onlineWays';

const CLOSE_CODE = 'rofa_close_scan_pay';

interface ScanAccount {
  chanId: number;
}

interface PayWay {
  tallyType?: number;
}

/** The shop can close scan pay at any moment: whoever takes or gives back money asks here. */
export const ScanPayGuard = {
  get SCAN_PAY_SUBMITTED() {
    return t('scanPaySubmitted');
  },
  get SCAN_PAY_UNAVAILABLE() {
    return t('scanPayUnavailable');
  },
  get SCAN_PAY_UNALLOCATED() {
    return t('scanPayUnallocated');
  },
  get SCAN_REFUND_SUBMITTED() {
    return t('scanRefundSubmitted');
  },
  get SCAN_REFUND_UNAVAILABLE() {
    return t('scanRefundUnavailable');
  },

  /** Whether the account collects by scanning the payer's code. */
  isScanPayAccount(account?: ScanAccount | null) {
    const channel = Number(account?.chanId);
    return channel === AccountsTypes.ONLINE_PAY || channel === AccountsTypes.ONLINE_PAY_MS;
  },

  hasScanPay(payways?: readonly PayWay[] | null) {
    return (payways ?? []).some(isOnline);
  },

  /** Whether `scanPayClosed` is current afterwards. */
  async refreshScanPayStatus() {
    const isSameSession = captureSession();
    try {
      const ownerId = stores.userStore.user?.tenantId ?? '';
      const { data } = await askTwice(() => ParameterSvc.ofTenant({ codes: CLOSE_CODE, ownerId }));
      if (!isSameSession()) return false;
      runInAction(() => {
        stores.commonStore.tenantParams[CLOSE_CODE] = data?.[CLOSE_CODE] === '1' ? '1' : '0';
      });
      return true;
    } catch {
      return false;
    }
  },

  /** Rejects when a bill with a scan payment can't be saved now. */
  async checkScanPayAvailable(containsScanPay: boolean, forRefund = false, onClosed?: () => void) {
    if (!containsScanPay) return;
    const isKnown = await ScanPayGuard.refreshScanPayStatus();
    if (stores.commonStore.scanPayClosed) onClosed?.();
    if (!isKnown) throw new Error(t('scanPayUnknown'));
    ScanPayGuard.assertScanPayAvailable(forRefund);
  },

  assertScanPayAvailable(forRefund = false) {
    if (!stores.commonStore.scanPayClosed) return;
    const { SCAN_REFUND_UNAVAILABLE, SCAN_PAY_UNAVAILABLE } = ScanPayGuard;
    throw new Error(forRefund ? SCAN_REFUND_UNAVAILABLE : SCAN_PAY_UNAVAILABLE);
  },

  /** Tells the user when the online payment of a record can't be given back now. */
  allowScanRecordRefund(containsOnlinePay: boolean) {
    if (!containsOnlinePay || !stores.commonStore.scanPayClosed) return true;
    AppAlert.alert(t('hint'), ScanPayGuard.SCAN_REFUND_UNAVAILABLE);
    return false;
  },

  async checkScanRecordRefund(containsOnlinePay: boolean) {
    if (!containsOnlinePay) return true;
    if (await ScanPayGuard.refreshScanPayStatus()) {
      return ScanPayGuard.allowScanRecordRefund(containsOnlinePay);
    }
    AppAlert.alert(t('hint'), t('scanPayUnknown'));
    return false;
  },
};
