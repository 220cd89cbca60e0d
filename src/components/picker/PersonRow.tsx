import type { ReactNode } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { HighlightText } from '../form/HighlightText';
import { Tick } from '../icons/Tick';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';

interface Props {
  name: string;
  /** Under the name. */
  description?: string;
  /** What was searched for; it stands out, also where its pinyin was typed. */
  keyword?: string;
  /** Beside the name. */
  tag?: ReactNode;
  /** Given where several can be chosen. */
  isChecked?: boolean;
  onPress: () => void;
}

/** A customer, supplier or member of staff in a list from which one chooses. */
export function PersonRow({ name, description, keyword = '', tag, isChecked, onPress }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.row}
      accessibilityRole={isChecked === undefined ? 'button' : 'checkbox'}
      aria-checked={isChecked}
      onPress={onPress}
    >
      {isChecked === undefined ? null : <Tick isOn={isChecked} />}
      <View style={styles.initial}>
        <Text style={styles.initialText}>{[...name][0]}</Text>
      </View>
      <View style={styles.texts}>
        <View style={styles.nameLine}>
          <HighlightText
            style={styles.name}
            numberOfLines={1}
            text={name}
            keyword={keyword}
            isName
          />
          {tag}
        </View>
        <HighlightText
          style={styles.description}
          numberOfLines={1}
          text={description}
          keyword={keyword}
        />
      </View>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 60,
      paddingHorizontal: 16,
      paddingVertical: 8,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    initial: {
      width: 36,
      height: 36,
      borderRadius: 18,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.qk_primaryFillColor,
    },
    initialText: text.label,
    texts: { flex: 1, gap: 3 },
    nameLine: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    name: { ...text.name, flexShrink: 1 },
    description: { ...text.body, color: colors.qk_tertiaryInfoColor },
  });
}
