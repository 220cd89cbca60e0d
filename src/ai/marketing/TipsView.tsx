/*
 * Shows a fixed, centred hint about personalization in a blue pill.
 */
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

export function TipsView() {
  // The English sentence below is itself the key given to t, so changing its wording changes which
  // translation is looked up.
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.pill}>
      <Text style={styles.text}>
        {t("Perfecting personalization will make the AI's answers more relevant to your needs")}
      </Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  // The themed blue of the letters goes with the themed blue background, so change them together.
  const { colors } = theme;
  return StyleSheet.create({
    pill: {
      marginHorizontal: 16,
      marginVertical: 10,
      paddingHorizontal: 16,
      paddingVertical: 8,
      borderRadius: 18,
      backgroundColor: colors.qk_blueBackgroundColor,
    },
    text: { ...texts(theme).note, textAlign: 'center', color: colors.qk_blueColor },
  });
}
