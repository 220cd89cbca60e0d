import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { RelatedBillList } from './RelatedBillList';
import { RelatedBillSvc } from './RelatedBillSvc';

/** The purchases that delivered an order. */
export function PurchaseOrderHistoryRecordScreen({
  navigation,
  route,
}: ScreenProps<{ key: number }>) {
  return (
    <RelatedBillList
      title={t('relatedBills')}
      request={RelatedBillSvc.purchasesOfOrder}
      owner={{ id: route.params.key }}
      hidesMoney={!PermissionSvc.hasGeneralPermission(Generals.purprice)}
      onOpen={({ id }) => navigation.push('PurchaseDetailsScreen', { billId: id })}
    />
  );
}
