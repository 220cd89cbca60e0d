/*
 * Draws the field in which a question is typed, with an optional mode button before it and one
 * round button after it that sends or stops. The text and the state of the talk belong to the
 * caller: typing goes out through onChange and comes back as value, while busy and canSend choose
 * what the round button does. The bar itself remembers just whether the keyboard is open, which
 * sets the room below it.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { keepFocus } from '../../components/form/keepFocus';
import { Touchable } from '../../components/form/Touchable';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { keyboard } from '../../platform/keyboard';
import { AssistantSvg } from './AssistantSvg';
import { getAssistantComposerBottomInset } from './getAssistantComposerBottomInset';
import { palette } from './palette';
import { pictures } from './pictures';

/**
 * The values are the text keys that t looks up for the mode button. The keys also pick the drawing
 * from pictures, so a new mode needs an entry in both.
 */
export const chatModes = {
  quick: 'assistantQuick',
  deep: 'assistantDeep',
  task: 'assistantTask',
} as const;

export type ChatMode = keyof typeof chatModes;

interface Props {
  value: string;
  onChange: (text: string) => void;
  placeholder: string;
  editable?: boolean;
  /**
   * The return key goes by this alone, while the round button looks at busy first; keep it false
   * whenever another question may not be sent.
   */
  canSend: boolean;
  onSend: () => void;
  /** An answer is under way, and can be stopped. */
  busy?: boolean;
  /**
   * Called in place of onSend while busy is set, when the button stays pressable even if canSend
   * is false.
   */
  onStop?: () => void;
  mode?: ChatMode;
  /** Without it no mode is shown. */
  onModePress?: () => void;
}

/**
 * Handed to the field as maxLength, which limits what the user can enter.
 */
const MOST_LETTERS = 2000;

/** The line in which the user writes. */
export function InputBar(props: Props) {
  const { editable = true, canSend, busy, mode = 'quick', onModePress } = props;
  const theme = useTheme();
  const colors = palette(theme);
  const styles = withPropsStyles(theme, getStyles);
  const { bottom } = useSafeAreaInsets();
  const [isKeyboardOpen, setKeyboardOpen] = useState(false);
  // What subscribe returns becomes the effect's cleanup, and the empty list keeps the bar from
  // subscribing again on later renders.
  useEffect(() => keyboard.subscribe(setKeyboardOpen), []);
  // With the keyboard open the room is 16; otherwise it is the inset but at least 34, so an inset
  // of 0 gives 34 and one of 40 gives 40.
  const paddingBottom = getAssistantComposerBottomInset(bottom, isKeyboardOpen);

  return (
    <View style={[styles.bar, { paddingBottom }]}>
      <View style={styles.field}>
        {onModePress && (
          <Touchable
            hitSlop={6}
            role="button"
            style={styles.mode}
            onPress={onModePress}
            {...keepFocus}
          >
            <AssistantSvg source={pictures[mode]} size={16} color={colors.onPrimarySoft} />
            <Text style={styles.modeText}>{t(chatModes[mode])}</Text>
          </Touchable>
        )}
        <TextInput
          style={styles.input}
          value={props.value}
          onChangeText={props.onChange}
          placeholder={props.placeholder}
          placeholderTextColor={colors.textTertiary}
          selectionColor={colors.primary}
          editable={editable}
          maxLength={MOST_LETTERS}
          returnKeyType="send"
          // The newer `submitBehavior` means nothing to browsers: the next question couldn't be typed.
          blurOnSubmit={false}
          onSubmitEditing={() => canSend && props.onSend()}
        />
        <Touchable
          role="button"
          aria-label={busy ? t('assistantStop') : t('assistantSend')}
          style={styles.send}
          disabled={!busy && !canSend}
          onPress={busy ? props.onStop : props.onSend}
          {...keepFocus}
        >
          <View style={[styles.disc, !busy && !canSend && styles.idle]}>
            {busy ? (
              <View style={styles.stop} />
            ) : (
              <AssistantSvg
                source={pictures.send}
                size={18}
                color={canSend ? colors.bubbleUserText : colors.textTertiary}
              />
            )}
          </View>
        </Touchable>
      </View>
    </View>
  );
}

/**
 * The send button lies over the field's right end, outside the row's flow: 4 from the edge plus 44
 * of width takes 48, and the right padding of 60 leaves 12 between it and the text. With less
 * padding the text could run beneath the button.
 */
function getStyles(theme: Theme) {
  const colors = palette(theme);
  const size = ScreenScale.fontSize;
  return StyleSheet.create({
    bar: {
      width: '100%',
      maxWidth: 792,
      alignSelf: 'center',
      paddingHorizontal: 16,
      paddingTop: 8,
    },
    field: {
      flexDirection: 'row',
      alignItems: 'center',
      height: 52,
      paddingLeft: 18,
      paddingRight: 60,
      borderRadius: 26,
      borderWidth: 1,
      borderColor: colors.border,
      backgroundColor: colors.field,
    },
    mode: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 4,
      height: 32,
      marginLeft: -8,
      marginRight: 8,
      paddingHorizontal: 10,
      borderRadius: 16,
      backgroundColor: colors.primarySoft,
    },
    modeText: { fontSize: size(13), color: colors.onPrimarySoft },
    input: {
      flex: 1,
      alignSelf: 'stretch',
      paddingVertical: 0,
      fontSize: size(15),
      color: colors.text,
      outlineStyle: 'solid',
      outlineWidth: 0,
    },
    send: {
      position: 'absolute',
      right: 4,
      width: 44,
      height: 44,
      alignItems: 'center',
      justifyContent: 'center',
    },
    disc: {
      width: 32,
      height: 32,
      borderRadius: 16,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: colors.bubbleUser,
    },
    idle: { backgroundColor: colors.fill },
    stop: { width: 10, height: 10, borderRadius: 2, backgroundColor: colors.bubbleUserText },
  });
}
