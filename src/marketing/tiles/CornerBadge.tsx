import { StyleSheet, Text, View } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { useTheme } from '../../components/theme/ThemeKit';

/** A word over the corner of an icon. */
export function CornerBadge({ text }: { text: string }) {
  const { colors } = useTheme();
  return (
    <View style={[styles.badge, { backgroundColor: colors.qk_primaryButtonColor }]}>
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  badge: {
    paddingHorizontal: 4,
    borderRadius: 6,
    borderBottomLeftRadius: 2,
  },
  text: { fontSize: ScreenScale.fontSize(9), fontWeight: '600', color: '#FFFFFF' },
});
