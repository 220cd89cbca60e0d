import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FilterButton } from '../../components/filter/FilterButton';
import { SearchView } from '../../components/filter/SearchView';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { EmptyView } from '../../components/list/EmptyView';
import { UnreadView } from '../../components/list/UnreadView';
import { WaitingSign } from '../../components/list/WaitingSign';
import { PieView } from '../../components/picture/PieView';
import { showError } from '../../components/popup/showError';
import { RankingTable } from '../../components/ranking/RankingTable';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ClassLevelChips } from '../goods/ClassLevelChips';
import { analysisColumns, GoodsAnalysisStore, Type, viewOf } from './GoodsAnalysisStore';
import type { PropertyRow } from './StockSvc';
import { MONEY, stockFigure } from './stockFigure';

interface Props {
  navigation: ScreenProps['navigation'];
}

/** How the shop's goods divide over a property, as a pie and as a table. */
export const GoodsPropertyPage = observer(function GoodsPropertyPage({ navigation }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width } = useLayout();
  const [store] = useState(() => new GoodsAnalysisStore());
  const { currShowType, orderBy, orderByDesc, dataSource, chartDataSource } = store;
  const { field, title } = viewOf(currShowType);
  const reload = () => store.reload().catch(showError);

  useEffect(() => {
    store.reload().catch(showError);
  }, [store]);

  function emptiness() {
    if (store.isLoading) return <WaitingSign />;
    return store.failure ? <UnreadView error={store.failure} onRetry={reload} /> : <EmptyView />;
  }

  return (
    <Page>
      <TabsView
        items={store.tabsOptions}
        activeItemIndex={store.tabsCurrIdx}
        onTabItemClick={(_index, { key }) => {
          if (key === currShowType) return;
          store.showType(key);
          reload();
        }}
      />
      <View style={styles.search}>
        <View style={styles.field}>
          <SearchView
            key={currShowType}
            hint={t(title)}
            onTextChange={(text) => store.setSearchToken(text)}
          />
        </View>
        <FilterButton store={store} navigation={navigation} />
      </View>
      {currShowType === Type.Class ? <ClassLevelChips choice={store.levels} /> : null}
      <View style={styles.pie}>
        <PieView
          pieData={chartDataSource.items}
          chartWidth={width - 20}
          isUnknown={store.isLoading || Boolean(store.failure)}
        />
      </View>
      <RankingTable
        rows={dataSource}
        rowKey={(row) => String(row[field] ?? 0)}
        rowHeight={52}
        sort={{ sortField: orderBy, sortOrder: orderByDesc ? 'desc' : 'asc' }}
        onSortChange={({ sortField }) => store.updateOrderBy(sortField)}
        refreshing={store.isLoading && dataSource.length > 0}
        onRefresh={reload}
        emptiness={emptiness()}
        subject={{
          key: 'title',
          title: t(title),
          width: 120,
          cell: (row) => (
            <Touchable
              role="link"
              hitSlop={8}
              onPress={() => navigation.push('GoodsMutilShopAnalysisScreen', store.shopParams(row))}
            >
              <Text style={styles.name} numberOfLines={2}>
                {store.nameOf(row)}
              </Text>
            </Touchable>
          ),
        }}
        columns={analysisColumns().map((column) => ({
          key: column.sortField,
          title: t(column.title),
          isSortable: true,
          width: MONEY.includes(column.field) ? 112 : 84,
          cell: (row: PropertyRow) => stockFigure(column.field, row[column.field]),
        }))}
      />
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const ground = { backgroundColor: colors.qk_secondaryBackgroundColor };
  return StyleSheet.create({
    search: { flexDirection: 'row', alignItems: 'center', ...ground },
    field: { flex: 1 },
    pie: { alignItems: 'center', ...ground },
    name: { ...texts(theme).body, fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
