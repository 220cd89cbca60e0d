import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

/** Nobody has tried anything on yet. */
export function RecordEmptyView({ onGoSelect }: { onGoSelect: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.view}>
      <View style={styles.circle}>
        <Text style={styles.sign}>📋</Text>
      </View>
      <Text style={styles.title}>{t('aiTryOnEmptyRecordTitle')}</Text>
      <Text style={styles.note}>{t('aiTryOnEmptyRecordDesc')}</Text>
      <ConfirmButton style={styles.button} text={t('aiTryOnGoSelect')} onClick={onGoSelect} />
    </View>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    view: { alignItems: 'center', gap: 12, paddingVertical: 48 },
    circle: {
      width: 96,
      height: 96,
      borderRadius: 48,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: theme.colors.qk_primaryFillColor,
    },
    sign: { fontSize: 40 },
    title: text.heading,
    note: { ...text.note, textAlign: 'center' },
    button: { minWidth: 160, marginTop: 8, paddingHorizontal: 24 },
  });
}
