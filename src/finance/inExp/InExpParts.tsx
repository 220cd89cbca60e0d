import dayjs from 'dayjs';
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { writtenMonth } from '../../core/texts/writtenDay';
import { FittingText } from '../../platform/FittingText';
import { FilterView, type IncomeExpensesStore, type InExpSection } from './IncomeExpensesStore';
import { openMonthPicker } from './openMonthPicker';

interface Props {
  store: IncomeExpensesStore;
  onReload: () => void;
}

/** Turns to another month, and leads to the charts. */
export const MonthBar = observer(function MonthBar(props: Props & { onChart: () => void }) {
  const { store, onReload, onChart } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);

  function turnTo(month: string) {
    store.setDate(month);
    onReload();
  }

  const step = (months: 1 | -1) => (
    <Touchable
      hitSlop={12}
      accessibilityRole="button"
      accessibilityLabel={t(months > 0 ? 'nextMonth' : 'lastMonth')}
      onPress={() =>
        turnTo(DateUtl.monthStr(dayjs(`${store.date}-01`).add(months, 'month').toDate()))
      }
    >
      <IconFont
        name="ic_arrow_10"
        size={14}
        color={colors.qk_secondaryInfoColor}
        style={months < 0 && styles.back}
      />
    </Touchable>
  );

  return (
    <View style={styles.bar}>
      <View style={styles.month}>
        {step(-1)}
        <Touchable
          // The arrows beside it have their own room.
          hitSlop={{ top: 10, bottom: 10 }}
          accessibilityRole="button"
          onPress={() => openMonthPicker(store.date, turnTo)}
        >
          <Text style={styles.monthText}>{writtenMonth(store.date)}</Text>
        </Touchable>
        {step(1)}
      </View>
      <Touchable hitSlop={10} accessibilityRole="button" onPress={onChart}>
        <Text style={styles.link}>{t('chartAction')}</Text>
      </Touchable>
    </View>
  );
});

/** By category and by account. */
export const FilterRow = observer(function FilterRow({ store }: Pick<Props, 'store'>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const choice = (view: 1 | 2, title: string, isChosen: boolean) => (
    <Touchable
      style={styles.filter}
      accessibilityRole="button"
      aria-selected={isChosen}
      aria-pressed={isChosen}
      aria-expanded={store.filterType === view}
      onPress={() => store.setFilterType(view)}
    >
      <FittingText style={[styles.filterText, isChosen && styles.chosen]} numberOfLines={2}>
        {title}
      </FittingText>
      <IconFont
        name="ic_arrow_10_down"
        size={9}
        color={isChosen ? colors.qk_primaryColor : colors.qk_tertiaryInfoColor}
        style={store.filterType === view && styles.up}
      />
    </Touchable>
  );
  return (
    <View style={styles.filters}>
      {choice(FilterView.categories, store.categoryTitle, store.inExpType !== 0)}
      {choice(FilterView.accounts, store.account, Boolean(store.accountItem))}
    </View>
  );
});

/** A day with what all its bills come to. */
export function DayHeader({ day }: { day: InExpSection['header'] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { proDate, inMoney, outMoney } = day;
  return (
    <View style={styles.day}>
      <Text
        style={styles.note}
      >{`${DateUtl.dateText(proDate)} ${DateUtl.getWeekFromDate(proDate)}`}</Text>
      <Text style={styles.note}>
        {[
          inMoney ? `${t('titleIncome')} ${moneyText(inMoney)}` : '',
          outMoney ? `${t('titleExpenses')} ${moneyText(outMoney)}` : '',
        ]
          .filter(Boolean)
          .join('  ')}
      </Text>
    </View>
  );
}

/** What the month came to, and the way to what was voided. */
export const BottomBar = observer(function BottomBar({ store, onReload }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const sum = (title: string, money: number) => (
    <View style={styles.sum}>
      <Text style={styles.note}>{title}</Text>
      <FittingText style={styles.sumValue}>
        {store.isUnknown ? UNKNOWN_SUM : moneyText(money)}
      </FittingText>
    </View>
  );
  return (
    <View style={[styles.bottom, { paddingBottom: bottom }]}>
      <FormSwitchCell
        title={t('showVoidedOnly')}
        value={store.showsVoided}
        onValueChange={() => {
          store.toggleVoided();
          onReload();
        }}
      />
      <View style={styles.sums}>
        {sum(t('titleIncome'), store.totalInMoney)}
        {sum(t('titleExpenses'), store.totalExpMoney)}
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const surface = { backgroundColor: colors.qk_secondaryBackgroundColor };
  return StyleSheet.create({
    bar: {
      ...surface,
      height: 48,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
    },
    month: { flexDirection: 'row', alignItems: 'center', gap: 16 },
    monthText: text.heading,
    back: { transform: [{ rotate: '180deg' }] },
    up: { transform: [{ rotate: '180deg' }] },
    link: text.link,
    filters: {
      ...surface,
      flexDirection: 'row',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    filter: {
      flex: 1,
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 6,
      paddingHorizontal: 12,
    },
    filterText: { ...text.body, flexShrink: 1 },
    chosen: { color: colors.qk_primaryColor },
    day: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'space-between',
      columnGap: 12,
      paddingHorizontal: 16,
      paddingTop: 14,
      paddingBottom: 6,
    },
    note: text.note,
    bottom: {
      ...surface,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    sums: { flexDirection: 'row', paddingBottom: 10, paddingHorizontal: 16, gap: 16 },
    sum: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8 },
    sumValue: { ...text.amount, flexShrink: 1 },
  });
}
