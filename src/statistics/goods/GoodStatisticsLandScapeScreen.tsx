/*
 * Shows a goods or profit table on a turned screen, using the very store of the page that opened
 * it. Sorting and changes of the period therefore act on that shared store and are followed by a
 * reload. The store's class decides between the profit table and the goods ranking, and whether a
 * period or a plain title stands on top. Without a store there is nothing to show, and the screen
 * goes back.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { turnScreen } from '../../platform/turnScreen';
import { ProfitStatStore } from '../profit/ProfitStatStore';
import { PROFIT_COLUMNS } from '../profit/profitGroups';
import type { ProfitRow } from '../reportRows';
import { ReportRanking } from '../reports/ReportRanking';
import { ReportTopView } from '../reports/ReportTopView';
import type { GoodAnalyseStatisticsStore } from './GoodAnalyseStatisticsStore';
import { GoodsRanking } from './GoodsRanking';
import { goodsSubject } from './goodsColumns';

/** A table of goods of the page that opened it: both show the same days. */
export type LandscapeTableSource = GoodAnalyseStatisticsStore | ProfitStatStore;

interface TableProps {
  store: ProfitStatStore;
  navigation: ScreenProps['navigation'];
  onRefresh: () => void;
}

const ProfitTable = observer(function ProfitTable(props: TableProps) {
  const { store, navigation, onRefresh } = props;
  return (
    <ReportRanking
      store={store}
      onRefresh={onRefresh}
      rowHeight={64}
      orderBy={{ key: store.orderBy, type: store.isDesc ? 'desc' : 'asc' }}
      onOrder={(key) => {
        // The order is set before the refresh, so that the reload already asks for it.
        store.setOrderBy(key);
        onRefresh();
      }}
      subject={goodsSubject(navigation)}
      columns={PROFIT_COLUMNS.map(({ key, title }) => ({
        key,
        title: t(title),
        isSortable: store.canSortBy(key),
        // The store turns the value into text, so each column needs no more than its key and
        // title.
        cell: (row: ProfitRow) => store.cellText(row, key),
      }))}
    />
  );
});

/**
 * Profit has a period in every case, the goods store only while it shows sales. The table of
 * unsalable goods gets a title instead of a choice of days.
 */
const hasPeriod = (store: LandscapeTableSource) =>
  store instanceof ProfitStatStore || store.isSales;

/** The whole width of a phone that is turned for a table. Where it can't be turned, the table lies as it is. */
export const GoodStatisticsLandScapeScreen = observer(function GoodStatisticsLandScapeScreen({
  navigation,
  route,
}: ScreenProps<{ store?: LandscapeTableSource; willGoBackHandler?: () => void } | undefined>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { store, willGoBackHandler } = route.params ?? {};

  // Passed as the effect itself, so a function that turnScreen returns is run by React when the
  // screen unmounts.
  useEffect(turnScreen, []);
  // React Navigation fires beforeRemove for the button here as well as for the system's way back,
  // so the opener's handler doesn't depend on how the user leaves. The arrow returns the
  // unsubscribe function, which serves as the effect's cleanup.
  useEffect(
    () => navigation.addListener('beforeRemove', () => willGoBackHandler?.()),
    [navigation, willGoBackHandler],
  );
  // A page that was reloaded has lost the table that it was opened for.
  useEffect(() => {
    if (!store) navigation.goBack();
  }, [store, navigation]);
  // Stands below the effects because React needs the same hooks in each render. Going back is left
  // to the effect above, as navigation must not happen while rendering.
  if (!store) return null;

  // Failures end in showError here, so the tables and the period view can call it without catching
  // anything.
  const reload = () => store.reload().catch(showError);
  return (
    <Page>
      <View style={styles.top}>
        <Touchable
          role="button"
          aria-label={t('back')}
          style={styles.back}
          hitSlop={10}
          onPress={() => navigation.goBack()}
        >
          <IconFont
            name="screen_horiontal2vertical"
            size={20}
            color={colors.qk_tertiaryInfoColor}
          />
        </Touchable>
        <View style={styles.period}>
          {hasPeriod(store) ? (
            <ReportTopView store={store} onChange={reload} />
          ) : (
            <Text style={styles.title}>{t('unsalableTable')}</Text>
          )}
        </View>
      </View>
      {store instanceof ProfitStatStore ? (
        <ProfitTable store={store} navigation={navigation} onRefresh={reload} />
      ) : (
        <GoodsRanking store={store} navigation={navigation} onRefresh={reload} />
      )}
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    top: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    back: { padding: 12 },
    period: { flex: 1 },
    title: { ...texts(theme).title, paddingVertical: 12 },
  });
}
