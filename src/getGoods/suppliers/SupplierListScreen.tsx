import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { SupplierList } from './SupplierList';
import { useListHeight } from './useListHeight';

export function SupplierListScreen({ navigation, route }: ScreenProps) {
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('provider')} />
      <DuoContentSafeAreaView>
        <SupplierList navigation={navigation} listStyle={useListHeight(route.name)} />
      </DuoContentSafeAreaView>
    </Page>
  );
}
