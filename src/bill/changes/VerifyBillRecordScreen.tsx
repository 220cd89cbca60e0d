import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { RelatedBillList } from './RelatedBillList';
import { RelatedBillSvc } from './RelatedBillSvc';

/** Settled at the counter of another system: there is no bill to open. */
const WITHOUT_BILL = 5802;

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
      onOpen={({ relBillId, typeId }) => {
        if (typeId === WITHOUT_BILL) return;
        navigation.push('SaleBillDetailsV2Screen', { billId: relBillId });
      }}
    />
  );
}
