import { PopupHost } from '../../components/popup/PopupHost';
import type { CodeTemplate } from '../labelTemplates';
import { Preview } from '../PrintPreviewPopup';

/** Shows a template's label so large that its code can be scanned. */
export const QRCodePopUp = {
  show({ name, picture }: CodeTemplate) {
    PopupHost.show(<Preview svg={picture} title={name} />, { maskClosable: true });
  },
};
