import { openHelpDoc } from '../../components/guide/openHelpDoc';
import { showError } from '../../components/popup/showError';
import { AppConfig } from '../../core/AppConfig';
import { type JumPages, QkH5Svc } from '../../message/QkH5Svc';
import { navigationRef } from '../../navigation/navigationRef';

type Guide = typeof JumPages.OPEN_L_D_GUIDE | typeof JumPages.OPEN_S_K_GUIDE;

/** Explains an activity on a page of its own, or in the help document on all of them. */
export function openGuide(guide?: Guide) {
  if (!guide) return openHelpDoc(AppConfig.activityDocId);
  QkH5Svc.getInstance().jumpTo(guide, navigationRef).catch(showError);
}
