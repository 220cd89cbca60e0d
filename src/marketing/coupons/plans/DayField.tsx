import { StyleSheet, Text, View } from 'react-native';
import { NumberField } from '../../../components/form/NumberField';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';

interface Props {
  title: string;
  /** What stands before and behind the number. */
  before: string;
  after: string;
  value: string;
  most: number;
  editable: boolean;
  /** Says why a number can't be taken. */
  fault: string;
  onChange: (days: number) => void;
}

/** The day of a rule, as a number within a sentence. */
export function DayField({ title, before, after, value, most, editable, fault, onChange }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  function take(days: number) {
    if (days < 1 || days > most) throw new Error(fault);
    onChange(days);
  }
  return (
    <View style={styles.row}>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.text}>{before}</Text>
      <NumberField
        style={styles.field}
        title={title}
        value={value ? Number(value) : undefined}
        onlyInteger
        editable={editable}
        onChange={take}
      />
      <Text style={styles.text}>{after}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 50,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingLeft: 16,
      paddingRight: 16,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.value, flex: 1 },
    text: text.body,
    field: { width: 65, height: 30 },
  });
}
