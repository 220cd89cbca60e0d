/*
 * Draws a number field between a title and a unit, as one row of a form. The value belongs to the
 * caller, and changes reach it through onChange.
 */
import { StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../components/form/NumberField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  title: string;
  /** Stands behind the number. */
  unit: string;
  value: number;
  editable: boolean;
  /** Throws where the number can't be. */
  onChange: (value: number) => void;
}

/** A whole number within a sentence. */
export function FormInputCell({ title, unit, ...field }: Props) {
  // The rest object carries value, editable and onChange to the field. The title was taken out of
  // it, so it is passed on separately, and the unit stays out of the field.
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.title}>{title}</Text>
      <NumberField {...field} title={title} style={styles.field} onlyInteger />
      <Text style={styles.title}>{unit}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  // Wrapping lets a long title push the field onto the next line instead of squeezing it; the row
  // then grows beyond 48.
  const { colors } = theme;
  return StyleSheet.create({
    row: {
      minHeight: 48,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 16,
      paddingVertical: 6,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: texts(theme).body,
    field: { width: 65 },
  });
}
