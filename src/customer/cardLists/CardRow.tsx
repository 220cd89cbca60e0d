import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { StatusTag } from '../../components/list/StatusTag';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props {
  /** At the left. */
  picture?: ReactNode;
  title: string;
  /** Below the title; empty ones are left out. */
  lines: (string | undefined)[];
  /** What the row is about, in large. */
  figure?: string;
  tag?: { text: string; status: string };
  onPress?: () => void;
  /** Below all that. */
  children?: ReactNode;
}

/** A card, a rank or somebody who has one, in a list. */
export function CardRow({ picture, title, lines, figure, tag, onPress, children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const content = (
    <>
      <View style={styles.row}>
        {picture}
        <View style={styles.texts}>
          <Text style={styles.title} numberOfLines={1}>
            {title}
          </Text>
          {lines.filter(Boolean).map((line) => (
            <Text key={line} style={styles.line}>
              {line}
            </Text>
          ))}
        </View>
        <View style={styles.right}>
          {figure ? <Text style={styles.figure}>{figure}</Text> : null}
          {tag ? <StatusTag {...tag} /> : null}
        </View>
      </View>
      {children}
    </>
  );
  // Around buttons, one that can't be pressed would switch them off for who has the page read out.
  if (!onPress) return <View style={styles.card}>{content}</View>;
  return (
    <Touchable
      style={styles.card}
      accessibilityRole="button"
      accessibilityLabel={title}
      onPress={onPress}
    >
      {content}
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginHorizontal: 10,
      marginBottom: 10,
      padding: 14,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    texts: { flex: 1, gap: 4 },
    title: text.name,
    line: text.note,
    right: { alignItems: 'flex-end', gap: 6 },
    figure: { ...text.amount, color: colors.qk_primaryColor },
  });
}
