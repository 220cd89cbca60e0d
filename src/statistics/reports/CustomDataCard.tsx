import { StyleSheet, Text, View } from 'react-native';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { FittingText } from '../../platform/FittingText';

interface Figure {
  name: string;
  value: string;
  key: string;
}

interface Props {
  dataSource: readonly Figure[];
  /** The sums couldn't be read. */
  isUnknown?: boolean;
}

/** The sums of a report, side by side as far as there is room. */
export function CustomDataCard({ dataSource, isUnknown }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      {dataSource.map(({ name, value, key }) => (
        <View key={key} style={styles.figure}>
          <Text style={styles.name}>{name}</Text>
          <FittingText style={styles.value}>{isUnknown ? UNKNOWN_SUM : value}</FittingText>
        </View>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      paddingHorizontal: 10,
      paddingVertical: 6,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    figure: {
      flexGrow: 1,
      flexBasis: 125,
      // Two stand side by side however large the letters are.
      maxWidth: '50%',
      paddingHorizontal: 6,
      paddingVertical: 5,
    },
    name: text.caption,
    // Chinese units would make their lines higher than those of bare numbers.
    value: {
      ...text.heading,
      lineHeight: ScreenScale.fontSize(22),
    },
  });
}
