import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';

/** A bill can be paid through one online account only. */
export function OnlinePayNoticeView() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.strip}>
      <Text style={styles.text}>{t('onlyChooseOneOnlineAccount')}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    strip: {
      height: 25,
      justifyContent: 'center',
      paddingLeft: 16,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
    text: { ...text.caption, color: colors.qk_orangeColor },
  });
}
