/*
 * Draws a card with a title, and below it a text and a place for buttons if the caller gives them.
 * The upper left corner is square, so that the card seems to come from whatever stands to its
 * left.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  title: string;
  content?: string;
  /** Draws the buttons below the text. */
  renderOptions?: () => ReactNode;
  /**
   * Laid over the card's own style, so the caller's values win where both set the same one.
   */
  style?: StyleProp<ViewStyle>;
}

/** A speech bubble. */
export function MessageCard({ title, content, renderOptions, style }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // An empty content draws no Text and so leaves no margin behind. The box for the buttons depends
  // on renderOptions being given, not on what it returns.
  return (
    <View style={[styles.card, style]}>
      <Text style={styles.title}>{title}</Text>
      {content ? <Text style={styles.content}>{content}</Text> : null}
      {renderOptions ? <View style={styles.options}>{renderOptions()}</View> : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      padding: 12,
      borderRadius: 10,
      borderTopLeftRadius: 0,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    title: { ...text.value, fontWeight: '500' },
    content: { ...text.caption, marginTop: 6 },
    options: { marginTop: 10 },
  });
}
