import { withLoading } from '../components/popup/withLoading';
import { captureSession } from '../core/loading/captureSession';
import { minus } from '../core/numbers/DecimalMath';
import { t } from '../core/texts/i18n';
import { moneyText } from '../core/texts/moneyText';
import { navigationRef } from '../navigation/navigationRef';
import { purchaseMoneyText } from '../purchase/purchasePrices';
import type { ReceiptParams } from '../purchase/ticket/ElectronDetailStore';
import { TicketApiSvc } from '../purchase/ticket/TicketApiSvc';
import { takeInReceipt } from '../purchase/ticket/takeInReceipt';
import { takeInText } from '../purchase/ticket/takeInText';
import { PushSaleOrderModal } from './PushSaleOrderModal';

/** A wholesaler's new receipt at a glance, over whatever the user is at. */
export async function showNewReceipt(title: string, receipt: ReceiptParams) {
  const isSameSession = captureSession();
  const { data } = await withLoading(() => TicketApiSvc.fetchElectronDetail(receipt));
  if (!isSameSession()) return;
  const { main } = data;
  const { billNo, salesNum, backNum, salesMoney, backMoney = 0 } = main;
  const order = {
    title,
    takeIn: main.doneFlag === 0 ? takeInText(Boolean(backNum) && !salesNum) : undefined,
    figures: [
      { name: t('billNo'), value: billNo },
      { name: t('num'), value: String(minus(salesNum, backNum)) },
      {
        name: t('money'),
        value: purchaseMoneyText(salesMoney, (sold) => moneyText(minus(sold, backMoney))),
      },
    ],
    rows: data.details.map(({ dresName, vxCaption, num }) => [
      dresName,
      vxCaption?.colorId ?? '',
      vxCaption?.sizeId ?? '',
      String(num),
    ]),
  };
  PushSaleOrderModal.show(
    order,
    () => takeInReceipt(navigationRef, { params: receipt, main }),
    () => navigationRef.navigate('ElectronDetail', receipt),
  );
}
