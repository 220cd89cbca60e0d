import { AppStorage } from '../../core/AppStorage';
import { AppLogger } from '../../core/usage/AppLogger';
import type { BillModel } from './BillModel';
import type { PageDraft } from './EntryPages';
import type { LoadedBill } from './LoadedBill';
import type { PlainStyles } from './styleMap';

export interface DraftOptions {
  /** A remark alone is worth keeping. */
  allowRemarkOnly?: boolean;
}

interface PickedGoods {
  unconfirmedSPUDetails?: PlainStyles;
  unconfimedGiftSPUDetails?: PlainStyles;
  pages?: PageDraft[];
}

/** An unsaved bill as it was kept. */
export interface BillDraft {
  hashKey?: string;
  /** Its form, if that is worth going on with. */
  formCacheData?: LoadedBill;
  /** The same without goods on it, for those that were picked. */
  emptyForm?: LoadedBill;
  /** Goods that were picked, but not put on the bill yet, and `pages` on which others were entered. */
  stashData: PickedGoods;
  /** The saved bill that was being changed. */
  originData?: BillModel;
  /** Asked before it is gone on with, where nobody can expect it. */
  question?: string;
  /** The user has been told what became of it. */
  isTold?: boolean;
}

const originKey = (key: string) => `OriginData-${key}`;
const stashKey = (key: string) => `Stash-${key}`;

async function save(key: string, data: unknown) {
  try {
    await AppStorage.save({ key, data });
  } catch (error) {
    logDraftError(error);
  }
}

const load = <Kept>(key: string) => AppStorage.load<Kept>({ key }).catch(() => undefined);

const filled = (map?: PlainStyles) =>
  map && typeof map === 'object' && Object.keys(map).length ? map : undefined;

function isWorthKeeping(
  form: (LoadedBill & { billDetails?: object[] }) | undefined,
  { allowRemarkOnly }: DraftOptions,
) {
  if (form?.details?.length || form?.billDetails?.length || form?.draftNotes?.sent) return true;
  const { id, compId, rem } = form?.main ?? {};
  // A saved bill from which everything was taken off is changed too.
  if (id || form?.pendId || Number(compId) > 0) return true;
  return Boolean(allowRemarkOnly && typeof rem === 'string' && rem.trim());
}

export function logDraftError(error: unknown) {
  AppLogger.logDefault(`实时保存单据发生错误=>${(error as Error).message}`);
}

/** The key of a bill ends with the time at which it was begun. */
const begunAt = (key: string) => Number(key.split(' ').at(-1)) || 0;

/** What is kept of unsaved bills, so that they survive the end of the application. */
export const billDraft = {
  saveForm: save,
  saveFormText: (key: string, text: string) => AppStorage.saveText(key, text).catch(logDraftError),
  saveOrigin: (key: string, originData: unknown) => save(originKey(key), originData),
  saveStash: (key: string, stash: unknown) => save(stashKey(key), stash),

  async load(key: string, options: DraftOptions = {}): Promise<BillDraft> {
    const [form, stash, originData] = await Promise.all([
      load<LoadedBill>(key),
      load<PickedGoods>(stashKey(key)),
      load<BillModel>(originKey(key)),
    ]);
    const lines = filled(stash?.unconfirmedSPUDetails);
    const gifts = filled(stash?.unconfimedGiftSPUDetails);
    return {
      hashKey: form?.main?.hashKey,
      [isWorthKeeping(form, options) ? 'formCacheData' : 'emptyForm']: form,
      stashData: {
        ...(lines && { unconfirmedSPUDetails: lines }),
        ...(gifts && { unconfimedGiftSPUDetails: gifts }),
        ...(stash?.pages?.length && { pages: stash.pages }),
      },
      originData,
    };
  },

  loadText: async (key: string) => JSON.stringify(await load(key)) ?? '',

  /** The keys that begin so, those of the latest bills first. */
  async keys(prefix: string): Promise<string[]> {
    const keys = await AppStorage.keys(prefix).catch(() => []);
    return keys.sort((a, b) => begunAt(b) - begunAt(a));
  },

  async remove(key: string) {
    await Promise.all(
      [key, originKey(key), stashKey(key)].map((name) => AppStorage.remove({ key: name })),
    );
  },
};
