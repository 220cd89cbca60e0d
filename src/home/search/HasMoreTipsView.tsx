import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

/** Says that only the first results are listed. */
export function HasMoreTipsView({ show }: { show: boolean }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!show) return null;
  return (
    <View style={styles.box}>
      <Text style={styles.text}>{t('searchLimitPrompt')}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    box: { height: 40, alignItems: 'center', justifyContent: 'center' },
    text: text.note,
  });
}
