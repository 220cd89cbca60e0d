import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { TabsView } from '../../components/filter/TabsView';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { times } from '../../core/numbers/DecimalMath';
import { type TextKey, t } from '../../core/texts/i18n';
import { FittingText } from '../../platform/FittingText';
import { PullToRefresh } from '../../platform/PullToRefresh';
import { reportMoney } from '../reportMoney';
import { DateChooseMode } from '../statisticsConstants';
import type { ProfitStatStore } from './ProfitStatStore';
import { marginText } from './profitDimensions';

const COMPARED_TO: Record<DateChooseMode, TextKey | undefined> = {
  [DateChooseMode.day]: 'compared_to_yesterday',
  [DateChooseMode.week]: 'compared_to_last_week',
  [DateChooseMode.month]: 'compared_to_last_month',
  [DateChooseMode.year]: 'compared_to_last_year',
  [DateChooseMode.other]: undefined,
};

export const dateModeTitle = (mode: DateChooseMode) => {
  const key = COMPARED_TO[mode];
  return key ? t(key) : '';
};

/** A change in whole percent; halves go up, below 0 too. */
export const changeText = (fraction: unknown) =>
  `${Math.floor(times(Number(fraction) || 0, 100) + 0.5)}%`;

interface Props {
  store: ProfitStatStore;
  onRefresh: () => void;
}

/** What the business kept: beside the period before, and of what it is made. */
export const OperatingProfit = observer(function OperatingProfit({ store, onRefresh }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { operatingProfitData: data, operatingProfitTypeIndex, dateMode } = store;
  const comparison = dateModeTitle(dateMode);
  const figures: [title: TextKey, value: string, change: unknown][] = [
    ['operating_profit', reportMoney(data?.profit), data?.momRate],
    [
      'operating_profit_margin',
      marginText(data?.grossProfitMargin, data?.profit),
      data?.momGrossProfitMarginRate,
    ],
  ];
  const kinds: TextKey[] = ['income_items', 'expense_items'];

  return (
    <ScrollView
      style={styles.page}
      refreshControl={
        <PullToRefresh
          refreshing={false}
          onRefresh={() => {
            store.refreshShops();
            onRefresh();
          }}
        />
      }
    >
      <View style={styles.sums}>
        {figures.map(([title, value, change]) => (
          <View key={title} style={styles.sum}>
            <Text style={styles.note}>{t(title)}</Text>
            <FittingText style={styles.value}>{data ? value : '--'}</FittingText>
            {comparison && data ? (
              <Text style={styles.note}>{`${comparison} ${changeText(change)}`}</Text>
            ) : null}
          </View>
        ))}
      </View>
      <TabsView
        items={kinds.map((title, key) => ({ key, item: { title: t(title) } }))}
        activeItemIndex={operatingProfitTypeIndex}
        onTabItemClick={(index) => store.setOperatingProfitType(index)}
      />
      {store.operatingProfitItems.map(({ title, value, rate }) => (
        <View key={title} style={styles.item}>
          <View style={styles.line}>
            <Text style={styles.title}>{title}</Text>
            <Text style={styles.figure}>{data ? value : '--'}</Text>
            <Text style={styles.rate}>{data && rate !== undefined ? marginText(rate) : ''}</Text>
          </View>
          <View style={styles.track}>
            <View
              style={[styles.bar, { width: `${Math.min(1, Math.max(0, rate || 0)) * 100}%` }]}
            />
          </View>
        </View>
      ))}
    </ScrollView>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1 },
    sums: {
      flexDirection: 'row',
      marginVertical: 10,
      paddingVertical: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sum: { flex: 1, paddingHorizontal: 16, gap: 4 },
    note: text.caption,
    value: text.heading,
    item: {
      gap: 8,
      paddingHorizontal: 16,
      paddingVertical: 12,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center' },
    title: { ...text.body, flex: 1, color: colors.qk_primaryInfoColor },
    figure: text.value,
    rate: { ...text.caption, width: 72, textAlign: 'right' },
    track: {
      height: 4,
      borderRadius: 2,
      overflow: 'hidden',
      backgroundColor: colors.qk_primaryBackgroundColor,
    },
    bar: { height: 4, backgroundColor: colors.qk_blueColor },
  });
}
