import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import { memo } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import { writtenMonthOfYear } from '../../core/texts/writtenDay';
import { FittingText } from '../../platform/FittingText';
import { sumText } from '../boughtFigures';
import type { BuyingYearStore, MonthFigures } from './BuyingYearStore';

interface Props {
  store: Pick<BuyingYearStore, 'currentYear' | 'currentMonth' | 'calendarData'>;
  onMonthChange?: (month: string, isYear: boolean) => void;
  onYearChange?: (year: number) => void;
}

const ROWS = [1, 5, 9];
const MONTHS_IN_ROW = [0, 1, 2, 3];

/** A year as a calendar of its months, each with what came in it. */
export const StatMonthView = memo(function StatMonthView(props: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <YearHeader {...props} />
      {ROWS.map((first) => (
        <View key={first} style={styles.row}>
          {MONTHS_IN_ROW.map((step) => (
            <MonthCell key={step} {...props} month={first + step} />
          ))}
        </View>
      ))}
    </View>
  );
});

const YearHeader = observer(function YearHeader({ store, onYearChange }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { currentYear } = store;
  const step = (icon: 'zhediezujian-weizhankai' | 'ic_arrow_10', year: number) => (
    <Touchable
      hitSlop={12}
      accessibilityRole="button"
      accessibilityLabel={String(year)}
      onPress={() => onYearChange?.(year)}
    >
      <IconFont
        name={icon}
        size={16}
        color={colors.qk_secondaryInfoColor}
        style={year < currentYear && styles.former}
      />
    </Touchable>
  );
  return (
    <View style={styles.header}>
      {step('zhediezujian-weizhankai', minus(currentYear, 1))}
      <Text style={styles.year}>{currentYear}</Text>
      {step('ic_arrow_10', plus(currentYear, 1))}
    </View>
  );
});

const hasFigures = ({ billCount, totalCount, totalSum }: MonthFigures = {}) =>
  Boolean(billCount || totalCount || totalSum);

const MonthCell = observer(function MonthCell({
  store,
  month,
  onMonthChange,
}: Props & { month: number }) {
  const { colors, isDark } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const key = DateUtl.formatMonth(`${store.currentYear}-${month}`);
  const figures = store.calendarData.get(key);
  const isCurrent = DateUtl.isCurrMonth(key);
  const plain = colors.qk_secondaryBackgroundColor;
  const today = isDark ? (['#4C1F20', '#4D361F'] as const) : (['#FFDAD6', '#FFECC6'] as const);
  const isChosen = !isCurrent && key === store.currentMonth;
  return (
    <TouchableOpacity
      style={styles.cell}
      accessibilityRole="button"
      onPress={() => onMonthChange?.(key, false)}
    >
      <LinearGradient
        colors={isCurrent ? today : [plain, plain]}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={[styles.month, isChosen && styles.chosen]}
      >
        <Text style={styles.label}>{writtenMonthOfYear(month)}</Text>
        {figures && hasFigures(figures) ? (
          <>
            <Text style={styles.note}>{t('billsOfDay', { count: figures.billCount ?? '' })}</Text>
            <Text style={styles.note}>{piecesText(figures.totalCount ?? '')}</Text>
            <FittingText style={styles.money}>{sumText(figures.totalSum)}</FittingText>
          </>
        ) : null}
      </LinearGradient>
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      margin: 12,
      padding: 8,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      padding: 10,
    },
    // The sign of a closed part points to what follows.
    former: { transform: [{ scaleX: -1 }] },
    year: { ...text.heading, fontWeight: '700' },
    row: { flexDirection: 'row' },
    cell: { flex: 1, padding: 3 },
    month: { minHeight: 92, alignItems: 'center', gap: 3, padding: 6, borderRadius: 8 },
    chosen: { borderWidth: 2 * StyleSheet.hairlineWidth, borderColor: colors.qk_primaryColor },
    label: { ...text.value, fontWeight: '500', textAlign: 'center' },
    note: { ...text.caption, textAlign: 'center', color: colors.qk_secondaryInfoColor },
    money: {
      ...text.caption,
      alignSelf: 'stretch',
      textAlign: 'center',
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
  });
}
