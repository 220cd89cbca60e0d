import type { ReactNode } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { BackPress } from '../../components/popup/BackPress';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  icon: IconName;
  title: string;
  children: ReactNode;
  confirmText: string;
  cancelText: string;
  onConfirm: () => void;
  onCancel: () => void;
}

/** A box that offers the user something, and that only an answer closes. */
export function GuideDialog(props: Props) {
  const { icon, title, children, confirmText, cancelText, onConfirm, onCancel } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.box}>
      <BackPress onBack={onCancel} />
      <IconFont
        name={icon}
        size={36}
        color={colors.qk_primaryColor}
        circle
        viewSize={72}
        backgroundColor={colors.qk_tertiaryNoticeBackgroundColor}
      />
      <Text role="heading" style={styles.title}>
        {title}
      </Text>
      {children}
      <View style={styles.buttons}>
        <TouchableOpacity role="button" style={styles.button} onPress={onCancel}>
          <Text style={styles.cancel}>{cancelText}</Text>
        </TouchableOpacity>
        <TouchableOpacity
          role="button"
          style={[styles.button, styles.confirmButton]}
          onPress={onConfirm}
        >
          <Text style={styles.confirm}>{confirmText}</Text>
        </TouchableOpacity>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      width: 310,
      maxWidth: '100%',
      alignItems: 'center',
      paddingTop: 28,
      paddingHorizontal: 20,
      paddingBottom: 20,
      borderRadius: 16,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.title, marginTop: 16, marginBottom: 8, textAlign: 'center' },
    buttons: { width: '100%', flexDirection: 'row', gap: 12, marginTop: 24 },
    button: {
      flex: 1,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 22,
      backgroundColor: colors.qk_primaryFillColor,
    },
    confirmButton: { backgroundColor: colors.qk_primaryButtonColor },
    cancel: { ...text.name, color: colors.qk_secondaryInfoColor },
    confirm: { ...text.name, fontWeight: '500', color: colors.qk_depthBgInfoColor },
  });
}
