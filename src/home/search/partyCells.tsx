import { observer } from 'mobx-react-lite';
import { PersonRow } from '../../components/picker/PersonRow';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { PartyPageMode } from '../../customer/PartyPageMode';
import { TargetType } from '../../customer/TargetType';
import type { Customer } from '../../db/tables/Customer';
import type { Provider } from '../../db/tables/Provider';
import { navigationRef } from '../../navigation/navigationRef';
import { useGlobalSearchStore } from './GlobalSearchContext';
import { GlobalSearchType } from './GlobalSearchType';

const joined = (...texts: (string | null)[]) => texts.filter(Boolean).join(' · ');

export const CustomerCell = observer(function CustomerCell({ item }: { item: Customer }) {
  const store = useGlobalSearchStore();
  const { id, userName, mobile, rem, shopId } = item;
  const seesPhone = PermissionSvc.hasPermission(Features.customer.checkPhone);

  function open() {
    store.saveHistory();
    if (stores.commonStore.userParams.rofa_new_cust_front === '1') {
      navigationRef.navigate('CustomerDetailsV2Screen', { custId: id, disableEdit: false });
      return;
    }
    navigationRef.navigate('CustomerDetailsScreen', {
      dwxxId: id,
      targetType: TargetType.customer,
      dwxxSubType: PartyPageMode.detail,
      shopId: shopId || '',
    });
  }

  return (
    <PersonRow
      name={userName}
      description={joined(mobile && !seesPhone ? HIDDEN : mobile, rem)}
      keyword={store.answeredToken(GlobalSearchType.CUSTOMER)}
      onPress={open}
    />
  );
});

export const ProviderCell = observer(function ProviderCell({ item }: { item: Provider }) {
  const store = useGlobalSearchStore();
  const { id, name, telephone, remark } = item;

  function open() {
    store.saveHistory();
    navigationRef.navigate('CustomerDetailScreen', {
      dwxxId: id,
      targetType: TargetType.supplier,
      dwxxSubType: PartyPageMode.detail,
    });
  }

  return (
    <PersonRow
      name={name}
      description={joined(telephone, remark)}
      keyword={store.answeredToken(GlobalSearchType.PROVIDER)}
      onPress={open}
    />
  );
});
