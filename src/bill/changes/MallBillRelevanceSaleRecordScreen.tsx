import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { RelatedBillList } from './RelatedBillList';
import { RelatedBillSvc } from './RelatedBillSvc';

/** The sales that came of an order from the online mall. */
export function MallBillRelevanceSaleRecordScreen({
  navigation,
  route,
}: ScreenProps<{ key: number }>) {
  return (
    <RelatedBillList
      title={t('relatedBills')}
      request={RelatedBillSvc.salesOfMallOrder}
      owner={{ id: route.params.key }}
      onOpen={({ id }) => navigation.push('SaleBillDetailsV2Screen', { billId: id })}
    />
  );
}
