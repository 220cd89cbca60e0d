/*
 * Keeps the state of one assistant window as a MobX store and ties an event stream and an HTTP API
 * to helpers for messages, conversations and running turns. A question goes through `send` or
 * `resend` into `ask`, which begins a turn and shows the message before the request is sent. Its
 * answer comes back through the handlers that `connect` gives to the stream, or through
 * `mergeHistory` when a page of history holds it; either way can end the turn. Call `open` to
 * start and `dispose` to end.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { loadInBackground } from '../../core/loading/loadAgain';
import { t } from '../../core/texts/i18n';
import type { ChatMode } from '../chat/InputBar';
import { AssistantApi, type AssistantApiError, normalizeCard } from './AssistantApi';
import { newConversationId } from './assistantConnection';
import type { AssistantEvent, HistoryItem, LinkState, Message, StepEvent } from './assistantTypes';
import { ConversationList } from './ConversationList';
import { localId } from './localId';
import { nextPipeline } from './nextPipeline';
import { normalizeAgentStepLabel } from './normalizeAgentStepLabel';
import { SseClient } from './SseClient';
import { Talks } from './Talks';
import { Turns } from './Turns';

const NOTICE_MS = 4200;
const PAGE_SIZE = 30;
/**
 * Serves both `loadEarlier` and the catch-up after a break.
 */
const EARLIER_PAGE_SIZE = 100;
const MOST_SUGGESTIONS = 8;

/**
 * TypeScript hides private fields from the overrides of `makeAutoObservable`, so a private field
 * that is named there has to be listed here too.
 */
type PrivateFields = 'pendingLocalId' | 'noticeTimer' | 'lastLoad';

/** One open window of the assistant. */
export class AssistantStore {
  linkState: LinkState = 'connecting';
  displayName = '';
  supersededAt = 0;
  /** The newest of what happened, for whoever looks for a fault. */
  lastEvent = '';
  /** The conversation that is open. */
  activeId = '';
  loadingHistory = false;
  historyError = '';
  /**
   * Observed by reference, like `hasMoreHistory` and `suggestions`: replace the whole object,
   * since a write into it would go unnoticed.
   */
  earlierLoaded: Record<string, boolean> = {};
  hasMoreHistory: Record<string, boolean> = {};
  /**
   * By how many messages the last `loadEarlier` made the conversation longer; 0 again when a
   * conversation is opened.
   */
  earlierCount = 0;
  draft = '';
  suggestions: string[] = [];
  mode: ChatMode = 'quick';
  crossTabNotice = '';

  readonly sse = new SseClient();
  readonly talks = new Talks();
  readonly list = new ConversationList((event) => this.note(event));
  readonly turns = new Turns((place) => this.talks.addNote(place, t('assistantTurnTimeout')));
  /**
   * The question asked last, to which `onAccepted` turns when an event names none.
   */
  private pendingLocalId = '';
  private noticeTimer?: ReturnType<typeof setTimeout>;
  /**
   * Compared by identity, not by content, so that a load can tell whether a later one has replaced
   * it.
   */
  private lastLoad = { conversationId: '', limit: PAGE_SIZE };

  constructor() {
    // `autoBind` is what lets `connect` hand over methods such as `this.onTyping` bare; without it
    // they would lose `this`.
    makeAutoObservable<AssistantStore, PrivateFields>(
      this,
      {
        earlierLoaded: observableRef,
        hasMoreHistory: observableRef,
        suggestions: observableRef,
        sse: false,
        talks: false,
        list: false,
        turns: false,
        pendingLocalId: false,
        noticeTimer: false,
        lastLoad: false,
      },
      { autoBind: true },
    );
  }

  get activeMessages() {
    return this.talks.of(this.activeId);
  }

  get activeConversation() {
    return this.list.find(this.activeId);
  }

  /**
   * Looks at the open conversation alone, so a turn that runs in another one doesn't block asking
   * here.
   */
  get sending() {
    return Boolean(this.turns.of(this.activeId));
  }

  get typing() {
    return Boolean(this.turns.of(this.activeId)?.typing);
  }

  get pipeline() {
    return this.turns.of(this.activeId)?.pipeline;
  }

  get readonly() {
    return this.linkState === 'superseded' || this.linkState === 'invalid';
  }

  get isBusy() {
    return this.sending;
  }

  get canSend() {
    return !this.readonly && !this.isBusy;
  }

  note(event: string) {
    this.lastEvent = event;
  }

  // --- The window -------------------------------------------------------------------------------

  open() {
    this.connect();
    return this.openNewest();
  }

  dispose() {
    this.sse.stop();
    this.turns.dispose();
    clearTimeout(this.noticeTimer);
  }

  connect() {
    this.sse.start({
      onLinkState: this.setLinkState,
      onConnected: this.onConnected,
      onSessionRefreshed: () => this.note('session_refreshed'),
      onSuperseded: this.onSuperseded,
      // Not awaited: `catchUpWith` swallows its own request failures.
      onReconnected: (since) => void this.catchUp(since),
      onAccepted: this.onAccepted,
      onTyping: this.onTyping,
      onAgentStep: this.onAgentStep,
      onReplyDelta: this.onReplyDelta,
      onMessage: this.onMessage,
      onMessageCard: this.onMessageCard,
      onServerError: this.onServerError,
      onSessionInvalid: this.onSessionInvalid,
    });
  }

  setLinkState(state: LinkState) {
    this.linkState = state;
  }

  /**
   * Without `at` the parsed time is NaN, and `learnTime` gets it as it is, here and in
   * `onMessage`.
   */
  onConnected({ displayName, at }: { displayName?: string; at?: string }) {
    this.displayName = displayName ?? '';
    this.talks.learnTime(Date.parse(at ?? ''));
  }

  /**
   * Leaves `linkState` alone, unlike `onSessionInvalid`: the window turns read-only only when
   * `setLinkState` is told 'superseded'.
   */
  onSuperseded() {
    this.supersededAt = Date.now();
    this.turns.finishAll();
  }

  onSessionInvalid() {
    this.linkState = 'invalid';
    this.turns.finishAll();
  }

  // --- Asking -----------------------------------------------------------------------------------

  setDraft(text: string) {
    this.draft = text;
  }

  setMode(mode: ChatMode) {
    this.mode = mode;
  }

  loadSuggestions() {
    return loadInBackground(async () => {
      const suggestions = await AssistantApi.suggestions();
      runInAction(() => {
        // Empty ones go before the cut, so they take no place: ten with three empty give seven,
        // not five.
        this.suggestions = suggestions.filter(Boolean).slice(0, MOST_SUGGESTIONS);
      });
    });
  }

  async send(text = this.draft) {
    const question = text.trim();
    if (!question || !this.canSend) return;
    // Set before anything is awaited, so that `openNewest`, if it is still reading the list, finds
    // a conversation open and leaves it.
    if (!this.activeId) this.activeId = newConversationId();
    // A suggestion that is tapped leaves what stands half written.
    if (text === this.draft) this.draft = '';
    await this.ask(this.activeId, localId('u'), question);
  }

  /** The question keeps its name, so that it is asked once even if it had arrived. */
  async resend({ id, text }: Message) {
    if (!this.canSend) return;
    const { activeId } = this;
    // `ask` appends a message with the same id, so the failed one has to go first or it would
    // stand there twice.
    this.talks.removeMessage(activeId, id);
    const askedAt = await this.ask(activeId, id, text);
    // If the question had arrived the first time, its answer may be written already and is then
    // read from the history. Without a server time, as after another failure, there is nothing to
    // start from.
    if (askedAt) await this.catchUpWith(activeId, askedAt);
  }

  /** Gives the server's time of the question, if it says one. */
  private async ask(conversationId: string, id: string, text: string) {
    // Set before the request, because the stream may report the acceptance before the request
    // returns.
    this.pendingLocalId = id;
    // From here `canSend` is false for this conversation, which keeps a second tap from asking
    // again.
    this.turns.begin(conversationId, id);
    // Provisional, until `accept` puts the server's time in its place.
    const createdAt = this.talks.now();
    const status = t('assistantSending');
    this.talks.appendMessage(conversationId, { id, role: 'user', text, createdAt, status });
    try {
      const question = { text, conversationId, enableCards: true, hashKey: id };
      const sent = await AssistantApi.sendMessage(question);
      this.accept(conversationId, id, sent);
      this.list.bumpConversation(conversationId, text, sent.createdAt ?? createdAt);
      // The user may have stopped while the request was on its way; the server is told again now
      // that it has the question.
      if (this.turns.isStopped(id)) this.tellStopped(conversationId, id);
      return sent.createdAt;
    } catch (error) {
      this.fail(conversationId, id, error as AssistantApiError);
    }
  }

  /**
   * Runs for the reply to the request and for the stream's event, in either order. The event
   * brings no `createdAt`, so it leaves the time as it stands and ends before the clock and the
   * stream's mark are touched.
   */
  private accept(
    conversationId: string,
    id: string,
    { messageId, createdAt }: { messageId?: string; createdAt?: number },
  ) {
    // A stop that came before the server's name was known covered the local id only; this extends
    // it to `messageId`, by which `mergeHistory` filters.
    if (this.turns.isStopped(id)) this.turns.alsoStopped(messageId);
    const status = t('assistantAccepted');
    // `hasFailed: undefined` wipes a former failure, and a missing `createdAt` is left out so that
    // it doesn't overwrite the local time.
    const fields = { messageId, status, hasFailed: undefined, ...(createdAt && { createdAt }) };
    this.talks.patchLocal(conversationId, id, fields);
    if (!createdAt) return;
    this.talks.learnTime(createdAt);
    this.sse.markMessageAt(createdAt);
  }

  private fail(conversationId: string, id: string, { isAuth, message }: AssistantApiError) {
    // Only the answer to the request was lost: the stream has told that the question arrived.
    if (this.talks.find(conversationId, id)?.messageId) return;
    // The turn may belong to a later question: if the first is stopped, a second asked and then
    // the first request fails, the second goes on waiting.
    if (this.turns.of(conversationId)?.localId === id) this.turns.finishTurn(conversationId);
    const status = t('assistantSendFailed');
    this.talks.patchLocal(conversationId, id, { status, hasFailed: true });
    // Makes the window read-only through `readonly`; other failures only leave a note.
    if (isAuth) this.linkState = 'invalid';
    else this.talks.addNote(conversationId, message || status);
  }

  /** What is still on its way isn't heard any more; what stands there stays. */
  stopCurrentResponse() {
    const { activeId } = this;
    const turn = this.turns.of(activeId);
    if (!turn) return;
    const half = this.talks.answerOf(activeId, turn.messageId);
    // Marking the half answer whole makes `openPlaceOf` refuse the pieces that still arrive for
    // it.
    if (half) this.talks.patchLocal(activeId, half.id, { isWhole: true });
    // The question has no `messageId` before it is accepted; `accept` adds it to the stopped ones
    // later.
    this.turns.stop(activeId, this.talks.find(activeId, turn.localId)?.messageId);
    this.tellStopped(activeId, turn.localId);
  }

  private tellStopped(conversationId: string, id: string) {
    // An answer that goes on nevertheless isn't heard.
    AssistantApi.stop(conversationId, id).catch(() => undefined);
  }

  // --- What the stream tells --------------------------------------------------------------------

  /** Where an event belongs: without a name to the open conversation, while that waits for an answer. */
  private placeOf({ conversationId }: AssistantEvent) {
    // An empty string means that the event belongs nowhere; `openPlaceOf` turns it into undefined.
    return conversationId || (this.turns.isKnown(this.activeId) ? this.activeId : '');
  }

  private isUnwanted(event: AssistantEvent, place: string) {
    // The last argument is true while no answer with this `messageId` has been written in the
    // conversation.
    return this.turns.isUnwanted(event, place, !this.talks.answerOf(place, event.messageId));
  }

  /** The conversation in which something of an answer is still to be written. */
  private openPlaceOf(event: AssistantEvent) {
    const place = this.placeOf(event);
    // A piece that comes after the whole answer must not be added: "Hello" followed by a late "lo"
    // would read "Hellolo".
    const isDone = this.talks.answerOf(place, event.messageId)?.isWhole;
    return isDone || !place || this.isUnwanted(event, place) ? undefined : place;
  }

  onAccepted(event: AssistantEvent & { localId?: string }) {
    const { localId: id = this.pendingLocalId, messageId } = event;
    this.accept(this.placeOf(event), id, { messageId });
  }

  onTyping(event: AssistantEvent) {
    const place = this.openPlaceOf(event);
    if (place) this.turns.change(place, { typing: true });
  }

  onAgentStep(event: StepEvent) {
    const place = this.openPlaceOf(event);
    if (!place) return;
    this.note('agent_step');
    const label = normalizeAgentStepLabel(event);
    if (!label) return;
    const turn = this.turns.of(place);
    const pipeline = nextPipeline(turn?.pipeline, event, label, Date.now());
    // A step without a name keeps the one the turn already has.
    const { messageId = turn?.messageId } = event;
    // Copied out of the pipeline because `onReplyDelta` drops that with the first piece of text,
    // while `onMessage` still needs the time for the finished answer.
    const thinkingElapsedMs = pipeline.elapsedMs;
    this.turns.change(place, { pipeline, messageId, typing: false, thinkingElapsedMs });
  }

  onReplyDelta(event: AssistantEvent & { chunk?: string }) {
    const { messageId, chunk } = event;
    const place = messageId && chunk && this.openPlaceOf(event);
    if (!place) return;
    this.note('agent_reply_delta');
    // The first text replaces both the typing sign and the steps; `messageId` lets
    // `stopCurrentResponse` find the half answer.
    this.turns.change(place, { typing: false, pipeline: undefined, messageId });
    this.talks.writeAnswer(place, messageId, ({ text }) => ({ text: text + chunk }));
  }

  onMessage(event: AssistantEvent & { text?: string; at?: string }) {
    const { messageId, text = '' } = event;
    const place = this.placeOf(event);
    const at = Date.parse(event.at ?? '');
    this.talks.learnTime(at);
    // NaN counts as false, so a missing or unreadable `at` falls back to the time `talks` keeps.
    const createdAt = at || this.talks.now();
    const isUnwanted = place && this.isUnwanted(event, place);
    // Comes before the unwanted message is dropped, so the stream's mark moves on for that one
    // too.
    if (place) this.sse.markMessageAt(createdAt);
    if (isUnwanted) return;
    if (place && place === this.activeId) this.note('message');
    else this.showCrossTabNotice(event.conversationId ?? '');
    if (!place) return;
    // Read before `finishTurn`, which ends the turn that holds it.
    const thinkingElapsedMs = this.turns.of(place)?.thinkingElapsedMs;
    this.turns.finishTurn(place);
    // The final text replaces the streamed pieces; if it is empty, what was streamed stays.
    this.talks.writeAnswer(place, messageId, (answer) => ({
      text: text || answer.text,
      createdAt,
      isWhole: true,
      ...(thinkingElapsedMs && { thinkingElapsedMs }),
    }));
    this.list.bumpConversation(place, text, createdAt, false);
  }

  /** Cards may also follow a whole answer. */
  onMessageCard(event: AssistantEvent & { title?: string; rows?: unknown }) {
    // Uses `placeOf` rather than `openPlaceOf`, which would turn away a card for an answer that is
    // whole.
    const place = this.placeOf(event);
    if (!place || this.isUnwanted(event, place)) return;
    this.note('message_card');
    if (!event.messageId) return;
    this.talks.addCard(place, event.messageId, normalizeCard(event));
    this.turns.startTurn(place);
  }

  onServerError(event: AssistantEvent & { message?: string }) {
    const place = this.openPlaceOf(event);
    if (!place) return;
    this.note('error');
    this.turns.finishTurn(place);
    this.talks.addNote(place, event.message || t('assistantTurnFailed'));
  }

  showCrossTabNotice(conversation: string) {
    this.crossTabNotice = t('assistantCrossTabIgnored', { conversation: conversation || '—' });
    this.note('message · filtered');
    // Each notice starts its full time anew; otherwise the timer of an earlier one would wipe it
    // too soon.
    clearTimeout(this.noticeTimer);
    this.noticeTimer = setTimeout(() => {
      runInAction(() => {
        this.crossTabNotice = '';
      });
    }, NOTICE_MS);
  }

  // --- What was said before ---------------------------------------------------------------------

  /** Gives how many messages were new. An answer among them ends the turn that waits for it. */
  mergeHistory(conversationId: string, items: HistoryItem[]) {
    // Filtered before merging, or an answer the user stopped would come back with the next
    // history.
    const wanted = items.filter(({ messageId }) => !this.turns.isStopped(messageId));
    const added = this.talks.mergeHistory(conversationId, wanted);
    const turn = this.turns.of(conversationId);
    const question = this.talks.find(conversationId, turn?.localId);
    // An answer counts if it carries the turn's `messageId`, or if the question is accepted and
    // the answer isn't older. With a question at 1000, an answer at 1200 ends the turn, while one
    // at 900 belongs to something earlier.
    const isAnswered = wanted.some(({ role, messageId, createdAt }) => {
      const isLater = question?.messageId && createdAt >= question.createdAt;
      return role === 'assistant' && (isLater || (messageId && messageId === turn?.messageId));
    });
    if (turn && isAnswered) this.turns.finishTurn(conversationId);
    return added;
  }

  /** Fills in what was said while the link was broken. */
  async catchUp(since: number) {
    // A set, since the open conversation may be among the waiting ones and should be read once.
    const places = new Set([this.activeId, ...this.turns.waiting]);
    const reading = [...places].map((place) => {
      const question = this.talks.find(place, this.turns.of(place)?.localId);
      // Another conversation may have gone on meanwhile.
      return this.catchUpWith(place, Math.min(since, question?.createdAt ?? since));
    });
    await Promise.all(reading);
  }

  private async catchUpWith(conversationId: string, since: number) {
    // Also covers a window with no conversation open, where `catchUp` passes an empty id.
    if (!conversationId || !since) return;
    try {
      const items = await AssistantApi.history({ conversationId, since, limit: EARLIER_PAGE_SIZE });
      const count = this.mergeHistory(conversationId, items);
      if (count) this.talks.addNote(conversationId, t('assistantReconnectedFilled', { count }));
    } catch {
      // The next break or opening reads it.
    }
  }

  async loadHistory(conversationId: string, limit: number) {
    const load = { conversationId, limit };
    // Marks this load as the latest; `newConversation` puts its own object here to outdate it.
    this.lastLoad = load;
    this.loadingHistory = true;
    this.historyError = '';
    let failure = '';
    try {
      const items = await AssistantApi.history(load);
      runInAction(() => {
        this.mergeHistory(conversationId, items);
        // A full page is taken as a sign of more: 30 items of 30 give true, 12 give false.
        const hasMore = items.length >= limit;
        this.hasMoreHistory = { ...this.hasMoreHistory, [conversationId]: hasMore };
      });
      // Takes the last item as the newest, so the page has to run from old to new.
      const newest = items.at(-1);
      if (newest) this.sse.markMessageAt(newest.createdAt);
    } catch (error) {
      failure = (error as Error).message || t('assistantRequestFailed');
      this.note('history failed');
    }
    // Another conversation may be open by now.
    if (this.lastLoad !== load) return;
    runInAction(() => {
      this.historyError = failure;
      this.loadingHistory = false;
    });
  }

  /** Loads again what couldn't be loaded. */
  retryHistory() {
    const { conversationId, limit } = this.lastLoad;
    return this.loadHistory(conversationId, limit);
  }

  async loadEarlier() {
    const { activeId } = this;
    if (!activeId || this.earlierLoaded[activeId]) return;
    const before = this.activeMessages.length;
    // Asks for one larger page instead of the part before the oldest message. If 30 messages stood
    // there and 95 do afterwards, `earlierCount` is 65.
    await this.loadHistory(activeId, EARLIER_PAGE_SIZE);
    runInAction(() => {
      this.earlierCount = this.talks.of(activeId).length - before;
      this.earlierLoaded = { ...this.earlierLoaded, [activeId]: true };
      this.note('history');
    });
  }

  async vote(messageId: string | undefined, id: string, value: string) {
    const { activeId } = this;
    const former = this.talks.find(activeId, id);
    if (!former) return;
    // Giving the same vote again takes it back, which is sent as 'none'.
    const vote = former.vote === value ? 'none' : value;
    // Shown before the server answers; without a `messageId` it stays local.
    this.talks.patchLocal(activeId, id, { vote });
    if (!messageId) return;
    try {
      await AssistantApi.feedback(messageId, vote);
      this.note(`feedback ${vote}`);
    } catch {
      // Goes back only if this vote still stands: when the user has changed it meanwhile, the late
      // failure leaves the newer one.
      const isNewest = this.talks.find(activeId, id)?.vote === vote;
      if (isNewest) this.talks.patchLocal(activeId, id, { vote: former.vote });
    }
  }

  // --- Conversations ----------------------------------------------------------------------------

  /** Shows the newest conversation, or an empty one. */
  async openNewest() {
    this.loadSuggestions();
    await this.list.loadConversations();
    // The user may have asked something already.
    if (this.activeId) return;
    const { newest, listError } = this.list;
    if (newest) await this.openConversation(newest.id);
    else if (!listError) this.newConversation();
  }

  async openConversation(conversationId: string) {
    this.activeId = conversationId;
    this.earlierCount = 0;
    await this.loadHistory(conversationId, PAGE_SIZE);
  }

  newConversation() {
    const id = newConversationId();
    this.list.add(id, this.talks.now());
    this.activeId = id;
    this.draft = '';
    // What is still being read belongs to another conversation.
    this.lastLoad = { conversationId: id, limit: PAGE_SIZE };
    // The outdated load returns early and no longer clears this, so it has to happen here.
    this.loadingHistory = false;
    this.historyError = '';
    this.earlierCount = 0;
    this.note('new conversation');
  }

  async archive(conversationId: string) {
    // Started but not awaited, so the next conversation opens without waiting for the server.
    // `liveConversations` is read right after, so `setArchived` has to take this one out before it
    // first waits.
    const archiving = this.list.setArchived(conversationId, true);
    if (conversationId === this.activeId) {
      const [next] = this.list.liveConversations;
      if (next) this.openConversation(next.id);
      else this.newConversation();
    }
    await archiving;
    this.note('archived');
  }
}
