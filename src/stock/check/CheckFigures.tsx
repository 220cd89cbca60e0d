import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { figureText } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';

export interface Figures {
  /** Hidden or unknown numbers come as texts. */
  stock: number | string;
  counted: number | string;
  difference: number | string;
}

export const signed = (num: number | string) =>
  typeof num === 'number' && num > 0 ? `+${figureText(num)}` : figureText(num);

/** What there should be, what was found, and how far it is from it. */
export function CheckFigures({ stock, counted, difference }: Figures) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const isCounted = counted !== t('notCounted');
  // What nobody has counted yet isn't missing.
  const isOff = isCounted && typeof difference === 'number' && difference !== 0;
  const color = Number(difference) > 0 ? colors.qk_greenTagColor : colors.qk_redTagColor;
  return (
    <View style={styles.figures}>
      <Text style={styles.title}>
        {`${t('inventory')} `}
        <Text style={styles.num}>{stock}</Text>
      </Text>
      <Text style={styles.title}>
        {isCounted ? `${t('countedPieces')} ` : ''}
        <Text style={[styles.num, styles.counted]}>{counted}</Text>
      </Text>
      <Text style={styles.title}>
        {`${t('profitLoss')} `}
        <Text style={[styles.num, isOff && { color }]}>{signed(difference)}</Text>
      </Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    // Columns, unless a language needs more room.
    figures: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 8, maxWidth: 360 },
    title: { ...text.note, minWidth: '29%' },
    num: text.body,
    counted: { fontWeight: '600', color: theme.colors.qk_primaryInfoColor },
  });
}
