import { AppStorage } from '../../core/AppStorage';
import { captureSession } from '../../core/loading/captureSession';
import { loadInBackground } from '../../core/loading/loadAgain';
import { saveParameter } from '../../core/parameters/saveParameter';
import { stores } from '../../core/stores';
import { applyLanguage } from '../../login/launch/applyLanguage';

/** Keeps the choice for the user, and shows everything in this language once it is kept. */
export async function chooseLanguage(language: string) {
  const isSameSession = captureSession();
  const userId = stores.userStore.user?.userId;
  await saveParameter('user_language', language);
  // What a start without a connection goes by.
  await AppStorage.save({ key: `userLanguage-${userId}`, data: language }).catch(() => undefined);
  if (!isSameSession()) return;
  await applyLanguage(language);
  // They are named when they are loaded.
  stores.quickFuncStore?.loadFavorites();
  loadInBackground(() => stores.commonStore.loadPriceUnit());
}
