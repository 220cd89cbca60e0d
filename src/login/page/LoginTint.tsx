import { LinearGradient } from 'expo-linear-gradient';
import { useTheme } from '../../components/theme/ThemeKit';

/** The warm light at the top of the pages before the shop. */
export function LoginTint() {
  const { isDark, colors } = useTheme();
  return (
    <LinearGradient
      colors={[isDark ? '#3a1a14' : '#ffe3da', `${colors.qk_secondaryBackgroundColor}00`]}
      start={{ x: 0, y: 0 }}
      end={{ x: 0, y: 1 }}
      style={{ position: 'absolute', top: 0, left: 0, right: 0, height: 320 }}
    />
  );
}
