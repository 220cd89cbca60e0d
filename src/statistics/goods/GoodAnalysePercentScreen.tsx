import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FilterButton } from '../../components/filter/FilterButton';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { FirstTimeHint } from '../../components/guide/FirstTimeHint';
import { PieView } from '../../components/picture/PieView';
import { showError } from '../../components/popup/showError';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ReportOpener } from '../ReportScopeStore';
import { reportMoney } from '../reportMoney';
import type { SalesShare } from '../reportRows';
import { ReportRanking } from '../reports/ReportRanking';
import { ReportTopView } from '../reports/ReportTopView';
import { GoodSaleAnalyseOrderMode, GoodStatisticsSaleOrderMode } from '../statisticsConstants';
import { ClassLevelChips } from './ClassLevelChips';
import { GoodPropsClassPercentStore, type GoodPropsPercentStore } from './GoodPropsPercentStore';
import { sharePages } from './sharePages';

interface Params extends ReportOpener {
  /** The page to show first. */
  index?: number;
}

const { byMoney, byNum } = GoodStatisticsSaleOrderMode;
const { bySalesMoney, bySalesNum } = GoodSaleAnalyseOrderMode;

/** How the goods sold divide over classes, colours, sizes, brands and suppliers. */
export const GoodAnalysePercentScreen = observer(function GoodAnalysePercentScreen({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const [pages] = useState(() => sharePages().map((page) => page.begin(route.params)));
  const [tab, setTab] = useState(Math.min(route.params?.index ?? 0, pages.length - 1));
  const store = pages[tab];

  useEffect(() => {
    if (!store.rows.length) store.reload().catch(showError);
  }, [store]);

  /** All pages are about the same days and shops. */
  function follow() {
    for (const page of pages) page.begin(store.opener);
    store.reload().catch(showError);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('salesDistribution')} />
      <DuoContentSafeAreaView>
        <TabsView
          items={pages.map(({ title, property }) => ({ key: property, item: { title } }))}
          activeItemIndex={tab}
          onTabItemClick={setTab}
        />
        <ReportTopView store={store} onChange={follow} />
        <GoodAnalysePercentView key={store.property} store={store} navigation={navigation} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface ViewProps {
  store: GoodPropsPercentStore;
  navigation: ScreenProps['navigation'];
}

const GoodAnalysePercentView = observer(function GoodAnalysePercentView({
  store,
  navigation,
}: ViewProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width } = useLayout();
  const { property, shownFilters, listItems } = store;
  const reload = () => store.reload().catch(showError);

  useEffect(() => {
    shownFilters.load();
  }, [shownFilters]);

  const name = (row: SalesShare) => (
    <Touchable
      role="link"
      hitSlop={8}
      onPress={() => navigation.navigate('GoodSaleAnalyseScreen', store.saleDetailParams(row))}
    >
      <Text style={styles.name} numberOfLines={2}>
        {row.vxCaption?.[property] || t('without')}
      </Text>
    </Touchable>
  );

  const explainedName = (row: SalesShare) =>
    row === listItems[0] ? (
      <FirstTimeHint storageKey="newFeatureGoodsAnalyse" text={t('salesDistributionGuide')} isReady>
        {name(row)}
      </FirstTimeHint>
    ) : (
      name(row)
    );

  return (
    <Page>
      <View style={styles.head}>
        <Text style={styles.title}>{store.getChartText()}</Text>
        <FilterButton
          store={store}
          navigation={navigation}
          onConfigFilterParams={() => store.chooseFilters(reload)}
        />
      </View>
      {store instanceof GoodPropsClassPercentStore ? (
        <ClassLevelChips choice={store.levels} />
      ) : null}
      <View style={styles.pie}>
        <PieView pieData={store.chartsItems} chartWidth={width - 20} isUnknown={!store.sum} />
      </View>
      <ReportRanking
        store={store}
        shown={listItems}
        onRefresh={reload}
        rowHeight={52}
        orderBy={{ key: store.measure, type: store.orderByDesc ? 'desc' : 'asc' }}
        onOrder={(key) => {
          store.updateOrderBy(key === bySalesMoney ? byMoney : byNum);
          reload();
        }}
        subject={{ key: 'name', title: store.title, cell: explainedName }}
        columns={[
          {
            key: bySalesMoney,
            title: t('goodsSalesAmount'),
            isSortable: true,
            cell: (row) => reportMoney(row.actualSalesMoney),
          },
          {
            key: bySalesNum,
            title: t('saleUnitNum'),
            isSortable: true,
            cell: (row) => row.actualSalesNum,
          },
        ]}
      />
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    head: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingLeft: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.title,
    pie: { alignItems: 'center', backgroundColor: colors.qk_secondaryBackgroundColor },
    name: { ...text.body, color: colors.qk_primaryInfoColor },
  });
}
