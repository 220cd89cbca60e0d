import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { OpenFilterButton } from '../../components/filter/OpenFilterButton';
import { SearchView } from '../../components/filter/SearchView';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { showError } from '../../components/popup/showError';
import { TipModal } from '../../components/popup/TipModal';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ProfitRow } from '../reportRows';
import { CustomDataCard } from '../reports/CustomDataCard';
import { ReportRanking } from '../reports/ReportRanking';
import { ReportTopView } from '../reports/ReportTopView';
import { OperatingProfit } from './OperatingProfit';
import { ProfitStatStore } from './ProfitStatStore';
import { PROFIT_COLUMNS, PROFIT_GROUPS, QueryBusType, seenGroups } from './profitGroups';
import { subjectCell } from './subjectCells';

type Navigation = ScreenProps['navigation'];

/** What the sales of some days brought, and what was left of all income. */
export const ProfitStatScreen = observer(function ProfitStatScreen({
  navigation,
  route,
}: ScreenProps<{ store?: ProfitStatStore } | undefined>) {
  const [store] = useState(() => route.params?.store ?? new ProfitStatStore());
  const reload = () => store.reload().catch(showError);

  useEffect(() => {
    store.reload().catch(showError);
  }, [store]);

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('profitStatistics')}
        showHintIcon
        hintIconClick={() => {
          const contentText = t(store.profitTypeIndex ? 'operatingProfitTip' : 'profitTip');
          TipModal.show({ title: t('explain'), contentText });
        }}
      />
      <DuoContentSafeAreaView>
        <ReportTopView store={store} onChange={reload} />
        <TabsView
          items={store.profitTypeTabs}
          activeItemIndex={store.profitTypeIndex}
          onTabItemClick={(index) => {
            store.setProfitType(index);
            reload();
          }}
        />
        {store.profitTypeIndex ? (
          <OperatingProfit store={store} onRefresh={reload} />
        ) : (
          <GrossProfit store={store} navigation={navigation} onChange={reload} />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface BodyProps {
  store: ProfitStatStore;
  navigation: Navigation;
  onChange: () => void;
}

const GrossProfit = observer(function GrossProfit({ store, navigation, onChange }: BodyProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const panel = useRef<SlideFilterComponent>(null);
  const [groups] = useState(seenGroups);
  const { queryBusType, orderBy } = store;
  const isFiltered = Object.keys(store.filterParams).length > 0;

  return (
    <Page>
      <CustomDataCard dataSource={store.sumItems} />
      <TabsView
        items={groups.map((key) => ({ key, item: { title: t(PROFIT_GROUPS[key].title) } }))}
        activeItemIndex={Math.max(0, groups.indexOf(queryBusType))}
        onTabItemClick={(_index, { key }) => {
          store.setQueryBusType(key as QueryBusType);
          onChange();
        }}
      />
      <View style={styles.searchRow}>
        {/* Another grouping begins without the text that was searched in the last one. */}
        <View key={queryBusType} style={styles.search}>
          <SearchView
            defaultValue={store.searchToken}
            onTextChange={(text) => {
              store.setSearchToken(text.trim());
              onChange();
            }}
          />
        </View>
        <OpenFilterButton isFiltered={isFiltered} onPress={() => panel.current?.show()} />
        {queryBusType === QueryBusType.goods ? (
          <Touchable
            role="button"
            aria-label={t('turnTable')}
            style={styles.filter}
            hitSlop={8}
            onPress={() => navigation.navigate('GoodStatisticsLandScapeScreen', { store })}
          >
            <IconFont
              name="screen_horiontal2vertical"
              size={18}
              color={colors.qk_secondaryInfoColor}
            />
          </Touchable>
        ) : null}
      </View>
      <SlideFilterComponent
        ref={panel}
        navigation={navigation}
        dataSource={store.filterDataSource}
        onValueChanged={(values) => {
          store.setFilter(values);
          onChange();
        }}
      />
      <ReportRanking
        store={store}
        onRefresh={onChange}
        rowHeight={64}
        orderBy={{ key: orderBy, type: store.isDesc ? 'desc' : 'asc' }}
        onOrder={(key) => {
          store.setOrderBy(key);
          onChange();
        }}
        subject={{
          key: 'subject',
          title: t(PROFIT_GROUPS[queryBusType].title),
          width: 150,
          cell: subjectCell(queryBusType, navigation),
        }}
        columns={PROFIT_COLUMNS.map(({ key, title }) => ({
          key,
          title: t(title),
          isSortable: store.canSortBy(key),
          cell: (row: ProfitRow) => (
            <Text style={[styles.figure, key === orderBy && styles.sorted]}>
              {store.cellText(row, key)}
            </Text>
          ),
        }))}
      />
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    searchRow: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    search: { flex: 1 },
    filter: { flexDirection: 'row', alignItems: 'center', gap: 4, paddingRight: 16 },
    figure: {
      ...text.body,
      color: colors.qk_primaryInfoColor,
      textAlign: 'center',
    },
    sorted: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
