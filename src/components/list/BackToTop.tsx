import { type StyleProp, StyleSheet, TouchableOpacity, View, type ViewStyle } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';

interface Props {
  outerStyle?: StyleProp<ViewStyle>;
  onPress?: () => void;
}

export function BackToTop({ outerStyle, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity role="button" style={[styles.circle, outerStyle]} onPress={onPress}>
      <View style={styles.chevron} />
    </TouchableOpacity>
  );
}

function getStyles({ isDark, colors }: Theme) {
  return StyleSheet.create({
    circle: {
      width: 40,
      height: 40,
      borderRadius: 20,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: isDark ? '#222' : '#ffffffaa',
      alignItems: 'center',
      justifyContent: 'center',
    },
    chevron: {
      width: 14,
      height: 14,
      borderTopWidth: 2,
      borderLeftWidth: 2,
      borderColor: colors.qk_secondaryInfoColor,
      transform: [{ translateY: 6 }, { rotate: '45deg' }],
    },
  });
}
