import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/i18n';
import { BillRecordType } from '../BillRecordType';
import type { Navigation } from './copyBill';
import type { SaleBillDetailsV2Store } from './SaleBillDetailsV2Store';

const NOTHING_LEFT = 2;

/** Sends the goods by express, or shows where they are. */
export function shipBill(store: SaleBillDetailsV2Store, navigation: Navigation) {
  const { main, details } = store;
  if (!main) return;
  const reload = () => store.updateBillItem();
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
