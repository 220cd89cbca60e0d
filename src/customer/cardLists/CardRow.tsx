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
  /** By a press on all but the buttons. */
  onPress?: () => void;
  buttons?: ReactNode;
  children?: ReactNode;
}

/** A card, a rank or somebody who has one, in a list. */
export function CardRow(props: Props) {
  const { picture, title, lines, figure, tag, onPress, buttons, children } = props;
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
  const place = [styles.content, buttons ? styles.aboveButtons : undefined];
  return (
    <View style={styles.card}>
      {onPress ? (
        <Touchable
          style={place}
          accessibilityRole="button"
          accessibilityLabel={title}
          onPress={onPress}
        >
          {content}
        </Touchable>
      ) : (
        <View style={place}>{content}</View>
      )}
      {buttons ? <View style={styles.buttons}>{buttons}</View> : null}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginHorizontal: 10,
      marginBottom: 10,
      borderRadius: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    content: { padding: 14 },
    aboveButtons: { paddingBottom: 8 },
    buttons: {
      flexDirection: 'row',
      justifyContent: 'flex-end',
      gap: 10,
      paddingHorizontal: 14,
      paddingBottom: 14,
    },
    row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    texts: { flex: 1, gap: 4 },
    title: text.name,
    line: text.note,
    right: { alignItems: 'flex-end', gap: 6 },
    figure: text.amount,
  });
}
