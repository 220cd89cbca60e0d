import { Generals } from '../../core/Generals';
import { t } from '../../core/i18n';
import { PermissionSvc } from '../../core/PermissionSvc';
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
