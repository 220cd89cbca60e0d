import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SecondaryButton } from '../../components/form/SecondaryButton';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';

interface Props {
  title: string;
  message: string;
  confirmText?: string;
  onClose: () => void;
  children?: ReactNode;
}

/** A card with one answer. */
export function ServiceNotice(props: Props) {
  const { title, message, confirmText = t('confirm'), onClose, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <Text style={styles.title}>{title}</Text>
      {children}
      <Text style={styles.message}>{message}</Text>
      <SecondaryButton text={confirmText} onPress={onClose} />
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      width: 300,
      maxWidth: '100%',
      alignItems: 'center',
      gap: 16,
      padding: 24,
      borderRadius: 14,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.title, textAlign: 'center' },
    message: { ...text.body, textAlign: 'center' },
  });
}
