import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet } from 'react-native';
import { useTheme } from '../../components/theme/ThemeKit';

/** Warms the upper end of a page, behind all that stands there. */
export function TopGlow() {
  const { colors } = useTheme();
  const color = colors.qk_primaryColor;
  return (
    <LinearGradient
      pointerEvents="none"
      colors={[`${color}2e`, `${color}00`]}
      locations={[0, 0.3]}
      style={styles.glow}
    />
  );
}

const styles = StyleSheet.create({
  glow: { position: 'absolute', top: 0, left: 0, right: 0, aspectRatio: 0.4618226600985222 },
});
