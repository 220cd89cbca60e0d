/*
 * Draws one message of the talk: a bubble, with a copy link or a failure note and retry below it
 * where they apply. What fills the bubble depends on the message, which may carry a prompt with
 * questions, an answer in Markdown or the user's own words. Chosen questions and retries go to the
 * store, and both are disabled while it is busy.
 */
import { setStringAsync } from 'expo-clipboard';
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { MarkdownView } from '../chat/MarkdownView';
import { openAnswerLink } from '../chat/openAnswerLink';
import { plainText } from '../chat/plainText';
import { SystemNote } from '../chat/SystemNote';
import type { ChatMessage, ChatStore } from './ChatStore';
import { MessageWrapper } from './MessageWrapper';
import { PromptView } from './PromptView';

interface Props {
  message: ChatMessage;
  store: ChatStore;
  /** More of it is on its way. */
  isGrowing: boolean;
}

export const MessageCell = observer(function MessageCell({ message, store, isGrowing }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { isFromSelf, text, prompt, failure } = message;

  // Copies the text as plainText gives it, not the raw Markdown. Passing showError as the second
  // argument of then means that it hears only of a failed copy, not of an error thrown by the
  // toast.
  const copy = () =>
    setStringAsync(plainText(text)).then(() => Toast.success(t('copySuccess')), showError);

  // The order matters: a prompt is looked for first, because one that isn't from the user would
  // otherwise be drawn as Markdown from its text.
  function content() {
    if (prompt) {
      return (
        <PromptView
          prompt={prompt}
          disabled={store.isBusy}
          onSend={(question, kind) => store.send(question, kind)}
        />
      );
    }
    if (!isFromSelf) {
      return <MarkdownView text={text} isGrowing={isGrowing} onLink={openAnswerLink} />;
    }
    return (
      <Text selectable style={styles.own}>
        {text}
      </Text>
    );
  }

  // Copying is offered only for a finished answer: while isGrowing is true the link stays away,
  // and it appears once that turns false. The failure is judged apart from this, so a message of
  // either side can show it, and retry gets the message itself.
  return (
    <View style={styles.cell}>
      <MessageWrapper isFromSelf={isFromSelf}>{content()}</MessageWrapper>
      {isFromSelf || prompt || isGrowing ? null : (
        <Touchable role="button" hitSlop={10} style={styles.copy} onPress={copy}>
          <Text style={styles.link}>{t('copy')}</Text>
        </Touchable>
      )}
      {failure ? (
        <View style={styles.failure}>
          <SystemNote text={failure} />
          <Touchable
            role="button"
            hitSlop={10}
            disabled={store.isBusy}
            onPress={() => store.retry(message)}
          >
            <Text style={styles.link}>{t('retry')}</Text>
          </Touchable>
        </View>
      ) : null}
    </View>
  );
});

/**
 * The white of the user's own words is fixed rather than themed, because the bubble behind them
 * has the same blue gradient in light and dark.
 */
function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    cell: { gap: 6 },
    own: { ...text.value, color: '#ffffff' },
    copy: { alignSelf: 'flex-start', paddingHorizontal: 4 },
    failure: { alignItems: 'center', gap: 8, marginTop: 4 },
    link: { ...text.note, color: theme.colors.qk_blueColor },
  });
}
