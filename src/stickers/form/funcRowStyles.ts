/*
 * Builds from a theme the style sheet that the form's rows share. A row passes this function and
 * its theme to `withPropsStyles` and picks its entries by name. Fonts come from `texts`, colours
 * from the theme, and only sizes and distances are set here, so a change of an entry reaches all
 * rows that use it.
 */
import { StyleSheet } from 'react-native';
import { plainField } from '../../components/form/plainField';
import type { Theme } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

/** What the rows of a function's form have in common. */
export function funcRowStyles(theme: Theme) {
  const { colors } = theme;
  // Where an entry spreads one of these, what comes later wins: `boxInput` takes `text.value`,
  // then `plainField`, then its own `lineHeight` of 22.
  const text = texts(theme);
  // The automatic left margin pushes `count` to the end of its `line`. `box` is 200 high with a
  // padding of 12, which leaves 176 for the `boxInput` that fills it. `word` has round ends, as
  // its radius of 15 is half its height.
  return StyleSheet.create({
    block: {
      paddingHorizontal: 20,
      paddingVertical: 14,
      gap: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    title: text.label,
    count: { ...text.note, marginLeft: 'auto' },
    input: { ...text.value, ...plainField, flex: 1, minWidth: 60, minHeight: 32 },
    alignedRight: { textAlign: 'right' },
    box: {
      height: 200,
      padding: 12,
      borderRadius: 8,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    boxInput: { ...text.value, ...plainField, flex: 1, textAlignVertical: 'top', lineHeight: 22 },
    bar: {
      minHeight: 40,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 12,
      borderRadius: 8,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    suggestion: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      padding: 12,
      borderRadius: 8,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    suggestionInput: {
      ...text.value,
      ...plainField,
      flex: 1,
      height: 110,
      textAlignVertical: 'top',
      lineHeight: 22,
    },
    links: { flexDirection: 'row', flexWrap: 'wrap', gap: 24 },
    words: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
    word: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      maxWidth: '100%',
      paddingHorizontal: 10,
      height: 30,
      borderRadius: 15,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    wordText: { ...text.body, flexShrink: 1 },
    link: text.link,
    faded: { color: colors.qk_quaternaryInfoColor },
    paragraph: text.body,
    info: text.note,
  });
}
