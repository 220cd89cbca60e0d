import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillRecordType } from '../BillRecordType';
import { RelatedBillList } from './RelatedBillList';
import { type RelatedBill, RelatedBillSvc } from './RelatedBillSvc';

/** Settled at the counter of another system: there is no bill to open. */
const WITHOUT_BILL = 5802;

/** What only pays has a page of its own. */
function paymentOf({ kind, typeId }: RelatedBill) {
  if (kind === 'recharge') return 'RECHARGE';
  return typeId === BillRecordType.CollectionBill ? 'COLLECTMONEY' : undefined;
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
