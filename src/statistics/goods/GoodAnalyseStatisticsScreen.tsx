import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { showError } from '../../components/popup/showError';
import { TipModal } from '../../components/popup/TipModal';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { inUnits } from '../../core/texts/unitText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ReportOpener } from '../ReportScopeStore';
import { reportMoney } from '../reportMoney';
import { CustomDataCard } from '../reports/CustomDataCard';
import { ReportTopView } from '../reports/ReportTopView';
import { GoodAnalyseStatisticsStore, GoodStatisticsType } from './GoodAnalyseStatisticsStore';
import { GoodsRanking } from './GoodsRanking';

const { sales, unsales } = GoodStatisticsType;

/** The goods that sold in some days, and those that lie about, with their figures. */
export const GoodAnalyseStatisticsScreen = observer(function GoodAnalyseStatisticsScreen({
  navigation,
  route,
}: ScreenProps<ReportOpener | undefined>) {
  const [tables] = useState(() =>
    [sales, unsales].map((type) => new GoodAnalyseStatisticsStore(type).begin(route.params)),
  );
  const [tab, setTab] = useState(0);
  const store = tables[tab];

  useEffect(() => {
    if (!store.rows.length) store.reload().catch(showError);
  }, [store]);

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('goodsAnalysisSta')}
        showHintIcon
        hintIconClick={() =>
          TipModal.show({ title: t('explain'), contentText: t('goodsAnalysisTip') })
        }
      />
      <DuoContentSafeAreaView>
        <TabsView
          items={[
            { key: '1', item: { title: t('saleStatistic') } },
            { key: '2', item: { title: t('unsalableTable') } },
          ]}
          activeItemIndex={tab}
          onTabItemClick={(next) => {
            if (next !== tab) tables[next].takeChoices(store);
            setTab(next);
          }}
        />
        <GoodsTable key={store.type} store={store} navigation={navigation} />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface TableProps {
  store: GoodAnalyseStatisticsStore;
  navigation: ScreenProps['navigation'];
}

const GoodsTable = observer(function GoodsTable({ store, navigation }: TableProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const reload = () => store.reload().catch(showError);
  const { totalNum = 0, totalMoney, invNum = 0 } = store.sumItems;
  const unit = stores.goodPropsStore.defUnit;

  useEffect(() => store.refreshShops(), [store]);

  return (
    <Page>
      <View style={styles.top}>
        <View style={styles.period}>
          {store.isSales ? <ReportTopView store={store} onChange={reload} /> : null}
        </View>
        <Touchable
          role="button"
          aria-label={t('turnTable')}
          style={styles.turn}
          hitSlop={8}
          onPress={() => navigation.navigate('GoodStatisticsLandScapeScreen', { store })}
        >
          <IconFont
            name="screen_horiontal2vertical"
            size={20}
            color={colors.qk_secondaryInfoColor}
          />
        </Touchable>
      </View>
      <ListFilters
        store={store}
        navigation={navigation}
        historyKey="GoodAnalyseStatistics"
        hint={t('searchByDressCodeName')}
      />
      {store.isSales ? (
        <CustomDataCard
          isUnknown={!store.sum}
          dataSource={[
            { key: 'num', name: t('saleTotalNum'), value: inUnits(totalNum, unit) },
            { key: 'money', name: t('saleTotalMoney'), value: reportMoney(totalMoney) },
            { key: 'stock', name: t('allStockNum'), value: inUnits(invNum, unit) },
          ]}
        />
      ) : null}
      <GoodsRanking store={store} navigation={navigation} onRefresh={reload} />
    </Page>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    top: {
      flexDirection: 'row',
      alignItems: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    period: { flex: 1 },
    turn: { padding: 12 },
  });
}
