import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { captioned } from '../../core/texts/punctuation';

interface CareAction {
  text: string;
  onPress: () => void;
}

interface Props {
  head: ReactNode;
  actions?: CareAction[];
  children?: ReactNode;
}

/** One record of such a list, with what can be done to it in its corner. */
export function CareCard({ head, actions = [], children }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <View style={styles.title}>{head}</View>
        {actions.map(({ text, onPress }) => (
          <Touchable key={text} hitSlop={10} accessibilityRole="button" onPress={onPress}>
            <Text style={styles.link}>{text}</Text>
          </Touchable>
        ))}
      </View>
      {children}
    </View>
  );
}

export function CareValue({ title, value }: { title: string; value?: string | number }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Text style={styles.value}>
      <Text style={styles.note}>{captioned(title)}</Text>
      {value || '-'}
    </Text>
  );
}

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginTop: 10,
      marginHorizontal: 10,
      padding: 16,
      gap: 8,
      borderRadius: 8,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', alignItems: 'center', gap: 18 },
    title: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
    link: text.link,
    value: text.body,
    note: text.note,
  });
}
