import { StyleSheet, Text, View } from 'react-native';
import { writtenDay } from '../../core/texts/writtenDay';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

const DAY = /^\d{4}-\d\d-\d\d/;

interface Props {
  /** Begins with it. */
  day: string;
  /** What the day's rows come to, such as their number. */
  sum?: string;
}

/** Stands above the rows of one day. */
export function DayHeader({ day, sum }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.header}>
      <Text style={styles.text}>{day.replace(DAY, writtenDay)}</Text>
      {sum ? <Text style={styles.text}>{sum}</Text> : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    header: {
      flexDirection: 'row',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
      paddingVertical: 6,
      backgroundColor: theme.colors.qk_primaryBackgroundColor,
    },
    text: texts(theme).note,
  });
}
