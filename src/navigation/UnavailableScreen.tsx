import { EmptyView } from '../components/list/EmptyView';
import { i18n, t } from '../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import { Page } from '../duo/Page';
import type { ScreenProps } from './ScreenProps';

type Props = Pick<ScreenProps, 'navigation'> & Partial<ScreenProps<{ name?: string }>>;

/** Stands for a screen that this version doesn't have, so that no tap leads nowhere. */
export function UnavailableScreen({ navigation, route }: Props) {
  // The drawer's menu has no route.
  const name = route?.params?.name ?? route?.name ?? '';
  const hasOwnHeader = (navigation.getState()?.type as string) !== 'tab';
  return (
    <Page>
      {hasOwnHeader && <NavigationHeaderWithRoute navigation={navigation} />}
      <EmptyView desc={t('screenUnavailable', { name: i18n.t(name) })} />
    </Page>
  );
}
