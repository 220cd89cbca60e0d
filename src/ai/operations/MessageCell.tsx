/*
 * Draws one message of the operations assistant: its time, an icon and a card with a single
 * button. The message's tag picks an entry of suggestionTargets, which supplies the wording, the
 * button's label and what a press opens. The card draws the button through a callback, and the
 * press hands navigation and the whole message to that entry.
 */
import { StyleSheet, Text, View } from 'react-native';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { IconFont } from '../../components/icons/IconFont';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import type { Message } from '../../message/messageApi';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { MessageCard } from './MessageCard';
import type { SuggestionKind } from './suggestionKinds';
import { suggestionIcon } from './suggestionLook';
import { suggestionTargets } from './suggestionTargets';

interface Props extends Pick<ScreenProps, 'navigation'> {
  message: Message;
}

/** Something that the operations assistant says, with the way to do it. */
export function MessageCell({ message, navigation }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { createdDate, body } = message;
  // The cast checks nothing while running. The tag has to be a key of suggestionTargets, because
  // taking say, action and open out of undefined would throw.
  const kind = message.tagOne as SuggestionKind;
  const { say, action, open } = suggestionTargets[kind];
  // With a number in the body the words are made from it: a num of 3 gives say(3). With no body,
  // or a num that is missing or 0, the message's own title and content are used.
  const { title, content } = body?.num ? say(body.num) : message;
  const icon = suggestionIcon(kind, true);
  return (
    <View style={styles.row}>
      <Text style={styles.time}>{DateUtl.dateTimeText(createdDate)}</Text>
      <View style={styles.line}>
        <IconFont {...icon} />
        <MessageCard
          style={styles.card}
          title={title}
          content={content}
          renderOptions={() => (
            <View style={styles.options}>
              <DebouncedTouchable
                accessibilityRole="button"
                accessibilityLabel={`${title} ${t(action)}`}
                hitSlop={9}
                style={styles.option}
                onPress={() => open(navigation, message)}
              >
                <Text style={styles.optionText}>{t(action)}</Text>
              </DebouncedTouchable>
            </View>
          )}
        />
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  // An option is 26 high and its hitSlop adds 9 above and below, which makes 44 to touch. The "14"
  // is appended as hexadecimal opacity, 20 of 255 or about 8%, so qk_primaryColor has to be a
  // colour of the form #rrggbb.
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: { paddingHorizontal: 12, paddingTop: 16, gap: 8 },
    time: { ...text.caption, textAlign: 'center' },
    line: { flexDirection: 'row', gap: 8 },
    card: { width: '70%', maxWidth: 480 },
    options: { flexDirection: 'row', justifyContent: 'flex-end', gap: 8 },
    option: {
      height: 26,
      justifyContent: 'center',
      paddingHorizontal: 12,
      borderRadius: 13,
      backgroundColor: `${colors.qk_primaryColor}14`,
    },
    optionText: { ...text.note, color: colors.qk_primaryColor },
  });
}
