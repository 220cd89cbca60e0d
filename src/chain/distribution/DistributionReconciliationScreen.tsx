import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FilterBar } from '../../components/filter/FilterBar';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useDaysUpToToday } from '../dateFilter';
import { DistributionReconciliationStore } from './DistributionReconciliationStore';
import { PickupDetailScreenItem } from './PickupDetailScreenItem';

/** What the goods that other distributors have received come to. */
export const DistributionReconciliationScreen = observer(function DistributionReconciliationScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new DistributionReconciliationStore());

  const reload = () => store.reload().catch(showError);
  useDaysUpToToday(store.date, reload);

  useEffect(() => {
    loadInBackground(() => store.loadShops());
  }, [store]);

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('distributionReconciliation')} />
      <DuoContentSafeAreaView>
        <FilterBar
          items={[store.date, store.shop]}
          filterItemStyle={styles.filter}
          navigation={navigation}
          onUpdateFilterParam={reload}
        />
        <View style={styles.summary}>
          <Text style={styles.summaryTitle}>{t('receivedMoney')}</Text>
          <Text style={styles.summaryValue}>{store.summary}</Text>
        </View>
        <PagedList
          store={store}
          renderItem={({ item }) => <PickupDetailScreenItem item={item} />}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    filter: { maxWidth: 200 },
    summary: {
      minHeight: 48,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 20,
    },
    summaryTitle: text.body,
    summaryValue: text.amount,
  });
}
