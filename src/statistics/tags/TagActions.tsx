/*
 * Draws what stands above the goods of a tag: the rule as a caption, and under it a card with a
 * title, a note and a button for each action. It keeps no state and checks no rights itself, so a
 * caller leaves out what the user may not do. An empty rule drops the caption and an empty list
 * drops the card, so with both empty nothing is drawn.
 */
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FuncIcon } from '../../components/icons/FuncIcon';
import type { IconName } from '../../components/icons/IconFontSet';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface TagAction {
  /**
   * Shown under the icon, read out as its label and used as the React key, so two actions of one
   * card need different titles.
   */
  title: string;
  icon: IconName;
  color: string;
  onPress: () => void;
}

interface Props {
  /** How the goods got their tag. */
  rule: string;
  /**
   * This and the description stand inside the card, so without actions neither is shown.
   */
  title: string;
  description: string;
  /** Those that the user may do. */
  actions: readonly TagAction[];
}

/** Says what a tag means, and what can be done about its goods. */
export function TagActions({ rule, title, description, actions }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      {rule ? <Text style={styles.rule}>{rule}</Text> : null}
      {actions.length ? (
        <View style={styles.card}>
          <View style={styles.texts}>
            <Text style={styles.title}>{title}</Text>
            <Text style={styles.note}>{description}</Text>
          </View>
          {actions.map(({ title: name, icon, color, onPress }) => (
            <DebouncedTouchable
              key={name}
              accessibilityRole="button"
              accessibilityLabel={name}
              style={styles.action}
              onPress={onPress}
            >
              <FuncIcon name={icon} backgroundColor={color} viewSize={36} />
              <Text style={styles.name}>{name}</Text>
            </DebouncedTouchable>
          ))}
        </View>
      ) : null}
    </>
  );
}

/**
 * A function and not a constant, because the colours and text styles come from the theme in use.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    rule: { ...text.caption, paddingHorizontal: 16, paddingVertical: 8 },
    card: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      paddingHorizontal: 16,
      paddingVertical: 10,
      marginBottom: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    title: text.heading,
    note: text.caption,
    action: { alignItems: 'center', gap: 4, minWidth: 44 },
    name: { ...text.caption, color: colors.qk_primaryInfoColor },
  });
}
