import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillRecordType } from '../BillRecordType';
import { isExchange } from '../returnTags';
import { RelatedBillList } from './RelatedBillList';
import { type RelatedBill, RelatedBillSvc } from './RelatedBillSvc';

/** Settled at the counter of another system: there is no bill to open. */
const WITHOUT_BILL = 5802;

/** What only pays has a page of its own. */
function paymentOf({ kind, typeId }: RelatedBill) {
  if (kind === 'recharge') return 'RECHARGE';
  return typeId === BillRecordType.CollectionBill ? 'COLLECTMONEY' : undefined;
}

/** All of them are the same customer's. */
function nameOf(bill: RelatedBill, billId: number) {
  if (bill.typeId === WITHOUT_BILL) return undefined;
  if (bill.relBillId === billId) return t(bill.totalMoney < 0 ? 'chargeMoney' : 'takenFromBalance');
  if (bill.kind === 'recharge') return t('recharge');
  if (paymentOf(bill)) return t('salePayment');
  if (isExchange(bill)) return t('exchangeBill');
  return t(Number(bill.backNum) < 0 ? 'returnBill' : 'saleTitle');
}

/** The bills that settled the debt of a sale. */
export function VerifyBillRecordScreen({
  navigation,
  route,
}: ScreenProps<{ billId: number; compId: number }>) {
  const { billId, compId } = route.params;
  return (
    <RelatedBillList
      title={t('settledWith')}
      request={RelatedBillSvc.settlements}
      owner={{ billId, compId }}
      nameOf={(bill) => nameOf(bill, billId)}
      onOpen={(bill) => {
        const { relBillId, typeId } = bill;
        if (typeId === WITHOUT_BILL) return;
        const billType = paymentOf(bill);
        if (billType) navigation.push('PayRecordsDetailV3Screen', { billType, billId: relBillId });
        else navigation.push('SaleBillDetailsV2Screen', { billId: relBillId });
      }}
    />
  );
}
