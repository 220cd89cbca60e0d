import { AppAlert } from '../components/popup/AppAlert';
import { withLoading } from '../components/popup/withLoading';
import { t } from '../core/texts/i18n';
import { navigationRef } from '../navigation/navigationRef';
import { BillPrintSvc } from './BillPrintSvc';
import { PrintManager } from './PrintManager';

/** Shows a sale or a sale order as it would be printed. */
export async function previewSale(id: number, isReturn?: boolean) {
  if (!PrintManager.shared().isPrintV3) {
    AppAlert.alert(t('reminder'), t('pleaseChangeNewPrintMode', { name: t('printByTemplates') }), [
      { text: t('cancel') },
      { text: t('goToSwitch'), onPress: () => navigationRef.navigate('PrintIndexScreen') },
    ]);
    return;
  }
  const reply = await withLoading(() => BillPrintSvc.previewBill(id));
  if (!reply) return;
  const { PrintPreviewPopup } = await import('./PrintPreviewPopup');
  PrintPreviewPopup.show(reply.data.val ?? '', isReturn);
}
