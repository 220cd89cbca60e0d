import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { ClearButton } from '../../components/form/ClearButton';
import { Touchable } from '../../components/form/Touchable';
import { PagedList } from '../../components/list/PagedList';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { DateRangePicker } from '../../statistics/dates/DateRangePicker';
import { giftTexts } from './giftTexts';
import { LabelledValues } from './LabelledValues';
import { ReferrerRankingStore } from './ReferrerRankingStore';
import type { Referrer } from './referralApi';
import { SortBar } from './SortBar';

/** The referrers, the busiest first. */
export const ReferrerRankingScreen = observer(function ReferrerRankingScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new ReferrerRankingStore());
  const reload = () => store.reload().catch(showError);
  const { proDateGte: start, proDateLte: end } = store;

  /** All days, where there is no first one. */
  function showDays(days: { start: string; end: string }) {
    store.updateProDateGte(days.start);
    store.updateProDateLte(days.end);
    reload();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('referrerRanking')} />
      <DuoContentSafeAreaView>
        <View style={styles.top}>
          <SearchBar
            style={styles.search}
            hint={t('searchByName')}
            historyKey="ReferrerRankingScreen"
            value={store.searchToken}
            onChangeText={(text) => store.updateSearchToken(text)}
            onSubmitSearch={reload}
          />
          <View style={styles.dates}>
            <DateRangePicker
              value={start ? { start, end } : undefined}
              triggerStyle={styles.range}
              onOk={showDays}
            />
            {start ? <ClearButton onPress={() => showDays({ start: '', end: '' })} /> : null}
          </View>
        </View>
        <SortBar
          sortOptions={store.sortDataSource}
          sort={store.sort}
          onSortChange={(sort) => {
            store.setSort(sort);
            reload();
          }}
        />
        <PagedList
          store={store}
          ItemSeparatorComponent={undefined}
          renderItem={({ item }) => (
            <ReferrerRow
              referrer={item}
              onPress={() =>
                navigation.navigate('RewardRecordsScreen', { referrerId: item.id, name: item.name })
              }
            />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

function ReferrerRow({ referrer, onPress }: { referrer: Referrer; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable style={styles.card} accessibilityRole="button" onPress={onPress}>
      <Text style={styles.name}>{referrer.name}</Text>
      <LabelledValues values={[[t('referredCount'), referrer.referralsNum]]} />
      <LabelledValues isHighlighted values={[[t('receivedRewards'), giftTexts(referrer)]]} />
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    top: { backgroundColor: colors.qk_secondaryBackgroundColor },
    search: { alignSelf: 'stretch' },
    dates: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      marginHorizontal: 12,
      marginBottom: 8,
    },
    range: { flex: 1 },
    card: {
      marginHorizontal: 10,
      marginTop: 10,
      padding: 14,
      gap: 8,
      borderRadius: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: texts(theme).heading,
  });
}
