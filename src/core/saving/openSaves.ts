import { AppStorage } from '../AppStorage';
import { sessionName } from '../loading/captureSession';
import { AppLogger } from '../usage/AppLogger';
import { newHashKey } from './newHashKey';

/** A save that went out, as the device keeps it until its fate is known. */
export interface OpenSave {
  readonly hashKey: string;
  /** What the user is told of it, such as its amount. */
  text?: string;
  /** What a saved record does with it; of these it has one at a time. */
  step?: string;
  /** It was there already. */
  isFormer?: boolean;
}

/** Two presses at once are one save. */
const taking = new Map<string, Promise<OpenSave>>();
/** Nobody finds what is just being settled. */
let settling: Promise<unknown> = Promise.resolve();

const load = (key: string) => AppStorage.load<OpenSave>({ key }).catch(() => undefined);

async function remove(key: string, hashKey: string) {
  // Another save may lie there by now.
  if ((await load(key))?.hashKey === hashKey) await AppStorage.remove({ key });
}

async function takeOrMake(name: string, { text, step }: Partial<OpenSave>) {
  const known = await openSaves.find(name);
  if (known && known.step === step) return { ...known, isFormer: true };
  const made = { hashKey: newHashKey(), text, step };
  await openSaves.keep(name, made);
  return made;
}

/** The saves that nobody has answered yet, by user, shop and what is saved. */
export const openSaves = {
  nameOf: (what: string) => `openSave ${sessionName()} ${what}`,

  find: (name: string) => settling.then(() => load(name)),

  /** The save whose fate is open, or a new one, which is on the device before it goes out. */
  take(name: string, save: Partial<OpenSave>): Promise<OpenSave> {
    const key = `${name} ${save.step}`;
    const running = taking.get(key) ?? takeOrMake(name, save).finally(() => taking.delete(key));
    taking.set(key, running);
    return running;
  },

  /** A device without room for it saves all the same. */
  keep: (name: string, { hashKey, text, step }: OpenSave) =>
    AppStorage.save({ key: name, data: { hashKey, text, step } }).catch((error: Error) =>
      AppLogger.logDefault(`未能记下保存请求:${error.message}`),
    ),

  settle(name: string, hashKey: string) {
    settling = settling.then(() => remove(name, hashKey)).catch(() => undefined);
    return settling;
  },
};
