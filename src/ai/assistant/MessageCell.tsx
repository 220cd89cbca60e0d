/*
 * Draws a message by its role: a note for the system, a bubble for the user and otherwise an
 * answer of markdown and cards, with buttons to vote and copy once it is whole. Votes and retries
 * go to the parent through callbacks, and what they change comes back in the message prop.
 * FollowUps stands apart from the cell and reports which of the offered texts was pressed.
 */
import { setStringAsync } from 'expo-clipboard';
import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { Toast } from '../../components/popup/Toast';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { type TextKey, t } from '../../core/texts/i18n';
import { AssistantSvg } from '../chat/AssistantSvg';
import { ChatBubble } from '../chat/ChatBubble';
import { MarkdownView } from '../chat/MarkdownView';
import { openAnswerLink } from '../chat/openAnswerLink';
import { palette } from '../chat/palette';
import { pictures } from '../chat/pictures';
import { plainText } from '../chat/plainText';
import { SystemNote } from '../chat/SystemNote';
import type { Message } from './assistantTypes';
import { CardView } from './CardView';

interface Props {
  message: Message;
  onVote: (messageId: string | undefined, id: string, value: string) => void;
  onRetry?: (message: Message) => void;
}

/**
 * The value goes to onVote and is compared with the message's vote; the label is a text key,
 * translated when it is drawn.
 */
const VOTES: [value: string, label: TextKey][] = [
  ['up', 'assistantGood'],
  ['down', 'assistantBad'],
];

/** One message. Only the one that changed is drawn anew. */
export const MessageCell = memo(function MessageCell({ message, onVote, onRetry }: Props) {
  // The hooks run before the returns by role, since React needs the same ones in the same order
  // each time. memo compares props by reference, so a changed message must be a new object, and
  // callbacks made anew by the parent would redraw the cells.
  const theme = useTheme();
  const colors = palette(theme);
  const styles = withPropsStyles(theme, getStyles);
  const { role, text, status, hasFailed, cards, vote, isWhole } = message;
  if (role === 'system') return <SystemNote text={text} />;
  if (role === 'user') {
    // Offered only if sending failed and the parent can handle a retry.
    const retry = hasFailed && onRetry ? () => onRetry(message) : undefined;
    return <ChatBubble text={text} status={status} onRetry={retry} />;
  }

  // Copies what plainText makes of the markdown. The toast waits for the clipboard, so a failed
  // write shows no success.
  async function copy() {
    await setStringAsync(plainText(text));
    Toast.success(t('copySuccess'));
  }

  // The actions wait for isWhole, so a half-written answer can't be voted on or copied. A vote
  // passes both ids because messageId may be undefined.
  return (
    <View style={styles.answer}>
      <MarkdownView text={text} isGrowing={!isWhole} onLink={openAnswerLink} />
      {cards?.map((card, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: cards only come at the end
        <CardView key={index} card={card} />
      ))}
      {isWhole && (
        <View style={styles.actions}>
          {VOTES.map(([value, label]) => (
            <Touchable
              key={value}
              hitSlop={6}
              role="button"
              aria-label={t(label)}
              aria-pressed={vote === value}
              style={[
                styles.action,
                vote === value && styles.on,
                value === 'down' && styles.turned,
              ]}
              onPress={() => onVote(message.messageId, message.id, value)}
            >
              <AssistantSvg
                source={pictures.thumb}
                size={16}
                color={vote === value ? colors.onPrimarySoft : colors.textTertiary}
              />
            </Touchable>
          ))}
          <Touchable
            hitSlop={6}
            role="button"
            aria-label={t('copy')}
            style={styles.action}
            onPress={copy}
          >
            <AssistantSvg source={pictures.copy} size={16} color={colors.textTertiary} />
          </Touchable>
        </View>
      )}
    </View>
  );
});

interface FollowUpProps {
  texts: string[];
  onPress: (text: string) => void;
}

/** What can be asked next. */
export function FollowUps({ texts, onPress }: FollowUpProps) {
  // The text is also the key, so the texts must differ. A long one is cut to one line on screen,
  // but onPress gets it in full.
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  return (
    <View>
      {texts.map((text) => (
        <Touchable
          key={text}
          hitSlop={7}
          role="button"
          style={styles.followUp}
          onPress={() => onPress(text)}
        >
          <AssistantSvg source={pictures.followUp} size={14} color={palette(theme).primary} />
          <Text numberOfLines={1} style={styles.followUpText}>
            {text}
          </Text>
        </Touchable>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  // An action is 32 wide around an icon of 16, which leaves 8 on each side; the margin of -8 lines
  // the first icon up with the text. One thumb picture serves both votes, turned by 180 degrees
  // for down.
  const colors = palette(theme);
  return StyleSheet.create({
    answer: { gap: 12 },
    actions: { flexDirection: 'row', gap: 4, marginLeft: -8 },
    action: {
      width: 32,
      height: 32,
      borderRadius: 8,
      alignItems: 'center',
      justifyContent: 'center',
    },
    on: { backgroundColor: colors.primarySoft },
    turned: { transform: [{ rotate: '180deg' }] },
    followUp: { flexDirection: 'row', alignItems: 'center', gap: 8, height: 30 },
    followUpText: { flexShrink: 1, fontSize: ScreenScale.fontSize(14), color: colors.primary },
  });
}
