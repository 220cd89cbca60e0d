import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { countText } from '../../core/texts/figureText';

/**
 * The pieces entered for a colour, on the corner of its button: one that grew would push the field that comes next away
 * from the finger.
 */
export function ColorNum({ num }: { num?: number }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return num ? <Text style={styles.num}>{countText(num)}</Text> : null;
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    num: {
      ...texts(theme).caption,
      position: 'absolute',
      top: -9,
      right: -6,
      minWidth: 20,
      paddingHorizontal: 5,
      borderRadius: 9,
      overflow: 'hidden',
      textAlign: 'center',
      color: colors.qk_depthBgInfoColor,
      backgroundColor: colors.qk_primaryButtonColor,
    },
  });
}
