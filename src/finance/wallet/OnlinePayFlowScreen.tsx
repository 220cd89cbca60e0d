import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { PagedList } from '../../components/list/PagedList';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { OnlinePayFlowStore } from './OnlinePayFlowStore';
import { OnlinePayItemView } from './OnlinePayItemView';
import { useComingPayments } from './useComingPayments';

const USUAL_MINUTES = 10;

/** What customers have just paid by scan. */
export function OnlinePayFlowScreen({
  route,
}: ScreenProps<{ payFlowQryPreMinutes?: number } | undefined>) {
  const minutes = Number(route.params?.payFlowQryPreMinutes) || USUAL_MINUTES;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new OnlinePayFlowStore(minutes));
  // It also takes away what is older than the page says.
  useComingPayments(() => store.reloadShown());
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('scanPayments')} />
      <DuoContentSafeAreaView>
        <Text style={styles.note}>{t('lastMinutes', { minutes })}</Text>
        <PagedList
          store={store}
          keyExtractor={({ key }) => key}
          renderItem={({ item }) => <OnlinePayItemView item={item} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    note: { ...texts(theme).note, padding: 12, textAlign: 'center' },
  });
}
