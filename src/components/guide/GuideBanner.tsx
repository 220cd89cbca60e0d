import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { t } from '../../core/i18n';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';

interface Props {
  title: string;
  /** Without it the advice stays. */
  onRead?: () => void;
}

/** A line of advice, with a button that says that it was read. */
export function GuideBanner({ title, onRead }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.banner}>
      <Text style={styles.title}>{title}</Text>
      {onRead ? (
        <TouchableOpacity hitSlop={12} accessibilityRole="button" onPress={onRead}>
          <Text style={styles.button}>{t('iKonw')}</Text>
        </TouchableOpacity>
      ) : null}
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    banner: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    title: { flex: 1, fontSize: 13, lineHeight: 18, color: colors.qk_secondaryInfoColor },
    button: { fontSize: 13, fontWeight: '600', color: colors.qk_orangeColor },
  });
}
