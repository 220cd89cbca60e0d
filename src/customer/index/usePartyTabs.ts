import { useEffect, useState } from 'react';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { TargetType } from '../TargetType';

/**
 * Customers and suppliers, as far as one may see them. The lists that all pages share show the kind of the
 * open tab, and show it again when the page comes back to the front. It opens with the wanted `kind`.
 */
export function usePartyTabs({
  navigation,
  route,
}: Pick<ScreenProps<{ kind?: TargetType } | undefined>, 'navigation' | 'route'>) {
  const tabs = [
    { key: TargetType.customer, title: t('customers'), right: Features.customer.query },
    { key: TargetType.supplier, title: t('suppliers'), right: Features.provider.query },
  ]
    .filter(({ right }) => PermissionSvc.hasPermission(right))
    .map(({ key, title }) => ({ key, item: { title } }));
  const wanted = route.params?.kind;
  const [chosen, setChosen] = useState(wanted);
  // A right may be gone since, and the tab with it.
  const index = Math.max(
    tabs.findIndex(({ key }) => key === chosen),
    0,
  );
  const kind = tabs[index]?.key ?? TargetType.customer;

  // biome-ignore lint/correctness/useExhaustiveDependencies: the menu may ask for another one while it is open
  useEffect(() => {
    if (wanted) setChosen(wanted);
  }, [route.params]);

  useEffect(() => {
    const show = () => stores.partyLists.setTargetType(kind);
    show();
    return navigation.addListener('focus', show);
  }, [navigation, kind]);

  return { tabs, kind, index, setIndex: (next: number) => setChosen(tabs[next].key) };
}
