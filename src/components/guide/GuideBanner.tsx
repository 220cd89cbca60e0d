import { StyleSheet, Text, View } from 'react-native';
import { t } from '../../core/texts/i18n';
import { Touchable } from '../form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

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
        <Touchable hitSlop={12} accessibilityRole="button" onPress={onRead}>
          <Text style={styles.button}>{t('understood')}</Text>
        </Touchable>
      ) : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    banner: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 13,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    title: { ...text.note, flex: 1, color: colors.qk_secondaryInfoColor },
    button: { ...text.note, fontWeight: '600', color: colors.qk_primaryColor },
  });
}
