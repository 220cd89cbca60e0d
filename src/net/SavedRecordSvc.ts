import { operation } from './operation';

/** What a save has made. */
export interface SavedRecord {
  val: number;
  billNo: string;
  ver: number;
  /** 1 for a key that has saved something, whatever the answer was. */
  isSaved?: number;
  /** Somebody has taken back since what was saved, or changed it: then `ver` is the newest. */
  isEnded?: number;
  isChanged?: number;
}

export const SavedRecordSvc = {
  /** The answer to whatever was saved under this key. */
  find: operation<Partial<SavedRecord>>('vx-rofa-findSavedBill', { timeout: 8000 }),
};
