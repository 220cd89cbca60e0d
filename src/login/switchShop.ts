import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { stores } from '../core/stores';
import { navigationRef } from '../navigation/navigationRef';
import { returnHome } from '../navigation/returnHome';
import type { KZError } from '../net/KZError';
import { crashReport } from '../platform/crashReport';
import { DemonstrationSvc } from './demonstration/DemonstrationSvc';
import { isLeavingForbidden, stopSessionServices } from './logOut';

interface Place {
  id: number;
  unitId: number;
}

function openFirstPage(isDemonstration: boolean) {
  if (!stores.commonStore.hasIndustry) return navigationRef.navigate('IndustryScreen');
  if (!isDemonstration) return returnHome();
  DemonstrationSvc.shared().shouldShowShortcut = true;
  navigationRef.navigate('ShortcutScreen');
}

/** Takes the whole application to another shop. Whatever fails, the user is in one of the two. */
export async function switchShop({ unitId, id }: Place, isDemonstration = false) {
  if (isLeavingForbidden()) return;
  Toast.loading();
  stopSessionServices();
  try {
    await stores.resetShop(unitId, id);
    Toast.dismiss();
    openFirstPage(isDemonstration);
  } catch (error) {
    kzlog(`-->change shop error: ${(error as KZError).message}`);
    crashReport.captureException(error, { tags: { type: 'change-shop' } });
    Toast.dismiss();
    showError(error);
  }
}
