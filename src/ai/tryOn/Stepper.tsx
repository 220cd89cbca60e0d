import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  value: number;
  onChange: (value: number) => void;
  /** The colour of "+". */
  primary: string;
  /** What is counted, for those who don't see the row. */
  title?: string;
}

/** A number of at least 1 between its two buttons. */
export function Stepper({ value, onChange, primary, title = '' }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Touchable
        role="button"
        aria-label={`${title} ${t('oneLess')}`.trim()}
        hitSlop={8}
        style={styles.button}
        onPress={() => onChange(Math.max(1, value - 1))}
      >
        <Text style={styles.sign}>−</Text>
      </Touchable>
      <Text style={styles.value}>{value}</Text>
      <Touchable
        role="button"
        aria-label={`${title} ${t('oneMore')}`.trim()}
        hitSlop={8}
        style={styles.button}
        onPress={() => onChange(value + 1)}
      >
        <Text style={[styles.sign, { color: primary }]}>+</Text>
      </Touchable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center' },
    button: {
      width: 32,
      height: 32,
      borderRadius: 8,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_primaryFillColor,
    },
    sign: { ...text.title, lineHeight: 24 },
    value: { ...text.amount, minWidth: 44, textAlign: 'center' },
  });
}
