import { PopupHost } from '../../components/popup/PopupHost';
import { Preview } from '../PrintPreviewPopup';
import type { CodeTemplate } from './GoodsCodeTagPrintStore';

/** Shows a template's label so large that its code can be scanned. */
export const QRCodePopUp = {
  show({ name, picture }: CodeTemplate) {
    PopupHost.show(<Preview svg={picture} title={name} />, { maskClosable: true });
  },
};
