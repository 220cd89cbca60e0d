import { SlideModal } from '../../components/picker/SlideModal';
import { PasswordSvc } from '../../login/PasswordSvc';
import { findFaceGuide } from './findFaceGuide';

/**
 * Whoever has no password yet sets one; everybody else may be offered to log in without. It asks until
 * each home page has its answer, and gives what shows it.
 */
export function createPasswordCheck() {
  let isWanted = true;
  return async () => {
    if (!isWanted) return;
    const isSet = await PasswordSvc.isSet();
    isWanted = false;
    if (isSet !== false) return findFaceGuide();
    const { PasswordSetView } = await import('./PasswordSetView');
    return () => {
      SlideModal.show(<PasswordSetView />, { slideModalType: 'bottom', maskClosable: false });
    };
  };
}
