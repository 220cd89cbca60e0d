import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { EmptyView } from '../../components/list/EmptyView';
import { useReading } from '../../components/list/useReading';
import { PieView } from '../../components/picture/PieView';
import { TipModal } from '../../components/popup/TipModal';
import { RankIcon } from '../../components/ranking/RankIcon';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { inUnits } from '../../core/texts/unitText';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PullToRefresh } from '../../platform/PullToRefresh';
import { SpuItemCell } from '../profit/subjectCells';
import type { ReportOpener } from '../ReportScopeStore';
import { reportMoney } from '../reportMoney';
import type { RankedGoods } from '../reportRows';
import { CustomDataCard } from '../reports/CustomDataCard';
import { ReportTopView } from '../reports/ReportTopView';
import { SmartTagEntries } from '../tags/SmartTagEntries';
import { GoodAnalyseStore } from './GoodAnalyseStore';

const BEST = 10;

/** Which goods earn the money of some days, by what they are, and which lie about. */
export const GoodAnalyseScreen = observer(function GoodAnalyseScreen({
  navigation,
  route,
}: ScreenProps<ReportOpener | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width } = useLayout();
  const [store] = useState(() => new GoodAnalyseStore().begin(route.params));
  const { read: reload, isReading, isRefreshing, unread } = useReading(() => store.reload());

  // The days from which on goods lie about may have been changed on their own page.
  useEffect(
    () => navigation.addListener('focus', () => store.loadUnsalableData()),
    [navigation, store],
  );

  const { opener: about, selectedShopIds: shopId } = store;
  const openShares = (index: number) =>
    navigation.navigate('GoodAnalysePercentScreen', { ...about, index });

  function openActiveShares() {
    track('UA_DIARY_GOODS_ANALYSE', {
      step: `点击销售分布明细——${store.activeChartItem?.logName ?? ''}`,
    });
    openShares(store.chartActiveIndex);
  }

  const { count, sum } = store.unsalableSum ?? {};
  const figure = (value: unknown, unit: string) =>
    value === undefined ? '--' : inUnits(value, unit);

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('goodsAnalysis')}
        showHintIcon
        hintIconClick={() =>
          TipModal.show({ title: t('explain'), contentText: t('goodsAnalysisTip') })
        }
      />
      <DuoContentSafeAreaView>
        <ReportTopView store={store} onChange={reload} />
        <ScrollView refreshControl={<PullToRefresh refreshing={isRefreshing} onRefresh={reload} />}>
          {unread}
          <Section title={t('salesDistribution')} more={openActiveShares}>
            <TabsView
              items={store.chartItems.map(({ title }) => ({ key: title, item: { title } }))}
              activeItemIndex={store.chartActiveIndex}
              onTabItemClick={(index) => store.setActiveChartItem(index)}
            />
            {store.activeChartItem ? (
              <Touchable
                role="button"
                aria-label={t('detailRecord')}
                style={styles.pie}
                onPress={() => openShares(0)}
              >
                <PieView pieData={store.activeChartItem.rows} chartWidth={width - 20} />
              </Touchable>
            ) : null}
          </Section>
          <SmartTagEntries
            onOpen={(tag) => navigation.navigate('SmartTagScreen', { ...about, ...tag })}
          />
          <Section
            title={t('unsalableGoods')}
            more={() => navigation.navigate('GoodUnsalableAnalyseScreen', { shopId })}
          >
            <CustomDataCard
              dataSource={[
                { key: 'goods', name: t('unsalableGoods'), value: figure(count, t('dress')) },
                {
                  key: 'stock',
                  name: t('allStockNum'),
                  value: figure(sum?.stockNum, stores.goodPropsStore.defUnit),
                },
              ]}
            />
          </Section>
          <Section
            title={t('goodsAnalysisSta')}
            more={() => navigation.navigate('GoodAnalyseStatisticsScreen', about)}
          >
            {store.rows.slice(0, BEST).map((row, index) => (
              <BestRow key={row.tenantSpuId} {...{ row, index, navigation }} />
            ))}
            {store.rows.length || isReading || unread ? null : <EmptyView />}
          </Section>
        </ScrollView>
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface SectionProps {
  title: string;
  more: () => void;
  children: ReactNode;
}

function Section({ title, more, children }: SectionProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.section}>
      <View style={styles.head}>
        <Text style={styles.title}>{title}</Text>
        <Touchable role="link" style={styles.more} hitSlop={10} onPress={more}>
          <Text style={styles.link}>{t('detailRecord')}</Text>
          <IconFont name="ic_arrow_10" size={10} color={colors.qk_primaryColor} />
        </Touchable>
      </View>
      {children}
    </View>
  );
}

interface RowProps extends Pick<ScreenProps, 'navigation'> {
  row: RankedGoods;
  index: number;
}

function BestRow({ row, index, navigation }: RowProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.best}>
      <View style={styles.rank}>
        {index < 3 ? (
          <RankIcon rank={index + 1} size={30} showType="icon" />
        ) : (
          <Text style={styles.figure}>{index + 1}</Text>
        )}
      </View>
      <View style={styles.goods}>
        <SpuItemCell item={row} navigation={navigation} showsPrice />
      </View>
      <View style={styles.numbers}>
        <Text style={styles.money}>{reportMoney(row.totalMoney)}</Text>
        <Text style={styles.note}>
          {t('saleUnitNum')} {row.totalNum} · {t('stockNum')} {row.invNum}
        </Text>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    section: {
      marginTop: 10,
      paddingVertical: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    head: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      paddingBottom: 8,
    },
    title: text.title,
    more: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    link: { ...text.note, color: colors.qk_primaryColor },
    pie: { alignItems: 'center' },
    best: { flexDirection: 'row', alignItems: 'center', paddingVertical: 8, paddingHorizontal: 12 },
    rank: { width: 40, alignItems: 'center' },
    goods: { flex: 1 },
    numbers: { alignItems: 'flex-end', gap: 4 },
    figure: { ...text.body, color: colors.qk_primaryInfoColor },
    money: {
      ...text.label,
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
    note: text.caption,
  });
}
