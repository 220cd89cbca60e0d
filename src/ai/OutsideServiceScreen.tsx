import { EmptyView } from '../components/list/EmptyView';
import { type TextKey, t } from '../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import { Page } from '../duo/Page';
import type { ScreenProps } from '../navigation/ScreenProps';

/** Stands for what only a service outside of the shop's system can do. */
export function OutsideServiceScreen({ route }: ScreenProps<{ title: TextKey }>) {
  const name = t(route.params.title);
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={name} />
      <EmptyView desc={t('needsOutsideService', { name })} />
    </Page>
  );
}
