import { StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

/** Above a saved bill that is out of force: its figures count no more. */
export function VoidedNote() {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <Text style={styles.note}>{t('billVoided')}</Text>;
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    note: {
      ...texts(theme).body,
      padding: 10,
      textAlign: 'center',
      color: colors.qk_redColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
