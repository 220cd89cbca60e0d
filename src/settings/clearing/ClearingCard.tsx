import { type ReactNode, useContext } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { PopupContext } from '../../components/popup/ModalContainer';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

const MAX_WIDTH = 420;

interface Props {
  title: string;
  children: ReactNode;
  canConfirm: boolean;
  onConfirm: () => void;
}

/** The card on which a step of the clearing is confirmed. */
export function ClearingCard({ title, children, canConfirm, onConfirm }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const { width } = useLayout();
  return (
    <View style={[styles.card, { width: Math.min(0.9 * width, MAX_WIDTH) }]}>
      <Text style={styles.title}>{title}</Text>
      {children}
      <View style={styles.buttons}>
        <TouchableOpacity style={styles.button} role="button" onPress={popup.close}>
          <Text style={styles.cancel}>{t('cancel')}</Text>
        </TouchableOpacity>
        <TouchableOpacity
          style={[styles.button, styles.confirm, !canConfirm && styles.disabled]}
          role="button"
          disabled={!canConfirm}
          onPress={onConfirm}
        >
          <Text style={styles.confirmText}>{t('confirm')}</Text>
        </TouchableOpacity>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      padding: 16,
      borderRadius: 8,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, marginTop: 8, textAlign: 'center' },
    buttons: { flexDirection: 'row', gap: 12, marginTop: 20 },
    button: {
      flex: 1,
      height: 42,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 8,
      backgroundColor: colors.qk_primaryFillColor,
    },
    cancel: text.value,
    confirm: { backgroundColor: colors.qk_primaryButtonColor },
    disabled: { opacity: 0.35 },
    confirmText: { ...text.value, color: colors.qk_depthBgInfoColor },
  });
}
