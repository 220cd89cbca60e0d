/*
 * Draws the options of one filter as a panel of rows and reports the key of a tapped one. It keeps
 * no selection itself: the mark moves only when the caller passes a new `currSelected`.
 */
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { texts } from '../theme/texts';
import type { FilterOption } from './FilterBarModel';

interface Props {
  items: readonly FilterOption[];
  /**
   * Compared strictly, so the string '2' does not mark an option whose key is the number 2.
   * Undefined marks none.
   */
  currSelected?: string | number;
  /**
   * Called for the chosen option as well, so the caller decides what a repeated tap means.
   */
  onConfirm: (key: string | number) => void;
  /**
   * Fewer rows make a lower panel, more of them scroll: 500 has room for 11 whole rows of 44.
   */
  maxHeight?: number;
}

/** The options of a filter; a tap chooses. */
export function FilterOptionList({ items, currSelected, onConfirm, maxHeight = 500 }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={[styles.panel, { maxHeight }]}>
      <ScrollView showsVerticalScrollIndicator={false}>
        {items.map(({ key, displayName }, index) => {
          const isChosen = key === currSelected;
          return (
            <TouchableOpacity
              key={key}
              style={[styles.row, index > 0 && styles.line]}
              accessibilityRole="menuitem"
              aria-selected={isChosen}
              onPress={() => onConfirm(key)}
            >
              <Text style={[styles.text, isChosen && styles.chosen]}>{displayName}</Text>
            </TouchableOpacity>
          );
        })}
      </ScrollView>
    </View>
  );
}

/**
 * `chosen` holds only a colour and relies on being applied after `text`.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    panel: {
      paddingHorizontal: 20,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    row: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
    },
    line: {
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    text: { ...text.note, color: colors.qk_secondaryInfoColor },
    chosen: { color: colors.qk_primaryColor },
  });
}
