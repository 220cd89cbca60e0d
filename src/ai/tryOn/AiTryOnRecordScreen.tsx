/*
 * Shows one month of try-on records, with a search, a month switch and tabs by status. All state
 * lives in an `AiTryOnRecordStore` made for this screen. A search or another month changes the
 * store and then loads again, whereas a tab only changes which of the loaded cards are shown.
 * Below the bar stands one of three things: the waiting sign, the error with a way to retry, or
 * the list.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { TabsView } from '../../components/filter/TabsView';
import { WaitingSign } from '../../components/list/WaitingSign';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { RECORD_STATUS } from './AiTryOnConstants';
import { AiTryOnRecordStore } from './AiTryOnRecordStore';
import { EmptyView } from './EmptyView';
import { MonthSwitcher } from './MonthSwitcher';
import { RecordCustomerCard } from './RecordCustomerCard';
import { RecordEmptyView } from './RecordEmptyView';
import { RecordErrorView } from './RecordErrorView';
import { RecordStatBanner } from './RecordStatBanner';

/**
 * The titles are text keys, translated only while rendering, so the table holds no language. The
 * keys are the statuses that the store filters by.
 */
const TABS = [
  { key: RECORD_STATUS.ALL, title: 'all' },
  { key: RECORD_STATUS.PURCHASED, title: 'aiTryOnBadgePurchased' },
  { key: RECORD_STATUS.FITTING_ONLY, title: 'aiTryOnNotBought' },
] as const;

/** Who tried on what, and who bought it. */
export const AiTryOnRecordScreen = observer(function AiTryOnRecordScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The function makes the store once, on the first render; without it each render would build a
  // store and throw it away.
  const [store] = useState(() => new AiTryOnRecordStore());
  const { yearMonth, canNext, status, loading, failure, rows, displayCards } = store;
  // The store throws a failure on after keeping it, so it is both shown here at once and left
  // standing in the page. The store never changes, hence neither does `load`, and the effect below
  // runs for the mount alone.
  const load = useCallback(() => store.load().catch(showError), [store]);
  useEffect(() => {
    load();
  }, [load]);

  // The token has to be set before loading, as the store reads it when the request is made.
  function search(text: string) {
    store.setSearchToken(text.trim());
    load();
  }

  // Changes first and loads second, for the same reason. In the latest month `nextMonth` changes
  // nothing, and this would then merely load the same month again.
  const turn = (change: () => void) => () => {
    change();
    load();
  };

  /** Back to the goods that are ticked already, where the user comes from there. */
  const select = () => navigation.navigate('AiTryOnSelectScreen', undefined, { pop: true });

  // Inviting the user to choose goods fits only a month without records. If three customers tried
  // something on but none bought, the tab for purchases is empty while `rows` is not, so it says
  // that nothing was found. A search without results says the same.
  function emptiness() {
    if (rows.length || store.searchToken) return <EmptyView text={t('aiTryOnNoneFound')} />;
    return <RecordEmptyView onGoSelect={select} />;
  }

  // The order counts: the old rows are still in the store while a new month loads, and the sign
  // hides them. The error comes before the list because a failure empties the rows, which would
  // otherwise look like a month without records.
  function content() {
    if (loading) return <WaitingSign />;
    if (failure) return <RecordErrorView error={failure} onRetry={load} />;
    return (
      <FlatList
        data={displayCards}
        keyExtractor={({ custId }, index) => `${custId}_${index}`}
        contentContainerStyle={styles.list}
        keyboardShouldPersistTaps="handled"
        ListHeaderComponent={
          <View style={styles.head}>
            <RecordStatBanner stat={store.stat} />
            {store.warnings.map((warning) => (
              <Text key={warning} style={styles.warning}>
                {warning}
              </Text>
            ))}
          </View>
        }
        ListEmptyComponent={emptiness()}
        renderItem={({ item }) => <RecordCustomerCard card={item} />}
      />
    );
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('aiTryOnRecords')} />
      <DuoContentSafeAreaView>
        <View style={styles.bar}>
          <SearchView hint={t('aiTryOnSearchRecords')} onTextChange={search} />
          <MonthSwitcher
            yearMonth={yearMonth}
            canNext={canNext}
            onPrev={turn(() => store.prevMonth())}
            onNext={turn(() => store.nextMonth())}
          />
          <TabsView
            items={TABS.map(({ key, title }) => ({ key, item: { title: t(title) } }))}
            activeItemIndex={TABS.findIndex(({ key }) => key === status)}
            onTabItemClick={(_index, { key }) => store.setStatus(key)}
          />
        </View>
        {content()}
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * The list stops growing at 800 and is centred, while the bar above keeps the full width.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    bar: { backgroundColor: colors.qk_secondaryBackgroundColor },
    list: { width: '100%', maxWidth: 800, alignSelf: 'center', padding: 12 },
    head: { gap: 12, marginBottom: 12 },
    warning: {
      ...texts(theme).body,
      padding: 12,
      borderRadius: 10,
      color: colors.qk_orangeColor,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
  });
}
