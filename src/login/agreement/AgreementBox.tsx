import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  title: string;
  tip: string;
  children: ReactNode;
  declineText: string;
  agreeText: string;
  onDecline: () => void;
  onAgree: () => void;
}

/** Asks for the acceptance of the agreements, above everything. */
export function AgreementBox(props: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const width = ScreenScale.useGlobalModalWidth();
  return (
    <View style={[styles.box, { width }]}>
      <Text role="heading" style={styles.title}>
        {props.title}
      </Text>
      <Text style={styles.tip}>{props.tip}</Text>
      {props.children}
      <View style={styles.footer}>
        <DebouncedTouchable
          accessibilityRole="button"
          style={[styles.button, styles.decline]}
          onPress={props.onDecline}
        >
          <Text style={styles.declineText}>{props.declineText}</Text>
        </DebouncedTouchable>
        <ConfirmButton style={styles.button} text={props.agreeText} onClick={props.onAgree} />
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      maxWidth: 400,
      padding: 24,
      paddingBottom: 20,
      borderRadius: 16,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.title, textAlign: 'center' },
    tip: { ...text.body, marginTop: 16, marginBottom: 8 },
    footer: { flexDirection: 'row', gap: 12, marginTop: 24 },
    button: { flex: 1, height: 44, borderRadius: 22 },
    decline: {
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    declineText: { ...text.name, color: colors.qk_secondaryInfoColor },
  });
}
