/*
 * Asks the server for the user's language, keeps a copy on the device under the user's id, and
 * applies the result to screens and requests. If the request fails, the copy stands in.
 */
import { AppStorage } from '../../core/AppStorage';
import { stores } from '../../core/stores';
import { operation } from '../../net/operation';
import { applyDeviceLanguage } from './applyDeviceLanguage';
import { applyLanguage, LOCALES } from './applyLanguage';

const loadParameter = operation<{ val?: string }>('vx-config-param-getParamVal');

async function loadLanguage(ownerId?: number): Promise<string | undefined> {
  const { data } = await loadParameter({
    ownerKind: '13',
    domainKind: 'personal',
    code: 'user_language',
    ownerId,
  });
  return data?.val;
}

/** Switches to the language that the user has chosen, the device's if none; without an answer, to the one known last. */
export async function getCusLanguage() {
  const userId = stores.userStore.user?.userId;
  const key = `userLanguage-${userId}`;
  let language: string | undefined;
  try {
    language = await loadLanguage(userId);
    AppStorage.save({ key, data: language }).catch(() => undefined);
  } catch {
    language = await AppStorage.load<string>({ key }).catch(() => undefined);
  }
  // The user may have changed during the wait, and the answer for one mustn't switch the language
  // of the next.
  if (stores.userStore.user?.userId !== userId) return;
  // A language that LOCALES doesn't have, such as 'fr', changes nothing.
  if (!language) await applyDeviceLanguage();
  else if (Object.hasOwn(LOCALES, language)) await applyLanguage(language);
}
