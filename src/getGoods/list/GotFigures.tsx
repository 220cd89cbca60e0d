/*
 * Sets an optional piece count above an optional amount for the rows of bills and of photographed
 * tickets alike; how a missing figure reads is left to `piecesText` and `sumText`.
 */
import { Text, View } from 'react-native';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { piecesText } from '../../core/texts/piecesText';
import { sumText } from '../boughtFigures';
import { gotRowStyles } from './gotRowStyles';

/** Pieces above money, at the end of a row. */
export function GotFigures({ num, money }: { num?: number; money?: number }) {
  const styles = withPropsStyles(useTheme(), gotRowStyles);
  return (
    <View style={styles.figures}>
      <Text style={styles.num}>{piecesText(num)}</Text>
      <Text style={styles.money} numberOfLines={1}>
        {sumText(money)}
      </Text>
    </View>
  );
}
