/*
 * Draws a breakdown as rows, the title of each part on the left and its value on the right, and
 * ends with the sum below a hairline. Nothing is added up here, so the caller has to pass a
 * `sumItem` that agrees with `items`.
 */
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Figure {
  /**
   * Serves as the React key of a row, so no two `items` may share one; the sum stands outside the
   * list and may repeat a title.
   */
  title: string;
  /**
   * Printed as it stands, so rounding and units have to be in it already.
   */
  value: number | string;
}

interface Props {
  /**
   * When empty, the sum row stands alone.
   */
  items: readonly Figure[];
  sumItem: Figure;
}

/** What a number is made of, with the number itself below. */
export function InvSumModalView({ items, sumItem }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.panel}>
      {items.map(({ title, value }) => (
        <View key={title} style={styles.row}>
          <Text style={styles.title}>{title}</Text>
          <Text style={styles.value}>{value}</Text>
        </View>
      ))}
      <View style={[styles.row, styles.sum]}>
        <Text style={styles.sumTitle}>{sumItem.title}</Text>
        <Text style={styles.sumTitle}>{sumItem.value}</Text>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    panel: {
      width: 300,
      maxWidth: '100%',
      paddingHorizontal: 20,
      paddingVertical: 10,
      borderRadius: 8,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    row: {
      minHeight: 40,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
    },
    title: text.body,
    value: text.value,
    sum: {
      marginTop: 4,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_popBorderColor,
    },
    sumTitle: text.heading,
  });
}
