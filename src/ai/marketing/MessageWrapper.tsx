/*
 * Puts its children into a bubble whose side and colour tell who is speaking. The user's words sit
 * on the right over a blue gradient, the others' on the left over a plain themed background.
 */
import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { BLUE, LEFT_TO_RIGHT } from './chatColors';

interface Props {
  isFromSelf: boolean;
  children: ReactNode;
}

/** The bubble around what somebody says. */
export function MessageWrapper({ isFromSelf, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  if (!isFromSelf) return <View style={[styles.bubble, styles.other]}>{children}</View>;
  return (
    <LinearGradient colors={BLUE} {...LEFT_TO_RIGHT} style={[styles.bubble, styles.own]}>
      {children}
    </LinearGradient>
  );
}

function getStyles({ colors }: Theme) {
  // The square corner is the upper one on the speaker's side. alignSelf lets a short bubble shrink
  // to its content, and a long one stops at 80% of the width.
  return StyleSheet.create({
    bubble: { maxWidth: '80%', paddingHorizontal: 14, paddingVertical: 10, borderRadius: 14 },
    own: { alignSelf: 'flex-end', borderTopRightRadius: 0 },
    other: {
      alignSelf: 'flex-start',
      borderTopLeftRadius: 0,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
