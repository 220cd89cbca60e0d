import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { Touchable } from '../form/Touchable';
import { IconFont } from '../icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  title: string;
  cells: { key: string; title: string }[];
  chosen?: string;
  onChoose: (key: string) => void;
  /** Asks for the cells before (-1) or after (1) these. */
  onTurn: (step: -1 | 1) => void;
}

/** Months or years to choose from, a page at a time. */
export function CellGrid({ title, cells, chosen, onChoose, onTurn }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const arrow = (step: -1 | 1) => (
    <Touchable
      hitSlop={16}
      accessibilityRole="button"
      accessibilityLabel={t(step < 0 ? 'previousYear' : 'nextYear')}
      onPress={() => onTurn(step)}
    >
      <IconFont
        name="ic_arrow_10"
        size={14}
        color={colors.qk_secondaryInfoColor}
        style={step < 0 && styles.back}
      />
    </Touchable>
  );
  return (
    <View style={styles.months}>
      <View style={styles.yearHeader}>
        {arrow(-1)}
        <Text style={styles.year}>{title}</Text>
        {arrow(1)}
      </View>
      <View style={styles.monthGrid}>
        {cells.map((cell) => (
          <TouchableOpacity
            key={cell.key}
            style={styles.month}
            accessibilityRole="button"
            aria-selected={cell.key === chosen}
            aria-pressed={cell.key === chosen}
            onPress={() => onChoose(cell.key)}
          >
            <Text style={[styles.monthText, cell.key === chosen && styles.chosen]}>
              {cell.title}
            </Text>
          </TouchableOpacity>
        ))}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    months: { height: 300, backgroundColor: colors.qk_secondaryBackgroundColor },
    yearHeader: {
      height: 50,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-around',
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
    },
    back: { transform: [{ rotate: '180deg' }] },
    year: text.name,
    monthGrid: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignContent: 'space-evenly' },
    month: { width: '25%', height: 44, alignItems: 'center', justifyContent: 'center' },
    monthText: { ...text.value, textAlign: 'center' },
    chosen: { color: colors.qk_primaryColor, fontWeight: '600' },
  });
}
