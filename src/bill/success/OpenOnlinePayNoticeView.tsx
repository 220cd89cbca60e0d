import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  tapHandler?: () => void;
}

/** Tells a shop without online collection that there is such a thing. */
export function OpenOnlinePayNoticeView({ tapHandler }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity style={styles.bar} accessibilityRole="link" onPress={tapHandler}>
      <Text style={styles.text}>{t('openScanMoreConvenient')}</Text>
      <Text style={styles.text}>{`${t('toUnderstand')} >`}</Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      height: 35 * ScreenScale.heightScale(),
      paddingHorizontal: 16 * ScreenScale.marginScale(),
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    text: { ...text.caption, color: colors.qk_primaryColor },
  });
}
