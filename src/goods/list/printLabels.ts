import { AppAlert } from '../../components/popup/AppAlert';
import { WayPicker } from '../../components/popup/WayPicker';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { NarrowedGoods } from '../picker/NarrowedGoods';
import { type BoughtLine, labelsOf } from './labelsOf';

/** Leads to labels for goods of one's choice, or for all that a purchase brought. */
export function printLabels(navigation: ScreenProps['navigation'], list: NarrowedGoods) {
  const printGoods = () => navigation.navigate('TagPrintScreen', { list });
  if (!PermissionSvc.hasPermission(Features.purchase.query)) {
    printGoods();
    return;
  }
  const backHandler = (lines: BoughtLine[]) => {
    const labels = labelsOf(lines);
    if (labels.SPUID) navigation.navigate('PrintBarcodeScreen', labels);
    else AppAlert.alert(t('noGoodsBillCantPrint'));
  };
  const printBill = () =>
    navigation.navigate('BillHistoryScreen', {
      store: stores.purchaseHistoryStore,
      noOptionsPermission: true,
      backHandler,
    });
  WayPicker.show({
    title: t('printTags'),
    ways: [
      {
        icon: 'shouye-huopin',
        title: t('printByGoods'),
        note: t('printByGoodsNote'),
        taskStepKey: 'printLabelGoodsCard',
        open: printGoods,
      },
      {
        icon: 'shouye-jinhuo',
        title: t('printByPurchase'),
        note: t('printByPurchaseNote'),
        open: printBill,
      },
    ],
  });
}
