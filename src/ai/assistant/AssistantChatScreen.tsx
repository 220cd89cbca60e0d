/*
 * Draws the assistant's window and turns what the user does into calls of the store from
 * AssistantContext. The outer component keeps what concerns the view alone, namely whether the
 * drawer, the mode panel or a task page is open; conversations, draft and connection live in the
 * store. Talk is an observer of its own, so a change that only it reads redraws the talk and not
 * the header and the input. Store methods are handed over as bare functions and have to work
 * without their object in front.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { KeyboardAvoidingView, StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { showError } from '../../components/popup/showError';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { keyboard } from '../../platform/keyboard';
import { ChatList } from '../chat/ChatList';
import { InputBar } from '../chat/InputBar';
import { palette } from '../chat/palette';
import { SystemNote } from '../chat/SystemNote';
import { TypingIndicator } from '../chat/TypingIndicator';
import { ASSISTANT_RELEASE_FEATURES } from './ASSISTANT_RELEASE_FEATURES';
import { useAssistantStore } from './AssistantContext';
import { ChatHeader } from './ChatHeader';
import { CrossTabNotice } from './CrossTabNotice';
import { HistoryDrawer } from './HistoryDrawer';
import { FollowUps, MessageCell } from './MessageCell';
import { ModePanel } from './ModePanel';
import { PipelineView } from './PipelineView';
import { statusOf } from './statusOf';
import { type TaskPage, TaskPages } from './tasks/TaskPages';
import { isToday, listTimeText } from './timeTexts';

const { tasks, modes } = ASSISTANT_RELEASE_FEATURES;

export const AssistantChatScreen = observer(function AssistantChatScreen() {
  const store = useAssistantStore();
  const theme = useTheme();
  const colors = palette(theme);
  const styles = withPropsStyles(theme, getStyles);
  const [isHistoryOpen, setHistoryOpen] = useState(false);
  const [isModeOpen, setModeOpen] = useState(false);
  const [taskPage, setTaskPage] = useState<TaskPage>();
  // Opening belongs to the mounted window and dispose is its cleanup, so leaving the screen lets
  // go of the store's work. Since the effect depends on the store, another store would be opened
  // and the former one disposed of.
  useEffect(() => {
    store.open();
    return store.dispose;
  }, [store]);

  const { list, activeConversation, linkState, draft, readonly } = store;
  const { title, turnCount } = activeConversation ?? {};
  // A conversation that still has the default title counts as unnamed, and the header shows the
  // assistant's name instead.
  const isNamed = title && title !== t('assistantNewConversation');
  const status = statusOf(linkState, colors);
  // With no turns yet, or none known, the plain status is shown rather than a count of 0.
  const isCounted = linkState === 'open' && turnCount;

  function send() {
    const instruction = draft.trim();
    // The three conditions have to hold together; with tasks switched off, whatever the mode, the
    // text goes to the store as an ordinary question. Blank text never opens a task page.
    const isTask = tasks && store.mode === 'task' && instruction;
    if (isTask) setTaskPage({ instruction });
    else store.send();
  }

  function stop() {
    setModeOpen(false);
    store.stopCurrentResponse();
  }

  function toggleModes() {
    // The keyboard goes first, so that the panel doesn't have to share the space above the input
    // with it.
    keyboard.dismiss();
    setModeOpen(!isModeOpen);
  }

  function openTasks() {
    keyboard.dismiss();
    setHistoryOpen(false);
    setTaskPage({});
  }

  function openHistory() {
    // The drawer opens at once with the conversations already known, and the fresh list follows
    // when it has loaded.
    setHistoryOpen(true);
    list.loadConversations();
  }

  // The input is keyed by the conversation, so changing it builds a new input and drops what the
  // old one held inside; the draft survives in the store. slice() reads the observable lists
  // during this render, so changes in them redraw the drawer even if it doesn't observe them
  // itself. Reconnecting is offered only after another window has taken over the link.
  return (
    <KeyboardAvoidingView behavior="padding" style={styles.page}>
      <ChatHeader
        title={isNamed ? title : t('AiAssistant')}
        statusText={isCounted ? t('assistantConnected', { count: turnCount }) : status.text}
        statusColor={status.color}
        dotColor={status.dot}
        onReconnect={linkState === 'superseded' ? store.connect : undefined}
        onNewConversation={store.newConversation}
        onOpenHistory={openHistory}
      />
      {!!store.crossTabNotice && <CrossTabNotice text={store.crossTabNotice} />}
      <Talk />
      {isModeOpen && <ModePanel mode={store.mode} onChoose={store.setMode} />}
      <InputBar
        key={store.activeId}
        value={draft}
        onChange={store.setDraft}
        placeholder={t(readonly ? 'assistantInputReadonly' : 'assistantInputPlaceholder')}
        editable={!readonly}
        canSend={store.canSend && Boolean(draft.trim())}
        busy={store.isBusy}
        onSend={send}
        onStop={stop}
        mode={modes ? store.mode : 'quick'}
        onModePress={modes ? toggleModes : undefined}
      />
      <HistoryDrawer
        visible={isHistoryOpen}
        onClose={() => setHistoryOpen(false)}
        conversations={list.liveConversations.slice()}
        archived={list.archivedConversations.slice()}
        activeId={store.activeId}
        timeText={listTimeText}
        isToday={isToday}
        onOpen={store.openConversation}
        onNewConversation={store.newConversation}
        onTogglePin={(id) => list.togglePin(id).catch(showError)}
        onRename={list.rename}
        onArchive={(id) => store.archive(id).catch(showError)}
        onUnarchive={(id) => list.setArchived(id, false).catch(showError)}
        errorText={list.listError}
        onRetry={list.loadConversations}
        onOpenTasks={tasks ? openTasks : undefined}
      />
      {taskPage && <TaskPages page={taskPage} onChange={setTaskPage} />}
    </KeyboardAvoidingView>
  );
});

/** What was said, and what is being done for the next answer. */
const Talk = observer(function Talk() {
  const store = useAssistantStore();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { activeId, activeMessages, pipeline, typing, isBusy, loadingHistory, suggestions } = store;
  const questions = activeMessages.filter(({ role }) => role === 'user');
  // The greeting needs more than an empty list: while the history loads or after it failed, the
  // conversation may well have messages.
  const isEmpty = !activeMessages.length && !loadingHistory && !store.historyError;
  // Both records are kept by conversation, so loading the earlier messages of one leaves the offer
  // standing in the others.
  const hasEarlier = store.hasMoreHistory[activeId] && !store.earlierLoaded[activeId];
  // While an answer grows it is already the last message, so the role alone would show the
  // follow-ups too early.
  const hasAnswer = activeMessages.at(-1)?.role === 'assistant' && !isBusy;
  // A failed list of conversations matters here only while no conversation is open. The retry
  // below follows the same split: with an active id it reads that history again, without one it
  // opens the newest conversation.
  const failure = store.historyError || (activeId ? '' : store.list.listError);

  // A new key per conversation gives each its own list, with its own scroll position. The double
  // negation keeps an empty failure text from being rendered as a bare string, which React Native
  // doesn't allow outside Text. A failed question can be sent again only while the store can send,
  // and the follow-ups leave out the question that was asked last.
  return (
    <ChatList key={activeId} firstKey={activeMessages[0]?.id} ownKey={questions.at(-1)?.id}>
      {!!failure && (
        <View style={styles.failure}>
          <Text style={styles.failureText}>{failure}</Text>
          <Touchable
            role="button"
            hitSlop={10}
            onPress={activeId ? store.retryHistory : store.openNewest}
          >
            <Text style={styles.link}>{t('retry')}</Text>
          </Touchable>
        </View>
      )}
      {hasEarlier && (
        <Touchable
          role="button"
          hitSlop={8}
          style={styles.earlier}
          disabled={loadingHistory}
          onPress={store.loadEarlier}
        >
          <Text style={styles.link}>{t(loadingHistory ? 'loading' : 'assistantLoadEarlier')}</Text>
        </Touchable>
      )}
      {store.earlierCount > 0 && (
        <SystemNote text={t('assistantEarlierLoaded', { count: store.earlierCount })} />
      )}
      {isEmpty && !failure && (
        <View style={styles.welcome}>
          <Text style={styles.greeting}>{t('assistantGreeting', { name: store.displayName })}</Text>
          <Text style={styles.hint}>{t('assistantHint')}</Text>
          <FollowUps texts={suggestions} onPress={store.send} />
        </View>
      )}
      {activeMessages.map((message) => (
        <MessageCell
          key={message.id}
          message={message}
          onVote={store.vote}
          onRetry={store.canSend ? store.resend : undefined}
        />
      ))}
      {pipeline && <PipelineView steps={pipeline.steps} />}
      {typing && <TypingIndicator />}
      {hasAnswer && (
        <FollowUps
          texts={suggestions.filter((text) => text !== questions.at(-1)?.text)}
          onPress={store.send}
        />
      )}
    </ChatList>
  );
});

function getStyles(theme: Theme) {
  const colors = palette(theme);
  // Font sizes and the line height of the hint pass through the scale, while paddings and gaps
  // stay fixed.
  const size = ScreenScale.fontSize;
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.bg },
    failure: {
      gap: 8,
      alignItems: 'center',
      padding: 16,
      borderRadius: 12,
      backgroundColor: colors.surface,
    },
    failureText: { fontSize: size(14), textAlign: 'center', color: colors.textSecondary },
    link: { fontSize: size(14), color: colors.primary },
    earlier: { alignSelf: 'center', paddingVertical: 4 },
    welcome: { flex: 1, justifyContent: 'center', gap: 10, paddingBottom: 40 },
    greeting: { fontSize: size(22), fontWeight: '600', color: colors.text },
    hint: {
      marginBottom: 6,
      fontSize: size(14),
      lineHeight: size(21),
      color: colors.textSecondary,
    },
  });
}
