import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

export function EmptyView({ text }: { text?: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <Text style={styles.text}>{text || t('aiTryOnEmpty')}</Text>;
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    text: { ...texts(theme).body, marginTop: 80, paddingHorizontal: 24, textAlign: 'center' },
  });
}
