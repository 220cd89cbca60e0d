/*
 * Draws the text field at the foot of the talk together with one button beside it. The draft lives
 * in the store, not here: each keystroke goes out through setDraft and comes back as the field's
 * value. Pressing the button or the keyboard's send key calls sendDraft, and while the store is
 * busy a stop button takes the send button's place. The only state of its own is whether the
 * keyboard is open, which together with the safe area decides the padding at the bottom.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { plainField } from '../../components/form/plainField';
import { Touchable } from '../../components/form/Touchable';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { keyboard } from '../../platform/keyboard';
import { getAssistantComposerBottomInset } from '../chat/getAssistantComposerBottomInset';
import type { ChatStore } from './ChatStore';
import { SendButton } from './SendButton';

/**
 * Handed to the field as maxLength; the component itself passes text on to the store without
 * measuring it.
 */
const MOST_LETTERS = 2000;

/** The line in which the user asks for a text. */
export const InputToolbar = observer(function InputToolbar({ store }: { store: ChatStore }) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { bottom } = useSafeAreaInsets();
  const [isKeyboardOpen, setKeyboardOpen] = useState(false);
  // Whatever subscribe returns becomes the effect's cleanup, so it has to be the function that
  // ends the subscription. The empty list keeps it to one subscription per mount.
  useEffect(() => keyboard.subscribe(setKeyboardOpen), []);
  // These must be read during render, since observer only follows what is read there.
  const { draft, isBusy } = store;

  return (
    <View
      style={[
        styles.bar,
        { paddingBottom: getAssistantComposerBottomInset(bottom, isKeyboardOpen) },
      ]}
    >
      <View style={styles.field}>
        <TextInput
          style={styles.input}
          value={draft}
          onChangeText={(text) => store.setDraft(text)}
          placeholder={t('aiTextPlaceholder')}
          placeholderTextColor={theme.colors.qk_quaternaryInfoColor}
          selectionColor={theme.colors.qk_blueColor}
          maxLength={MOST_LETTERS}
          returnKeyType="send"
          // The newer `submitBehavior` means nothing to browsers: the next question couldn't be typed.
          blurOnSubmit={false}
          onSubmitEditing={() => store.sendDraft()}
        />
        {isBusy ? (
          <Touchable role="button" style={styles.stop} onPress={() => store.stop()}>
            <Text style={styles.stopText}>{t('assistantStop')}</Text>
          </Touchable>
        ) : (
          <SendButton disabled={!draft.trim()} onPress={() => store.sendDraft()} />
        )}
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  // The stop button is 80 wide like SendButton, so swapping the two doesn't change the width left
  // for typing. The radius of 24 is half the field's height of 48, which gives round ends.
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      width: '100%',
      maxWidth: 792,
      alignSelf: 'center',
      paddingHorizontal: 16,
      paddingTop: 4,
    },
    field: {
      height: 48,
      flexDirection: 'row',
      alignItems: 'center',
      paddingLeft: 18,
      borderRadius: 24,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    input: { ...text.value, ...plainField, flex: 1, alignSelf: 'stretch' },
    stop: { width: 80, height: '100%', alignItems: 'center', justifyContent: 'center' },
    stopText: { ...text.value, color: colors.qk_blueColor },
  });
}
