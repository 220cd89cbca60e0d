import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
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

const USUAL_MINUTES = 10;
const RENEW_MS = 15_000;

/** What customers have just paid by scan. */
export function OnlinePayFlowScreen({
  route,
}: ScreenProps<{ payFlowQryPreMinutes?: number } | undefined>) {
  const minutes = Number(route.params?.payFlowQryPreMinutes) || USUAL_MINUTES;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new OnlinePayFlowStore(minutes));

  // Whoever waits for a payment sees it come, and none stays longer than the page says.
  useFocusEffect(
    useCallback(() => {
      const timer = setInterval(() => store.reloadShown().catch(() => undefined), RENEW_MS);
      return () => clearInterval(timer);
    }, [store]),
  );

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
