/*
 * Draws the small building blocks from which the set-up bodies put their cards together: texts, a
 * warning, a row with a value to copy, a spinner and two kinds of button. Each piece asks for the
 * theme with `useTheme` and gets its styles from the one `getStyles` at the end, by way of
 * `withPropsStyles`. They hold no state of their own. Wording comes in two ways: some pieces take
 * ready children, while others take a `TextKey` and translate it with `t`.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';

interface TextProps {
  children?: ReactNode;
}

/**
 * `text` is a key and not finished wording: both buttons pass it through `t`, so callers must not
 * translate it first.
 */
interface ActionProps {
  text: TextKey;
  onPress: () => void;
}

export function Card({ children }: TextProps) {
  return <View style={withPropsStyles(useTheme(), getStyles).card}>{children}</View>;
}

/**
 * `isError` adds nothing but the red colour: in React Native later entries of a style array win,
 * so the rest of the heading's style stays. A false or undefined entry is skipped.
 */
export function Title({ children, isError }: TextProps & { isError?: boolean }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <Text style={[styles.title, isError && styles.error]}>{children}</Text>;
}

export function Hint({ children }: TextProps) {
  return <Text style={withPropsStyles(useTheme(), getStyles).hint}>{children}</Text>;
}

/** What the user must know before he goes on. */
export function Notice({ children }: TextProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.notice}>
      <Text style={styles.noticeText}>{children}</Text>
    </View>
  );
}

/** A name and what stands for it, which can be copied. */
export function ValueRow({ label, value }: { label: TextKey; value: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.label}>{t(label)}</Text>
      <Text style={styles.value} selectable>
        {value}
      </Text>
    </View>
  );
}

export function Waiting({ text }: { text: TextKey }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.waiting}>
      <ActivityIndicator color={colors.qk_tertiaryInfoColor} />
      <Text style={styles.waitingText}>{t(text)}</Text>
    </View>
  );
}

export function SecondaryButton({ text, onPress }: ActionProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <DebouncedTouchable style={styles.secondary} accessibilityRole="button" onPress={onPress}>
      <Text style={styles.secondaryText}>{t(text)}</Text>
    </DebouncedTouchable>
  );
}

/**
 * Touches up to 8 beyond each edge count too, so the minimum height of 32 gives 32 + 8 + 8 = 48 to
 * hit.
 */
export function TextAction({ text, onPress }: ActionProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable style={styles.action} hitSlop={8} accessibilityRole="button" onPress={onPress}>
      <Text style={styles.actionText}>{t(text)}</Text>
    </Touchable>
  );
}

/**
 * In a row the label keeps its width and the value takes what is left, so a long value wraps
 * instead of squeezing its name. The secondary button's radius of 22 is half its minimum height of
 * 44, which makes its ends round. Where a text style is spread, it comes first so that the colour
 * after it wins.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      gap: 12,
      padding: 16,
      borderRadius: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: text.heading,
    error: { color: colors.qk_redColor },
    hint: text.body,
    notice: { padding: 12, borderRadius: 8, backgroundColor: colors.qk_noticeBackgroundColor },
    noticeText: { ...text.note, color: colors.qk_orangeColor },
    row: { flexDirection: 'row', gap: 12 },
    label: { ...text.body, flexShrink: 0 },
    value: { ...text.value, flex: 1, textAlign: 'right', fontWeight: '500' },
    waiting: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: 10,
      minHeight: 44,
    },
    waitingText: { ...text.body, flexShrink: 1 },
    secondary: {
      minHeight: 44,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 16,
      borderRadius: 22,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    secondaryText: text.name,
    action: { alignSelf: 'center', minHeight: 32, justifyContent: 'center' },
    actionText: { ...text.body, color: colors.qk_primaryColor },
  });
}
