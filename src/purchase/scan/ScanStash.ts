import { isObservableMap, reaction } from 'mobx';
import { AppStorage } from '../../core/AppStorage';
import { captureSession } from '../../core/loading/captureSession';
import { stores } from '../../core/stores';
import { StorageType } from '../../goods/editor/ScanStorageTypes';
import type { BatchImageUpload } from './BatchImageUpload';
import type { ScanStorageStoreV2 } from './ScanStorageStoreV2';
import {
  restoreScanStorageStashValue,
  type StashedMap,
  serializeScanStorageStashValue,
} from './stashValue';

/** Everything that the user has decided, and what became of a bill that was sent. */
const MAPS = [
  'expendSPUs',
  'userCustomEditSPUs',
  'newSpuDto',
  'commonSpuDto',
  'bindLocalSPUs',
  'delSpuMap',
  'mergeSpuMap',
  'coverSpuMap',
  'forceCoverSpuMap',
  'conflictSPUs',

  'useProviderBarCodeSPUMap',
  'supplierProps',
  'preConflictSPUCodes',
  'commonProfit',
  'batchNewPlans',
] as const;
const VALUES = [
  'hashkey',
  'submissionAttempt',
  'convertToOrder',
  'scanPrewData',
  'provider',
  'proDate',
  'isPublic',
  '_favorMoney',
  '_otherCost',
  'currSpuGroupItem',
  'providerHasUserEdit',
  'proDateHasUserEdit',
  'upstreamStateHasUserEdit',
] as const;

/** What counts as work: the rest of a draft comes by itself. */
const EDITS = [
  'userCustomEditSPUs',
  'newSpuDto',
  'commonSpuDto',
  'bindLocalSPUs',
  'delSpuMap',
  'mergeSpuMap',
  'coverSpuMap',
  'commonProfit',
  'batchNewPlans',
] as const;

const SAVED_AFTER_MS = 3000;
const KEPT_MS = 30 * 24 * 60 * 60 * 1000;

export interface ScanDraft {
  convertToOrder: boolean;
  /** Its maps are written as `serializeScanStorageStashValue` does it. */
  data: Pick<ScanStorageStoreV2, 'scanPrewData' | 'submissionAttempt'>;
}

type Stashed = Partial<Record<(typeof MAPS)[number], StashedMap>> &
  Partial<Pick<ScanStorageStoreV2, (typeof VALUES)[number]>> & {
    payAccountVals?: ReadonlyMap<number, number>;
    pictures?: BatchImageUpload['unfinished'];
  };

/** Keeps unfinished work on the device, for this shop and this bill. */
export class ScanStash {
  /** While the user is asked whether he wants a draft back, nothing goes over it. */
  isWaiting = false;
  private isDisabled = false;
  private isSameSession = captureSession();
  /** Also for who goes to another shop while the bill is being stored. */
  private readonly owner = [stores.commonStore.unitId, stores.commonStore.shopId];
  private writing: Promise<unknown> = Promise.resolve();
  private stopWatching?: () => void;

  constructor(private readonly store: ScanStorageStoreV2) {}

  private keyFor(isOrder: boolean) {
    const { storageType, scanResult } = this.store;
    const { owner } = this;
    if (storageType === StorageType.AI) {
      const { type = 'async', id = '', docId = '' } = scanResult;
      return ['ScanStorageAIStorageStash', ...owner, type, id, docId].join('-');
    }
    const { epid, billid, url } = scanResult;
    const bill = billid ? [epid, billid] : [url];
    return ['ScanStorageStash', ...owner, ...bill, isOrder ? 'order' : 'bill'].join('-');
  }

  get stashKey() {
    return this.keyFor(this.store.convertToOrder);
  }

  private genStashData() {
    const { store } = this;
    return serializeScanStorageStashValue({
      ...Object.fromEntries([...MAPS, ...VALUES].map((name) => [name, store[name]])),
      payAccountVals: store.bill.payment.accounts.entered,
      pictures: store.batchImageUpload.unfinished,
    });
  }

  get hasUserEditedStashData() {
    const { store } = this;
    return (
      EDITS.some((name) => store[name].size) ||
      store.bill.payment.accounts.entered.size > 0 ||
      store.batchImageUpload.hasUnfinished ||
      store.providerHasUserEdit ||
      store.proDateHasUserEdit ||
      store.upstreamStateHasUserEdit ||
      store.isPublic ||
      store._favorMoney !== undefined ||
      store._otherCost !== undefined ||
      Boolean(store.currSpuGroupItem) ||
      (store.storageType === StorageType.AI && store.convertToOrder)
    );
  }

  /** From now on changes are kept, some moments after the last one. */
  start() {
    const { store } = this;
    this.stopWatching ??= reaction(
      () => [
        ...[...MAPS, ...VALUES].map((name) => serializedTrace(store[name])),
        store.bill.payment.accounts.entered,
        store.batchImageUpload.hasUnfinished,
      ],
      () => this.stash(),
      { delay: SAVED_AFTER_MS },
    );
  }

  stop() {
    this.stopWatching?.();
    this.stopWatching = undefined;
  }

  private write(work: () => Promise<unknown>) {
    const next = this.writing.then(work);
    this.writing = next.catch(() => undefined);
    return next;
  }

  /** Keeps the draft, or forgets it where there is nothing in it. */
  async stash() {
    const { store, stashKey: key } = this;
    if (this.isDisabled || this.isWaiting || !store.scanPrewData || !this.isSameSession()) return;
    const isPending = store.submission.hasPendingSubmission;
    const isKept = isPending || this.hasUserEditedStashData;
    const data = isKept ? this.genStashData() : undefined;
    try {
      await this.write(async () => {
        if (this.isDisabled) return;
        if (!data) return AppStorage.remove({ key });
        return AppStorage.save({ key, data, expires: isPending ? null : KEPT_MS });
      });
    } catch (error) {
      kzlog(`ScanStorageStoreV2(暂存识图入库草稿失败): ${(error as Error).message}`);
    }
  }

  /** Before a bill goes out; rejects where the device can't keep it. */
  saveAttempt() {
    const { stashKey: key } = this;
    const data = this.genStashData();
    return this.write(() => AppStorage.save({ key, data }));
  }

  /** The drafts of this bill: as a purchase first, then as an order. */
  async loadScanStashDataList(): Promise<ScanDraft[]> {
    const forms = this.store.storageType === StorageType.AI ? [false] : [false, true];
    const found = await Promise.all(
      forms.map(async (convertToOrder) => {
        const data = await AppStorage.load<ScanDraft['data']>({
          key: this.keyFor(convertToOrder),
        }).catch(() => undefined);
        return data?.scanPrewData ? [{ convertToOrder, data }] : [];
      }),
    );
    return found.flat();
  }

  restore({ data }: ScanDraft) {
    const values = restoreScanStorageStashValue(data) as Stashed;
    this.store.takeOver(
      Object.fromEntries(VALUES.map((name) => [name, values[name]])),
      MAPS.map((name) => [this.store[name], values[name] ?? new Map<string, never>()]),
    );
    // How it is paid depends on all of the rest.
    this.store.bill.payment.accounts.takeUp(values.payAccountVals ?? new Map());
    if (values.pictures) this.store.batchImageUpload.resume(values.pictures);
  }

  clearScanStash(convertToOrder: boolean) {
    const key = this.keyFor(convertToOrder);
    return this.write(() => AppStorage.remove({ key })).catch(() => undefined);
  }

  /** What is stored has no draft any more, whatever is still being written. */
  async disableStashAfterCommit() {
    this.isDisabled = true;
    this.stop();
    await Promise.all([this.clearScanStash(false), this.clearScanStash(true)]);
  }
}

/** Reads what a change would change; records are replaced, never changed in place. */
const serializedTrace = (value: unknown) => (isObservableMap(value) ? [...value] : value);
