import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

/** A month that couldn't be read. */
export function RecordErrorView({ onRetry }: { onRetry: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.view}>
      <Text style={styles.title}>{t('aiTryOnErrorTitle')}</Text>
      <Touchable role="button" style={styles.button} onPress={onRetry}>
        <Text style={styles.link}>{t('aiTryOnRetry')}</Text>
      </Touchable>
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    view: { alignItems: 'center', gap: 16, paddingVertical: 64 },
    title: text.body,
    button: {
      minHeight: 40,
      justifyContent: 'center',
      paddingHorizontal: 28,
      borderRadius: 20,
      borderWidth: 1,
      borderColor: theme.colors.qk_primaryColor,
    },
    link: text.link,
  });
}
