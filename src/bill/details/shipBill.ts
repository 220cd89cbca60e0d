import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { tellUnreached } from '../../core/market/tellUnreached';
import { plus } from '../../core/numbers/DecimalMath';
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
  const { main, details, billItem } = store;
  if (!main) return;
  if (Number(main.logisFlag) === 1) {
    return navigation.navigate('LogisDetailScreen', { billId: main.id, onChanged: reload });
  }
  if (tellUnreached('express')) return;
  if (main.flag !== 1) return Toast.show(t('billInvalidCannotExpress'));
  if (main.srcType === BillRecordType.SaleReturnBill) {
    return Toast.show(t('returnBillCannotExpress'));
  }
  if (main.isSold === false) return AppAlert.alert(t('unpaidCantBeSent'));
  const sold = details.filter(({ num }) => num > 0);
  const isEmpty = main.returnFlag === NOTHING_LEFT || main.srcType === BillRecordType.PrePayBill;
  const here = billItem?.goodsHere ?? (isEmpty ? [] : sold);
  if (!here.length) return AppAlert.alert(t('billNoExpressableGoods'));
  const { id: billid, compId: dwid, compName: dwname } = main;
  const totalnum = plus(0, ...here.map(({ num }) => num));
  navigation.navigate('LogisShippingConfirmScreen', {
    selected: [{ billid, dwid, dwname, totalnum }],
    onDone: reload,
  });
}
