import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import { ownedNavigation } from '../../duo/ownedNavigation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillRecordType } from '../BillRecordType';
import { NOTHING_LEFT } from '../returnTags';
import type { SaleBillDetailsStore } from './SaleBillDetailsStore';

/** Sends the goods by express, or shows where they are. */
export async function shipBill(store: SaleBillDetailsStore, page: ScreenProps['navigation']) {
  const navigation = ownedNavigation(page);
  const reload = () => store.updateBillItem();
  // The parcel may just have been ordered or taken back, here or on another device.
  await withLoading(reload);
  const { main, details } = store;
  if (!main) return;
  if (Number(main.logisFlag) === 1) {
    return navigation.navigate('LogisDetailScreen', { billId: main.id, onChanged: reload });
  }
  if (main.flag !== 1) return Toast.show(t('billInvalidCannotExpress'));
  if (main.srcType === BillRecordType.SaleReturnBill) {
    return Toast.show(t('returnBillCannotExpress'));
  }
  const isEmpty =
    main.returnFlag === NOTHING_LEFT ||
    main.srcType === BillRecordType.PrePayBill ||
    details.every(({ num }) => num < 0);
  if (isEmpty) return AppAlert.alert(t('billNoExpressableGoods'));
  const { id: billid, compId: dwid, compName: dwname, totalNum: totalnum } = main;
  navigation.navigate('LogisShippingConfirmScreen', {
    selected: [{ billid, dwid, dwname, totalnum }],
    onDone: reload,
  });
}
