import { useEffect, useState } from 'react';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { TargetType } from '../TargetType';

/**
 * Customers and suppliers, as far as one may see them. The lists that all pages share show the kind of the
 * open tab, and show it again when the page comes back to the front.
 */
export function usePartyTabs(navigation: ScreenProps['navigation']) {
  const tabs = [
    { key: TargetType.customer, title: t('customers'), right: Features.customer.query },
    { key: TargetType.supplier, title: t('suppliers'), right: Features.provider.query },
  ]
    .filter(({ right }) => PermissionSvc.hasPermission(right))
    .map(({ key, title }) => ({ key, item: { title } }));
  const [index, setIndex] = useState(0);
  const kind = tabs[index]?.key ?? TargetType.customer;

  useEffect(() => {
    const show = () => stores.partyLists.setTargetType(kind);
    show();
    return navigation.addListener('focus', show);
  }, [navigation, kind]);

  return { tabs, kind, index, setIndex };
}
