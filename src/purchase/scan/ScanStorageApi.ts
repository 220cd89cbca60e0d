import type { KZError } from '../../net/KZError';
import { operation } from '../../net/operation';
import type { LocalGoods } from './ScanConflicts';
import type { Conflict, ScanPreview } from './ScanPreview';

interface Stored {
  val: number;
  billNo?: string;
}

/** A server that makes hundreds of goods takes longer than it does for a bill. */
const PATIENT = { timeout: 60_000 };

export const ScanStorageApi = {
  loadScanPreData: operation<ScanPreview>('vx-rofa-loadScanPreData', PATIENT),
  loadScanOrderPreData: operation<ScanPreview>('vx-rofa-loadScanOrderPreData', PATIENT),
  loadOrcStoragePreData: operation<ScanPreview>('vx-rofa-loadOrcStoragePreData', PATIENT),
  loadAIStoragePreData: operation<ScanPreview>('vx-rofa-loadAItoragePreData', PATIENT),

  /** What stands in the way of styles, by their codes. */
  storagePreCheck: operation<Record<string, Conflict[]>>('vx-rofa-storagePreCheck', PATIENT),
  getBeanByCode: operation<LocalGoods | null>('vx-dres-spu-getBeanByCode'),
  checkCodes: operation<Record<string, { flag: number | string }>>('vx-dres-spu-checkUqInBatch'),

  commitScanData: operation<Stored>('vx-rofa-commitScanData', PATIENT),
  commitScanOrderData: operation<Stored>('vx-rofa-commitScanOrderData', PATIENT),
  commitOrcStorageData: operation<Stored>('vx-rofa-commitOrcStorageData', PATIENT),
};

const BILL_CHANGED = -4008;

/** The supplier has corrected his bill since it was read. */
export const isBillChanged = (error: unknown) =>
  (error as KZError).extErrorInfo?.subCode === BILL_CHANGED;
