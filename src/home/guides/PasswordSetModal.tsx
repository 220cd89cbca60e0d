import { useEffect } from 'react';
import { SlideModal } from '../../components/picker/SlideModal';
import { captureSession } from '../../core/captureSession';
import { RequestSvc } from '../../net/RequestSvc';
import { FaceGuideDialog } from './FaceGuideDialog';
import { PasswordSetView } from './PasswordSetView';
import { showFaceGuideIfNecessary } from './showFaceGuideIfNecessary';

/** Whoever has no password yet sets one; everybody else may be offered to log in without. */
export function PasswordSetModal() {
  useEffect(() => {
    let isOpen = true;
    const isSameSession = captureSession();
    const isCurrent = () => isOpen && isSameSession();

    RequestSvc.checkHasPassword().then(
      ({ data }) => {
        if (!isCurrent()) return;
        const onShowFaceGrideNecessary = () => showFaceGuideIfNecessary(isCurrent);
        if (data?.hasPassword !== false) {
          onShowFaceGrideNecessary();
          return;
        }
        const view = <PasswordSetView onShowFaceGrideNecessary={onShowFaceGrideNecessary} />;
        SlideModal.show(view, { slideModalType: 'bottom', maskClosable: false });
      },
      () => undefined,
    );
    return () => {
      isOpen = false;
      FaceGuideDialog.dismiss();
    };
  }, []);

  return null;
}
