import { runInAction } from 'mobx';
import { BillResult } from '../../bill/editor/BillResult';
import { BillQueryApi } from '../../bill/history/BillQueryApi';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { captureSession } from '../../core/loading/captureSession';
import { loadInBackground } from '../../core/loading/loadAgain';
import { newHashKey } from '../../core/saving/newHashKey';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { StorageType } from '../../goods/editor/ScanStorageTypes';
import { ALREADY_SAVED, hasEnded } from '../../net/alreadySaved';
import { isUnclear } from '../../net/isUnclear';
import type { KZError } from '../../net/KZError';
import { operation } from '../../net/operation';
import {
  type FoundBill,
  type FoundBills,
  positiveId,
  queryScanStorageSubmission,
  type SubmissionQuery,
} from './queryScanStorageSubmission';
import type { ScanBillForm } from './ScanBillForm';
import { isBillChanged, ScanStorageApi } from './ScanStorageApi';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import { storedResult } from './storedResult';
import { takeOverPreview } from './takeOverPreview';
import { tellStored } from './tellStored';

/** A bill as it went out. It is kept until somebody knows what became of it. */
export interface SubmissionAttempt extends SubmissionQuery {
  version: 1;
  storageType: StorageType;
  convertToOrder: boolean;
  request: Awaited<ReturnType<ScanBillForm['formData']>> & { consent?: string };
  /** What the page after it shows. */
  result: Partial<BillResult>;
}

interface Stored {
  val: number | string;
  billNo?: string;
}

const findPurchases = operation<FoundBills>('vx-trade-purBill-findBill');
const loadOrder = operation<FoundBill>('vx-rofa-loadPurOrderDetail');

/** Looks up what became of a bill whose answer got lost. */
const getScanStorageResult = (query: SubmissionQuery, isOrder: boolean) =>
  queryScanStorageSubmission(
    query,
    isOrder
      ? { findBills: BillQueryApi.loadPurOrderBills, loadDetails: loadOrder }
      : { findBills: findPurchases, loadDetails: BillQueryApi.loadOrderDetail },
  );

/** Such a refusal has its reasons in its own words. */
const SAYS_ALL = -1100;

/** Stores the bill, once, whatever becomes of the answer. */
export class ScanSubmission {
  /** One press at a time. */
  private isRunning = false;
  private readonly isSameSession = captureSession();
  /** Merged styles that are left out, as somebody has confirmed. */
  private leftOut = '';

  constructor(private readonly store: ScanStorageStoreV2) {}

  /** Something was sent, and nobody knows whether it arrived. Until that is settled the list is closed. */
  get hasPendingSubmission() {
    return Boolean(this.store.submissionAttempt);
  }

  /** Runs one submission; a second press meanwhile does nothing. */
  async runSubmission(task: () => Promise<BillResult | undefined>) {
    if (this.isRunning) return undefined;
    this.isRunning = true;
    try {
      return await task();
    } finally {
      this.isRunning = false;
    }
  }

  /** Merged styles of which somebody said that there are none: are they to be left out? */
  async confirmZeroMergedQuantity() {
    const { leftStyles } = this.store;
    const none = leftStyles.filter(({ isMerged, edit }) => isMerged && edit.mergedQuantity === 0);
    if (!none.length) return true;
    if (leftStyles.every(({ lines }) => !lines.length))
      throw new Error(t('scanStorageAllZeroQuantity'));
    const ids = none.map(({ id }) => id).join();
    if (ids === this.leftOut) return true;
    const isSure = await asyncConfirmAlert({
      message: t('scanStorageZeroQuantityConfirm', { count: none.length }),
      cancelBtnTxt: t('scanStorageReturnToEdit'),
      confirmBtnTxt: t(this.store.goOnText),
      showCancelBtn: true,
    });
    if (isSure) this.leftOut = ids;
    return isSure;
  }

  /** Sends the bill as it stands. A refusal leads back to editing; a lost answer leaves it open. */
  async commit(isPaid: boolean, consent?: string): Promise<BillResult> {
    const { store } = this;
    if (!this.isSameSession()) throw new Error(t('scanStorageRecoveryOwnerChanged'));
    const form = await store.bill.formData(isPaid);
    const request = { ...form, ...(consent && { consent }) };
    const { unitId, shopId } = stores.commonStore;
    const { hashkey: hashKey, proDate, storageType, convertToOrder } = store;
    const attempt: SubmissionAttempt = {
      version: 1,
      unitId,
      shopId,
      hashKey,
      proDate,
      storageType,
      convertToOrder,
      request,
      result: this.resultOf(isPaid),
    };
    runInAction(() => {
      store.submissionAttempt = attempt;
    });
    try {
      await store.stash.saveAttempt();
    } catch {
      this.giveUp();
      throw new Error(t('scanStorageRecoverySaveFailed'));
    }
    return this.send(attempt);
  }

  private async send(attempt: SubmissionAttempt): Promise<BillResult> {
    const { storageType, convertToOrder, request } = attempt;
    const scanned = convertToOrder
      ? ScanStorageApi.commitScanOrderData
      : ScanStorageApi.commitScanData;
    const commit = storageType === StorageType.AI ? ScanStorageApi.commitOrcStorageData : scanned;
    try {
      if (convertToOrder) track('UA_PUR_ORDER', { step: '扫码' });
      const { data } = await commit(request);
      return await this.finishSuccessfulSubmission(data, attempt);
    } catch (error) {
      const { errorCode, extErrorInfo } = error as KZError;
      if (errorCode === ALREADY_SAVED && extErrorInfo?.data?.val) {
        return this.finishSuccessfulSubmission(extErrorInfo.data as Stored, attempt);
      }
      if (isUnclear(error as KZError)) {
        (error as Error).message = [(error as Error).message, t('scanStorageRecoveryHint')].join(
          '\n',
        );
      } else if (errorCode !== undefined) {
        this.giveUp(hasEnded(error as KZError));
        // The device may have missed that an account was stopped.
        loadInBackground(() => stores.accountsStore.refresh());
        if (isBillChanged(error)) await this.readAnew(error as Error);
        await this.store.stash.stash();
        this.dealError(error as KZError);
      }
      throw error;
    }
  }

  /**
   * The server has refused it: nothing of it is there, and the same key serves for the next try, unless it
   * stands for a bill that was saved and cancelled since.
   */
  private giveUp(isKeyUsed = false) {
    runInAction(() => {
      this.store.submissionAttempt = undefined;
      if (isKeyUsed) this.store.hashkey = newHashKey();
    });
  }

  /** The supplier has corrected the bill: the list shows what he sends now, before it is stored. */
  private async readAnew(refusal: Error) {
    try {
      await takeOverPreview(this.store, await this.store.readPreview());
      refusal.message = t('scanBillChanged');
    } catch {
      // The next try is refused as well, and reads it then.
    }
  }

  /** Marks the styles that the server names, and tells what is wrong with them. */
  private dealError(error: KZError) {
    const { store } = this;
    const { data, subCode } = error.extErrorInfo ?? {};
    const faults = data as Record<string, string | { msg: string }[]> | undefined;
    const reasons = new Set<string>();
    runInAction(() => {
      for (const { id, record } of store.leftStyles) {
        const given = faults?.[record.providerStyleCode];
        if (!given) continue;
        const text = Array.isArray(given) ? given.map(({ msg }) => msg).join('\n') : given;
        store.conflictSPUs.set(id, text);
        reasons.add(text);
      }
    });
    if (reasons.size && subCode !== SAYS_ALL) error.message = [...reasons].join('\n');
  }

  /** Settles a bill that was sent before: it is found, or sent again if the user wants that. */
  async recoverSubmission(): Promise<BillResult | undefined> {
    const attempt = this.store.submissionAttempt;
    if (!attempt) return undefined;
    if (!this.isSameSession()) throw new Error(t('scanStorageRecoveryOwnerChanged'));
    const { data } = await withLoading(() => getScanStorageResult(attempt, attempt.convertToOrder));
    if (data.val) return withLoading(() => this.finishSuccessfulSubmission(data, attempt));
    const isWanted = await asyncConfirmAlert({
      title: t('scanStorageRecover'),
      message: t('scanStorageRecoveryRetryHint'),
      cancelBtnTxt: t('scanStorageRecoveryLater'),
      confirmBtnTxt: t('scanStorageRecoveryRetry'),
      showCancelBtn: true,
    });
    return isWanted ? withLoading(() => this.send(attempt)) : undefined;
  }

  private async finishSuccessfulSubmission(stored: Stored, attempt: SubmissionAttempt) {
    const { store } = this;
    const { billNo } = stored;
    const val = positiveId(stored.val);
    if (!val) throw new Error(t('scanStorageRecoveryInvalidResult'));
    await store.stash.disableStashAfterCommit();
    runInAction(() => {
      store.submissionAttempt = undefined;
    });
    if (this.isSameSession()) {
      await tellStored(attempt.convertToOrder);
      if (attempt.storageType === StorageType.AI) {
        EventBus.emit(EventTypes.AI_STORAGE_SUCCESS, { id: store.scanResult.id });
      }
    }
    return Object.assign(new BillResult(), attempt.result, { val, billNo });
  }

  private resultOf(isPaid: boolean) {
    const { bill, provider, proDate, convertToOrder } = this.store;
    const { payment, isReturn, totalNum, totalMoney } = bill;
    return storedResult({
      totalNum,
      totalMoney,
      date: proDate,
      supplier: provider?.name,
      isReturn,
      isOrder: convertToOrder,
      payment,
      isPaid,
    });
  }
}
