import { AppLogger } from '../../core/AppLogger';
import { AppStorage } from '../../core/AppStorage';
import type { Json } from '../../core/Json';

interface Options {
  /** A remark alone is worth keeping. */
  allowRemarkOnly?: boolean;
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

const load = (key: string): Promise<Json> => AppStorage.load({ key }).catch(() => undefined);

const filled = (map: Json) =>
  map && typeof map === 'object' && Object.keys(map).length ? map : undefined;

function isWorthKeeping(form: Json, { allowRemarkOnly }: Options) {
  if (form?.details?.length || form?.billDetails?.length) return true;
  const { compId, rem } = form?.main ?? {};
  if (Number(compId) > 0) return true;
  return Boolean(allowRemarkOnly && typeof rem === 'string' && rem.trim());
}

export function logDraftError(error: unknown) {
  AppLogger.logDefault(`实时保存单据发生错误=>${(error as Error).message}`);
}

/** What is kept of an unsaved bill, so that it survives the end of the application. */
export const billDraft = {
  saveForm: save,
  saveOrigin: (key: string, originData: unknown) => save(originKey(key), originData),
  saveStash: (key: string, stash: unknown) => save(stashKey(key), stash),

  async loadForm(key: string, options: Options): Promise<Json> {
    const form = await load(key);
    return isWorthKeeping(form, options) ? form : undefined;
  },

  loadOrigin: (key: string) => load(originKey(key)),

  async loadStash(key: string): Promise<Json> {
    const stash = await load(stashKey(key));
    const lines = filled(stash?.unconfirmedSPUDetails);
    const gifts = filled(stash?.unconfimedGiftSPUDetails);
    return {
      ...(lines && { unconfirmedSPUDetails: lines }),
      ...(gifts && { unconfimedGiftSPUDetails: gifts }),
    };
  },

  async remove(key: string) {
    await Promise.all(
      [key, originKey(key), stashKey(key)].map((name) => AppStorage.remove({ key: name })),
    );
  },
};
