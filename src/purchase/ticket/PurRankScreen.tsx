import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { useReading } from '../../components/list/useReading';
import { type EchartsHandle, EchartsView } from '../../components/picture/EchartsView';
import { type RankingColumn, RankingTable } from '../../components/ranking/RankingTable';
import {
  SolidColors,
  type Theme,
  useTheme,
  withPropsStyles,
} from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { times } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { percentText } from '../../core/texts/figureText';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { PurRankStore, type RankOrder } from './PurRankStore';
import type { RankedSupplier } from './ReceiptSuppSvc';

const PERIODS = [
  { key: 7, title: 'lastSevDays' },
  { key: 30, title: 'lastThirtyDays' },
  { key: 90, title: 'ninetyDays' },
] as const;

const rate = ({ sellThroughRate }: RankedSupplier) =>
  sellThroughRate === '' ? '-' : percentText(NumberUtl.toFixed(times(sellThroughRate, 100), 2));

const COLUMNS: { key: RankOrder; title: TextKey; text: (row: RankedSupplier) => string }[] = [
  { key: 'totalNum', title: 'boughtNum', text: ({ totalNum }) => String(totalNum) },
  { key: 'totalMoney', title: 'boughtMoney', text: ({ totalMoney = 0 }) => moneyText(totalMoney) },
  { key: 'salesNum', title: 'soldPieces', text: ({ salesNum }) => String(salesNum) },
  { key: 'sellThroughRate', title: 'sellThroughRate', text: rate },
];

/** From which suppliers the shop's goods come, and whose goods sell. */
export const PurRankScreen = observer(function PurRankScreen() {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new PurRankStore());
  const { ranked, orderBy, isAscending, seesMoney, days } = store;

  const { emptiness } = useReading(() => store.load(), { subject: `${days} ${orderBy}` });

  const columns = COLUMNS.filter(({ key }) => key !== 'totalMoney' || seesMoney).map(
    ({ key, title, text }): RankingColumn<RankedSupplier, RankOrder> => ({
      key,
      title: t(title),
      isSortable: true,
      cell: (row) => (
        <Text style={[styles.figure, key === orderBy && styles.sorted]}>{text(row)}</Text>
      ),
    }),
  );

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('purchaseRank')} />
      <DuoContentSafeAreaView>
        <TabsView
          items={PERIODS.map(({ key, title }) => ({ key, item: { title: t(title) } }))}
          activeItemIndex={PERIODS.findIndex(({ key }) => key === days)}
          onTabItemClick={(_index, { key }) => store.setDays(key)}
        />
        <Distribution store={store} />
        <RankingTable
          rows={ranked}
          rowKey={({ id }) => String(id)}
          rowHeight={70}
          subject={{
            key: 'suppName',
            title: t('provider'),
            cell: ({ suppName, suppShopName }) => (
              <View style={styles.supplier}>
                {suppName ? (
                  <Text style={styles.name} numberOfLines={2}>
                    {suppName}
                  </Text>
                ) : null}
                {suppShopName ? (
                  <Text style={styles.shop} numberOfLines={1}>
                    {suppShopName}
                  </Text>
                ) : null}
              </View>
            ),
          }}
          columns={columns}
          sort={{ sortField: orderBy, sortOrder: isAscending ? 'asc' : 'desc' }}
          onSortChange={({ sortField, sortOrder }) =>
            store.setOrder(sortField, sortOrder === 'asc')
          }
          emptiness={emptiness}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

/** The parts of the suppliers as a pie; a tap on its measure shows the next one. */
const Distribution = observer(function Distribution({ store }: { store: PurRankStore }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const chart = useRef<EchartsHandle>(null);
  const { pieData: data, currActivePieItem } = store;

  const draw = useCallback(() => {
    const { blue, green, orange, purple, pink, yellow } = SolidColors;
    const label = { color: colors.qk_secondaryInfoColor, formatter: '{b}\n{d}%' };
    const emptyCircleStyle = { color: colors.qk_primaryFillColor };
    const pie = { type: 'pie', radius: ['38%', '62%'], data, label, emptyCircleStyle };
    const color = [blue, green, orange, purple, yellow, pink];
    chart.current?.postMessage(JSON.stringify({ color, series: [pie] }));
  }, [data, colors]);
  useEffect(draw, [draw]);

  return (
    <View style={styles.card}>
      <View style={styles.cardHead}>
        <Text style={styles.cardTitle}>{t('incomingDistribution')}</Text>
        <Touchable
          style={styles.measure}
          hitSlop={10}
          accessibilityRole="button"
          onPress={() => store.changePieData()}
        >
          <Text style={styles.shop}>{t(currActivePieItem.title)}</Text>
          <IconFont name="stockChangeIcon" size={16} color="#999999" />
        </Touchable>
      </View>
      <EchartsView style={styles.chart} webRef={chart} onload={draw} />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      height: 258,
      margin: 10,
      borderRadius: 8,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    cardHead: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 12,
    },
    cardTitle: text.value,
    measure: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    chart: { flex: 1 },
    supplier: { gap: 4 },
    name: { ...text.note, color: colors.qk_primaryInfoColor },
    shop: text.caption,
    figure: text.value,
    sorted: { fontWeight: '600', color: colors.qk_primaryInfoColor },
  });
}
