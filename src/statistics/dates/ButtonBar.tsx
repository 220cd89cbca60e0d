import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  isDisabled?: boolean;
  onCancel: () => void;
  onConfirm: () => void;
}

/** Ends a choice below a calendar. */
export function ButtonBar({ isDisabled, onCancel, onConfirm }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.bar}>
      <TouchableOpacity role="button" style={styles.button} onPress={onCancel}>
        <Text style={styles.cancel}>{t('cancel')}</Text>
      </TouchableOpacity>
      <TouchableOpacity
        role="button"
        disabled={isDisabled}
        style={[styles.button, isDisabled && styles.disabled]}
        onPress={onConfirm}
      >
        <Text style={styles.confirm}>{t('confirm')}</Text>
      </TouchableOpacity>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      height: 50,
      flexDirection: 'row',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
    disabled: { opacity: 0.4 },
    cancel: text.label,
    confirm: { ...text.link, fontWeight: '500' },
  });
}
