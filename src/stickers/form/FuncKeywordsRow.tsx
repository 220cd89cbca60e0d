import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Text, TextInput, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { longestName } from '../../core/texts/longestName';
import type { FuncRowProps } from './FuncFormItem';
import { FuncTitleRow } from './FuncTitleRow';
import { funcRowStyles } from './funcRowStyles';
import { KeywordEdit } from './KeywordEdit';

const MOST_WORDS = 10;
const MOST_CHARACTERS = 20;

/** A list of words or topics. */
export const FuncKeywordsRow = observer(function FuncKeywordsRow(props: FuncRowProps<string[]>) {
  const { formItem, onChange } = props;
  const { value = [], maxCount = MOST_WORDS, isTopic = false, placeholder, title } = formItem;
  const theme = useTheme();
  const { colors } = theme;
  const styles = withPropsStyles(theme, funcRowStyles);
  const [edit] = useState(() => new KeywordEdit(value, maxCount, onChange));
  edit.onChange = onChange;
  useEffect(() => edit.end, [edit]);
  const mark = isTopic ? '#' : '';

  return (
    <View style={styles.block}>
      <FuncTitleRow titleItem={formItem} count={edit.words.length} total={maxCount} />
      <View style={styles.bar}>
        {isTopic ? <Text style={styles.title}>#</Text> : null}
        <TextInput
          style={styles.input}
          accessibilityLabel={title}
          value={edit.typed}
          onChangeText={edit.type}
          onFocus={edit.begin}
          onBlur={edit.end}
          onSubmitEditing={edit.add}
          submitBehavior="submit"
          placeholder={placeholder}
          placeholderTextColor={colors.qk_quaternaryInfoColor}
          selectionColor={colors.qk_primaryColor}
          autoCorrect={false}
          autoComplete="off"
          maxLength={longestName(MOST_CHARACTERS)}
        />
        {edit.isFull ? null : (
          <DebouncedTouchable
            hitSlop={10}
            accessibilityRole="button"
            disabled={!edit.typed}
            onPress={edit.add}
          >
            <Text style={[styles.link, !edit.typed && styles.faded]}>{t('addition')}</Text>
          </DebouncedTouchable>
        )}
      </View>
      {edit.words.length ? (
        <View style={styles.words}>
          {edit.words.map((word, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the same word may stand there twice
            <View key={`${word}${index}`} style={styles.word}>
              <Text style={styles.wordText} numberOfLines={1}>
                {mark + word}
              </Text>
              <DebouncedTouchable
                hitSlop={8}
                accessibilityRole="button"
                accessibilityLabel={t('stickerRemove', { name: word })}
                onPress={() => edit.remove(index)}
              >
                <IconFont name="ic_close" size={12} color={colors.qk_tertiaryInfoColor} />
              </DebouncedTouchable>
            </View>
          ))}
        </View>
      ) : null}
    </View>
  );
});
