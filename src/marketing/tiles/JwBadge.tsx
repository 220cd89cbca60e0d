import { LinearGradient } from 'expo-linear-gradient';
import { type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';

/** Marks what is paid with the credits of that name. */
export function JwBadge({ style }: { style?: StyleProp<ViewStyle> }) {
  return (
    <LinearGradient
      colors={['#FFB800', '#FF8C00']}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 1 }}
      style={[styles.badge, style]}
    >
      <Text style={styles.text} numberOfLines={1}>
        Pelmo
      </Text>
    </LinearGradient>
  );
}

const styles = StyleSheet.create({
  badge: {
    minWidth: 26,
    paddingHorizontal: 4,
    alignItems: 'center',
    borderRadius: 6,
    borderBottomLeftRadius: 2,
  },
  text: { fontSize: ScreenScale.fontSize(9), fontWeight: '600', color: '#FFFFFF' },
});
