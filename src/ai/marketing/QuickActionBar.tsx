/*
 * Lays the given kinds out as a row of pills that scrolls sideways, and reports the pressed one to
 * onSelect as the whole item. It keeps no choice of its own, so no pill is drawn as selected.
 */
import { ScrollView, StyleSheet, Text } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import type { PromptKind } from './promptKinds';

interface Props {
  items: PromptKind[];
  onSelect: (item: PromptKind) => void;
}

/** The kinds of texts, above the line to write in. */
export function QuickActionBar({ items, onSelect }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // With taps "handled", a pill reacts to the first touch even while the keyboard is open; by
  // default that touch would only close the keyboard.
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.bar}
      contentContainerStyle={styles.content}
      keyboardShouldPersistTaps="handled"
    >
      {items.map((item) => (
        <Touchable
          key={item.kind}
          role="button"
          hitSlop={4}
          style={styles.pill}
          onPress={() => onSelect(item)}
        >
          <Text style={styles.text}>{item.desc}</Text>
        </Touchable>
      ))}
    </ScrollView>
  );
}

function getStyles(theme: Theme) {
  // flexGrow 0 keeps the ScrollView from taking all the free height. A pill of 36 with a hitSlop
  // of 4 on both sides can be touched over 44, and the gap of 8 keeps neighbouring areas from
  // overlapping.
  const { colors } = theme;
  return StyleSheet.create({
    bar: { flexGrow: 0, width: '100%', maxWidth: 792, alignSelf: 'center' },
    content: { gap: 8, paddingHorizontal: 16, paddingVertical: 6 },
    pill: {
      height: 36,
      justifyContent: 'center',
      paddingHorizontal: 14,
      borderRadius: 18,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    text: texts(theme).body,
  });
}
