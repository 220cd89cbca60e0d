import { SlideModal } from '../../components/picker/SlideModal';
import { RequestSvc } from '../../net/RequestSvc';
import { findFaceGuide } from './findFaceGuide';

/**
 * Whoever has no password yet sets one; everybody else may be offered to log in without. It asks once
 * for each home page, and gives what shows the answer.
 */
export function createPasswordCheck() {
  let isWanted = true;
  return async () => {
    if (!isWanted) return;
    isWanted = false;
    const { data } = await RequestSvc.checkHasPassword();
    if (data?.hasPassword !== false) return findFaceGuide();
    const { PasswordSetView } = await import('./PasswordSetView');
    return () => {
      SlideModal.show(<PasswordSetView />, { slideModalType: 'bottom', maskClosable: false });
    };
  };
}
