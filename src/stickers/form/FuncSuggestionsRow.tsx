/*
 * Edits a list of texts, each in a field of its own, and can have more of them written by the text
 * service. The form owns the list: typing, removing, adding an empty field and writing all build a
 * new array and hand it to `onChange`. Both ways to add disappear once the list is full.
 */
import { Text, TextInput, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { MOST_SUGGESTIONS } from '../stickerFunctions';
import type { FuncRowProps } from './FuncFormItem';
import { FuncTitleRow } from './FuncTitleRow';
import { funcRowStyles } from './funcRowStyles';
import { writeSuggestions } from './writeSuggestions';

/**
 * Limits the typed texts through the field and the written ones through `slice`, so both kinds
 * obey the same length.
 */
const MOST_LETTERS = 500;

/** Texts that the shop proposes to customers who write about it: typed, or written and then corrected. */
export function FuncSuggestionsRow({ formItem, onChange }: FuncRowProps<string[]>) {
  const { value = [], func, title } = formItem;
  const theme = useTheme();
  const styles = withPropsStyles(theme, funcRowStyles);
  // Empty entries count too, as each of them takes up a field on the screen.
  const isFull = value.length >= MOST_SUGGESTIONS;

  async function write() {
    // The question is made from the function's data, so without a function nothing is asked and
    // the list stays.
    if (!func) return;
    // A failure leaves `write` here, before `onChange`, so the list is untouched; the press
    // handler passes the error to `showError`.
    const written = await withLoading(() => writeSuggestions(func));
    const texts = written.map((text) => text.slice(0, MOST_LETTERS));
    // Empty fields make room first, then the written texts follow the present ones up to the
    // limit. Were it 5, ['a', '', 'b'] and four written texts would give a, b and the first three.
    onChange([...value.filter(Boolean), ...texts].slice(0, MOST_SUGGESTIONS));
  }

  // `with` and `toSpliced` return copies, so the form's own array isn't changed in place. A text
  // that is cleared stays as an empty entry until it is removed or `write` drops it.
  return (
    <View style={styles.block}>
      <FuncTitleRow titleItem={formItem} count={value.length} total={MOST_SUGGESTIONS} />
      <Text style={styles.info}>{t('stickerSuggestionsNote')}</Text>
      {value.map((text, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a text changes while it is typed
        <View key={index} style={styles.suggestion}>
          <TextInput
            style={styles.suggestionInput}
            multiline
            accessibilityLabel={`${title} ${index + 1}`}
            value={text}
            onChangeText={(typed) => onChange(value.with(index, typed))}
            selectionColor={theme.colors.qk_primaryColor}
            maxLength={MOST_LETTERS}
          />
          <DebouncedTouchable
            hitSlop={12}
            accessibilityRole="button"
            accessibilityLabel={t('stickerRemove', { name: `${title} ${index + 1}` })}
            onPress={() => onChange(value.toSpliced(index, 1))}
          >
            <IconFont name="ic_close" size={12} color={theme.colors.qk_tertiaryInfoColor} />
          </DebouncedTouchable>
        </View>
      ))}
      {isFull ? null : (
        <View style={styles.links}>
          <DebouncedTouchable
            hitSlop={10}
            accessibilityRole="button"
            onPress={() => write().catch(showError)}
          >
            <Text style={styles.link}>{t('stickerWriteSuggestions')}</Text>
          </DebouncedTouchable>
          <DebouncedTouchable
            hitSlop={10}
            accessibilityRole="button"
            onPress={() => onChange([...value, ''])}
          >
            <Text style={styles.link}>{t('stickerOwnSuggestion')}</Text>
          </DebouncedTouchable>
        </View>
      )}
    </View>
  );
}
