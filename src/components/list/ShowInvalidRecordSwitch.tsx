/*
 * Draws a title and a tick as one checkbox row. It keeps no state: a press only reports the
 * opposite of `value`, and the tick changes once the parent passes the new value in.
 */
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { Tick } from '../icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  title?: string;
  value?: boolean;
  /**
   * Gets the value asked for, not the present one: true when `value` is false. Without it a press
   * does nothing.
   */
  onValueChanged?: (value: boolean) => void;
}

/** Above a list: whether it shows stopped records too. */
export function ShowInvalidRecordSwitch({ title = '', value = false, onValueChanged }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.row}
      accessibilityRole="checkbox"
      accessibilityLabel={title}
      aria-checked={value}
      onPress={() => onValueChanged?.(!value)}
    >
      <Text style={styles.title}>{title}</Text>
      <Tick isOn={value} />
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    row: {
      height: 44,
      paddingHorizontal: 16,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    title: texts(theme).body,
  });
}
