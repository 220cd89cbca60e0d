import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { AppStorage } from '../../core/AppStorage';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import type { ChatMode } from '../chat/InputBar';
import { AssistantApi, type AssistantApiError, normalizeCard } from './AssistantApi';
import { isValidConversationId, newConversationId } from './assistantConnection';
import type {
  AssistantEvent,
  Card,
  Conversation,
  HistoryItem,
  LinkState,
  Message,
  Pipeline,
  StepEvent,
} from './assistantTypes';
import { mergeMessages } from './mergeMessages';
import { nextPipeline } from './nextPipeline';
import { normalizeAgentStepLabel } from './normalizeAgentStepLabel';
import { SseClient } from './SseClient';
import { hhmm, isToday, listTimeText } from './timeTexts';

/** What goes on in a conversation from a question to the end of its answer. */
interface Turn {
  /** The question's; none where it was asked before this window opened. */
  localId: string;
  typing: boolean;
  pipeline?: Pipeline;
  thinkingElapsedMs: number;
  /** The answer's. */
  messageId?: string;
  /** Nobody wants to hear the rest. */
  isStopped?: boolean;
}

type ByConversation<T> = Record<string, T>;

const TURN_TIMEOUT_MS = 120_000;
const NOTICE_MS = 4200;
const PAGE_SIZE = 30;
const EARLIER_PAGE_SIZE = 100;
const MOST_SUGGESTIONS = 8;

const localId = (prefix: 'u' | 'a' | 's') =>
  [prefix, Date.now().toString(36), Math.random().toString(36).slice(2)].join('-');

const messageOf = (error: unknown) => (error as Error).message || t('assistantRequestFailed');

/** One open window of the assistant. */
export class AssistantStore {
  linkState: LinkState = 'connecting';
  displayName = '';
  supersededAt = 0;
  /** The newest of what happened, for whoever looks for a fault. */
  lastEvent = '';
  conversations: Conversation[] = [];
  activeId = '';
  loadingHistory = false;
  historyError = '';
  listError = '';
  earlierLoaded: ByConversation<boolean> = {};
  hasMoreHistory: ByConversation<boolean> = {};
  earlierCount = 0;
  messages: ByConversation<Message[]> = {};
  /** Each conversation waits for its own answer, whichever is open. */
  turns: ByConversation<Turn> = {};
  draft = '';
  suggestions: string[] = [];
  mode: ChatMode = 'quick';
  crossTabNotice = '';

  readonly sse = new SseClient();
  /** Cards that came before the first word of their answer. */
  private orphanCards = new Map<string, Card[]>();
  private pendingLocalId = '';
  /** Answers and questions that were stopped, by their ids. */
  private stopped = new Set<string>();
  /** How far this device's clock is behind the server's. */
  private clockLagMs?: number;
  private turnTimers = new Map<string, ReturnType<typeof setTimeout>>();
  private noticeTimer?: ReturnType<typeof setTimeout>;
  private lastLoad = { conversationId: '', limit: PAGE_SIZE };
  private listChanges = 0;

  constructor() {
    makeAutoObservable<AssistantStore, PrivateFields>(
      this,
      {
        ...{ conversations: observableRef, messages: observableRef, turns: observableRef },
        ...{ earlierLoaded: observableRef, hasMoreHistory: observableRef },
        ...{ suggestions: observableRef, sse: false, orphanCards: false, pendingLocalId: false },
        ...{ stopped: false, clockLagMs: false, turnTimers: false, noticeTimer: false },
        ...{ lastLoad: false, listChanges: false },
      },
      { autoBind: true },
    );
  }

  get activeMessages() {
    return this.messages[this.activeId] ?? [];
  }

  get activeConversation() {
    return this.conversations.find(({ id }) => id === this.activeId);
  }

  get liveConversations() {
    return this.conversations
      .filter(({ archived }) => !archived)
      .sort(
        (a, b) => Number(b.pinned ?? 0) - Number(a.pinned ?? 0) || b.lastActiveAt - a.lastActiveAt,
      );
  }

  get archivedConversations() {
    return this.conversations.filter(({ archived }) => archived);
  }

  /** The turn under way in the open conversation. */
  private get turn() {
    return this.runningTurn(this.activeId);
  }

  get sending() {
    return Boolean(this.turn);
  }

  get typing() {
    return Boolean(this.turn?.typing);
  }

  get pipeline() {
    return this.turn?.pipeline;
  }

  get readonly() {
    return this.linkState === 'superseded' || this.linkState === 'invalid';
  }

  get isBusy() {
    return Boolean(this.turn);
  }

  get canSend() {
    return !this.readonly && !this.isBusy;
  }

  // --- The link ---------------------------------------------------------------------------------

  connect() {
    this.sse.start({
      onLinkState: this.setLinkState,
      onConnected: this.onConnected,
      onSessionRefreshed: () => this.note('session_refreshed'),
      onSuperseded: this.onSuperseded,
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

  /** The window closes. */
  dispose() {
    this.sse.stop();
    clearTimeout(this.noticeTimer);
    for (const timer of this.turnTimers.values()) clearTimeout(timer);
  }

  setLinkState(state: LinkState) {
    this.linkState = state;
  }

  onConnected({ displayName, at }: { displayName?: string; at?: string }) {
    this.displayName = displayName ?? '';
    this.learnTime(Date.parse(at ?? ''));
  }

  onSuperseded() {
    this.supersededAt = Date.now();
    this.endTurns();
  }

  onSessionInvalid() {
    this.linkState = 'invalid';
    this.endTurns();
  }

  /** No answer comes here any more. */
  private endTurns() {
    for (const conversationId of Object.keys(this.turns)) {
      if (this.runningTurn(conversationId)) this.finishTurn(conversationId);
    }
  }

  note(name: string) {
    this.lastEvent = name;
  }

  // --- Asking -----------------------------------------------------------------------------------

  setDraft(text: string) {
    this.draft = text;
  }

  setMode(mode: ChatMode) {
    this.mode = mode;
  }

  async send(text = this.draft) {
    const question = text.trim();
    if (!question || !this.canSend) return;
    if (!this.activeId) this.activeId = newConversationId();
    // A suggestion that is tapped leaves what stands half written.
    if (text === this.draft) this.draft = '';
    await this.ask(this.activeId, localId('u'), question);
  }

  /** The question keeps its name, so that it is asked once even if it had arrived. */
  async resend({ id, text }: Message) {
    if (!this.canSend) return;
    const conversationId = this.activeId;
    this.setMessages(conversationId, (known) => known.filter((message) => message.id !== id));
    const askedAt = await this.ask(conversationId, id, text);
    if (askedAt) await this.catchUpWith(conversationId, askedAt);
  }

  /** Gives the server's time of the question, if it says one. */
  private async ask(conversationId: string, id: string, text: string) {
    this.pendingLocalId = id;
    this.changeTurn(conversationId, { localId: id }, true);
    const createdAt = this.now();
    const status = t('assistantSending');
    this.appendMessage(conversationId, { id, role: 'user', text, createdAt, status });
    try {
      const question = { text, conversationId, enableCards: true, hashKey: id };
      const sent = await AssistantApi.sendMessage(question);
      runInAction(() => {
        this.accept(conversationId, id, sent);
        this.bumpConversation(conversationId, text, sent.createdAt ?? createdAt);
      });
      if (this.stopped.has(id)) this.tellStopped(conversationId, id);
      return sent.createdAt;
    } catch (error) {
      runInAction(() => this.fail(conversationId, id, error as AssistantApiError));
    }
  }

  private accept(
    conversationId: string,
    id: string,
    { messageId, createdAt }: { messageId?: string; createdAt?: number },
  ) {
    if (messageId && this.stopped.has(id)) this.stopped.add(messageId);
    const status = t('assistantAccepted');
    const time = createdAt && { createdAt };
    this.patchLocal(id, { messageId, status, hasFailed: undefined, ...time }, conversationId);
    if (!createdAt) return;
    this.learnTime(createdAt);
    this.sse.markMessageAt(createdAt);
  }

  private fail(conversationId: string, id: string, { isAuth, message }: AssistantApiError) {
    // Only the answer to the request was lost: the stream has told that the question arrived.
    if (this.messages[conversationId]?.find((known) => known.id === id)?.messageId) return;
    if (this.turns[conversationId]?.localId === id) this.finishTurn(conversationId);
    this.patchLocal(id, { status: t('assistantSendFailed'), hasFailed: true }, conversationId);
    if (isAuth) this.linkState = 'invalid';
    else this.noteInTalk(conversationId, message || t('assistantSendFailed'));
  }

  /** What is still on its way isn't heard any more; what stands there stays. */
  stopCurrentResponse() {
    const turn = this.turn;
    if (!turn) return;
    const conversationId = this.activeId;
    const question = this.activeMessages.find(({ id }) => id === turn.localId);
    for (const id of [turn.localId, question?.messageId, turn.messageId]) {
      if (id) this.stopped.add(id);
    }
    const half = this.answerOf(conversationId, turn.messageId);
    if (half) this.patchLocal(half.id, { isWhole: true });
    this.finishTurn(conversationId);
    this.turns = { ...this.turns, [conversationId]: { ...turn, isStopped: true } };
    this.tellStopped(conversationId, turn.localId);
  }

  private tellStopped(conversationId: string, id: string) {
    // An answer that goes on nevertheless isn't heard.
    AssistantApi.stop(conversationId, id).catch(() => undefined);
  }

  // --- Turns ------------------------------------------------------------------------------------

  private runningTurn(conversationId: string) {
    const turn = this.turns[conversationId];
    return turn?.isStopped ? undefined : turn;
  }

  private changeTurn(conversationId: string, fields: Partial<Turn>, isNew = false) {
    const known = !isNew && this.runningTurn(conversationId);
    const turn = { localId: '', typing: false, thinkingElapsedMs: 0, ...known, ...fields };
    this.turns = { ...this.turns, [conversationId]: turn };
    this.startTurn(conversationId);
  }

  /** Waits anew with whatever comes of the turn: a long answer isn't late. */
  startTurn(conversationId = this.activeId) {
    clearTimeout(this.turnTimers.get(conversationId));
    const giveUp = () => {
      if (!this.runningTurn(conversationId)) return;
      this.finishTurn(conversationId);
      this.noteInTalk(conversationId, t('assistantTurnTimeout'));
    };
    this.turnTimers.set(conversationId, setTimeout(giveUp, TURN_TIMEOUT_MS));
  }

  finishTurn(conversationId = this.activeId) {
    clearTimeout(this.turnTimers.get(conversationId));
    const { [conversationId]: _ended, ...others } = this.turns;
    this.turns = others;
  }

  /** Where an event belongs: without a name to the open conversation, while that waits for an answer. */
  private placeOf({ conversationId }: AssistantEvent) {
    return conversationId || (this.turns[this.activeId] ? this.activeId : '');
  }

  /** Belongs to an answer that was stopped. Until the next question, whatever is new does. */
  private isUnwanted({ messageId, replyTo }: AssistantEvent, place: string) {
    const known = this.messages[place]?.some((message) => message.messageId === messageId);
    const isRest = this.turns[place]?.isStopped && !known;
    if (messageId && (isRest || (replyTo && this.stopped.has(replyTo))))
      this.stopped.add(messageId);
    return Boolean(isRest || (messageId && this.stopped.has(messageId)));
  }

  /** The conversation in which something of an answer is still to be written. */
  private openPlaceOf(event: AssistantEvent) {
    const place = this.placeOf(event);
    const isDone = this.answerOf(place, event.messageId)?.isWhole;
    return isDone || !place || this.isUnwanted(event, place) ? undefined : place;
  }

  private answerOf(conversationId: string, messageId: string | undefined) {
    if (!messageId) return;
    return this.messages[conversationId]?.find((message) => message.messageId === messageId);
  }

  // --- What the stream tells --------------------------------------------------------------------

  onAccepted(event: AssistantEvent & { localId?: string }) {
    const { localId: id = this.pendingLocalId, messageId } = event;
    this.accept(this.placeOf(event), id, { messageId });
  }

  onTyping(event: AssistantEvent) {
    const place = this.openPlaceOf(event);
    if (place) this.changeTurn(place, { typing: true });
  }

  onAgentStep(event: StepEvent) {
    const place = this.openPlaceOf(event);
    if (!place) return;
    this.note('agent_step');
    const label = normalizeAgentStepLabel(event);
    if (!label) return;
    const pipeline = nextPipeline(this.turns[place]?.pipeline, event, label, Date.now());
    const { messageId = this.turns[place]?.messageId } = event;
    this.changeTurn(place, {
      ...{ pipeline, messageId, typing: false, thinkingElapsedMs: pipeline.elapsedMs },
    });
  }

  onReplyDelta(event: AssistantEvent & { chunk?: string }) {
    const { messageId, chunk } = event;
    const place = messageId && chunk && this.openPlaceOf(event);
    if (!place) return;
    this.note('agent_reply_delta');
    this.changeTurn(place, { typing: false, pipeline: undefined, messageId });
    const answer = this.answerOf(place, messageId);
    if (answer) this.patchLocal(answer.id, { text: answer.text + chunk }, place);
    else this.beginAnswer(place, messageId, { text: chunk });
  }

  onMessage(event: AssistantEvent & { text?: string; at?: string }) {
    const { messageId, text = '' } = event;
    const place = this.placeOf(event);
    const told = Date.parse(event.at ?? '');
    this.learnTime(told);
    const createdAt = told || this.now();
    if (place && this.isUnwanted(event, place)) {
      this.sse.markMessageAt(createdAt);
      return;
    }
    if (!place || place !== this.activeId) this.showCrossTabNotice(event.conversationId ?? '');
    else this.note('message');
    if (!place) return;
    const thinkingElapsedMs = this.turns[place]?.thinkingElapsedMs || undefined;
    this.finishTurn(place);
    const answer = this.answerOf(place, messageId);
    const whole = { createdAt, isWhole: true, ...(thinkingElapsedMs && { thinkingElapsedMs }) };
    if (answer) this.patchLocal(answer.id, { ...whole, text: text || answer.text }, place);
    else this.beginAnswer(place, messageId, { ...whole, text });
    this.sse.markMessageAt(createdAt);
    this.bumpConversation(place, text, createdAt, false);
  }

  onMessageCard(event: AssistantEvent & { title?: string; rows?: unknown }) {
    const { messageId } = event;
    const place = this.openPlaceOf(event);
    if (!place) return;
    this.note('message_card');
    if (!messageId) return;
    const card = normalizeCard(event);
    const answer = this.answerOf(place, messageId);
    if (answer) this.patchLocal(answer.id, { cards: [...(answer.cards ?? []), card] }, place);
    else this.orphanCards.set(messageId, [...(this.orphanCards.get(messageId) ?? []), card]);
    this.startTurn(place);
  }

  onServerError(event: AssistantEvent & { message?: string }) {
    const place = this.openPlaceOf(event);
    if (!place) return;
    this.note('error');
    this.finishTurn(place);
    this.noteInTalk(place, event.message || t('assistantTurnFailed'));
  }

  showCrossTabNotice(conversation: string) {
    this.crossTabNotice = t('assistantCrossTabIgnored', { conversation: conversation || '—' });
    this.note('message · filtered');
    clearTimeout(this.noticeTimer);
    this.noticeTimer = setTimeout(() => {
      runInAction(() => {
        this.crossTabNotice = '';
      });
    }, NOTICE_MS);
  }

  // --- Messages ---------------------------------------------------------------------------------

  /** The server's time, as far as it is known: a clock that is wrong would put answers above their questions. */
  private now() {
    return Date.now() + (this.clockLagMs ?? 0);
  }

  /** Whatever it tells has happened already, so the newest it tells is the nearest. */
  private learnTime(serverMs: number) {
    const lagMs = serverMs - Date.now();
    if (lagMs) this.clockLagMs = Math.max(this.clockLagMs ?? lagMs, lagMs);
  }

  private setMessages(conversationId: string, change: (known: Message[]) => Message[]) {
    const known = this.messages[conversationId] ?? [];
    this.messages = { ...this.messages, [conversationId]: change(known) };
  }

  appendMessage(conversationId: string, message: Message) {
    this.setMessages(conversationId, (known) => [...known, message]);
  }

  private beginAnswer(place: string, messageId: string | undefined, fields: Partial<Message>) {
    const cards = messageId ? this.orphanCards.get(messageId) : undefined;
    if (messageId) this.orphanCards.delete(messageId);
    this.appendMessage(place, {
      ...{ id: localId('a'), messageId, role: 'assistant', text: '', createdAt: this.now(), cards },
      ...fields,
    });
  }

  /** The application itself says something in a talk. */
  private noteInTalk(conversationId: string, text: string) {
    const createdAt = this.now();
    this.appendMessage(conversationId, { id: localId('s'), role: 'system', text, createdAt });
  }

  patchLocal(id: string, patch: Partial<Message>, conversationId = this.activeId) {
    if (!this.messages[conversationId]?.some((message) => message.id === id)) return;
    this.setMessages(conversationId, (known) =>
      known.map((message) => (message.id === id ? { ...message, ...patch } : message)),
    );
  }

  /** Gives how many messages were new. */
  mergeHistory(conversationId: string, items: HistoryItem[]) {
    const wanted = items.filter(({ messageId }) => !messageId || !this.stopped.has(messageId));
    const known = this.messages[conversationId] ?? [];
    const { messages, added } = mergeMessages(known, wanted);
    if (messages !== known) this.messages = { ...this.messages, [conversationId]: messages };
    const turn = this.runningTurn(conversationId);
    const question = messages.find(({ id, messageId }) => messageId && id === turn?.localId);
    const isAnswered = wanted.some(
      ({ role, messageId, createdAt }) =>
        role === 'assistant' &&
        ((messageId && messageId === turn?.messageId) ||
          (question && createdAt >= question.createdAt)),
    );
    if (turn && isAnswered) this.finishTurn(conversationId);
    return added;
  }

  /** Fills in what was said while the link was broken. */
  async catchUp(since: number) {
    const places = new Set([this.activeId, ...Object.keys(this.turns)]);
    const reading = [...places].map((place) => {
      const turn = this.runningTurn(place);
      const question = this.messages[place]?.find(({ id }) => id === turn?.localId);
      // Another conversation may have gone on meanwhile.
      return this.catchUpWith(place, Math.min(since, question?.createdAt ?? since));
    });
    await Promise.all(reading);
  }

  private async catchUpWith(conversationId: string, since: number) {
    if (!conversationId || !since) return;
    try {
      const items = await AssistantApi.history({ conversationId, since, limit: EARLIER_PAGE_SIZE });
      runInAction(() => {
        const count = this.mergeHistory(conversationId, items);
        if (count) this.noteInTalk(conversationId, t('assistantReconnectedFilled', { count }));
      });
    } catch {
      // The next break or opening reads it.
    }
  }

  async loadHistory(conversationId: string, limit: number) {
    const load = { conversationId, limit };
    this.lastLoad = load;
    this.loadingHistory = true;
    this.historyError = '';
    try {
      const items = await AssistantApi.history(load);
      runInAction(() => {
        this.mergeHistory(conversationId, items);
        const hasMore = items.length >= limit;
        this.hasMoreHistory = { ...this.hasMoreHistory, [conversationId]: hasMore };
        const newest = items.at(-1);
        if (newest) this.sse.markMessageAt(newest.createdAt);
      });
    } catch (error) {
      runInAction(() => {
        if (this.lastLoad === load) this.historyError = messageOf(error);
        this.note('history failed');
      });
    } finally {
      runInAction(() => {
        if (this.lastLoad === load) this.loadingHistory = false;
      });
    }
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
    await this.loadHistory(activeId, EARLIER_PAGE_SIZE);
    runInAction(() => {
      this.earlierCount = (this.messages[activeId]?.length ?? 0) - before;
      this.earlierLoaded = { ...this.earlierLoaded, [activeId]: true };
      this.note('history');
    });
  }

  async vote(messageId: string | undefined, id: string, value: string) {
    const { activeId } = this;
    const message = this.activeMessages.find((known) => known.id === id);
    if (!message) return;
    const vote = message.vote === value ? 'none' : value;
    this.patchLocal(id, { vote });
    if (!messageId) return;
    try {
      await AssistantApi.feedback(messageId, vote);
      this.note(`feedback ${vote}`);
    } catch {
      const isNewest = this.messages[activeId]?.some(
        (known) => known.id === id && known.vote === vote,
      );
      if (isNewest) this.patchLocal(id, { vote: message.vote }, activeId);
    }
  }

  // --- Conversations ----------------------------------------------------------------------------

  /** The window opens. */
  open() {
    this.connect();
    return this.openNewest();
  }

  /** Shows the newest conversation, or an empty one. */
  async openNewest() {
    this.loadSuggestions();
    await this.loadConversations();
    if (this.activeId) return;
    const [newest] = [...this.liveConversations].sort((a, b) => b.lastActiveAt - a.lastActiveAt);
    if (newest) await this.openConversation(newest.id);
    else if (!this.listError) this.newConversation();
  }

  async loadConversations(): Promise<void> {
    this.listError = '';
    const changes = this.listChanges;
    try {
      const list = await AssistantApi.conversations();
      const pinned = await this.loadPinned();
      // Renamed or archived meanwhile: this list doesn't know it yet.
      if (changes !== this.listChanges) return await this.loadConversations();
      runInAction(() => {
        const known = new Set(list.map(({ id }) => id));
        const own = this.conversations.filter(({ id }) => !known.has(id));
        const told = list.map((row) => ({ ...row, pinned: pinned.includes(row.id) }));
        this.conversations = [...own, ...told];
      });
    } catch (error) {
      runInAction(() => {
        this.listError = messageOf(error);
        this.note('conversations failed');
      });
    }
  }

  async loadSuggestions() {
    const suggestions = await AssistantApi.suggestions().catch(() => []);
    runInAction(() => {
      this.suggestions = suggestions.filter(Boolean).slice(0, MOST_SUGGESTIONS);
    });
  }

  async openConversation(conversationId: string) {
    this.activeId = conversationId;
    this.earlierCount = 0;
    await this.loadHistory(conversationId, PAGE_SIZE);
  }

  newConversation() {
    const conversation = this.emptyConversation(newConversationId(), Date.now());
    this.conversations = [conversation, ...this.conversations];
    this.messages = { ...this.messages, [conversation.id]: [] };
    this.activeId = conversation.id;
    this.draft = '';
    this.historyError = '';
    this.earlierCount = 0;
    this.note('new conversation');
  }

  private emptyConversation(id: string, now: number): Conversation {
    const times = { lastActiveAt: now, createdAt: now };
    const title = t('assistantNewConversation');
    return { id, title, turnCount: 0, ...times, preview: '', archived: false };
  }

  patchConversation(conversationId: string, fields: Partial<Conversation>) {
    this.conversations = this.conversations.map((conversation) =>
      conversation.id === conversationId ? { ...conversation, ...fields } : conversation,
    );
  }

  /** Something was said in it: it is the newest one now. */
  bumpConversation(conversationId: string, text: string, time: number, isQuestion = true) {
    const known = this.conversations.find(({ id }) => id === conversationId);
    const conversation = known ?? this.emptyConversation(conversationId, time);
    if (!known) this.conversations = [conversation, ...this.conversations];
    this.patchConversation(conversationId, {
      preview: text || conversation.preview,
      lastActiveAt: time,
      turnCount: conversation.turnCount + (isQuestion ? 1 : 0),
    });
  }

  async rename(conversationId: string, given: string) {
    const title = given.trim();
    const former = this.conversations.find(({ id }) => id === conversationId)?.title;
    if (!title) return;
    await this.changeList(
      conversationId,
      { title },
      { title: former },
      AssistantApi.rename(conversationId, title),
    );
    this.note('renamed');
  }

  async archive(conversationId: string) {
    const isOpen = conversationId === this.activeId;
    const archiving = this.changeList(
      conversationId,
      { archived: true },
      { archived: false },
      AssistantApi.archive(conversationId),
    );
    const [next] = this.liveConversations;
    if (isOpen && next) this.openConversation(next.id);
    else if (isOpen) this.newConversation();
    await archiving;
    this.note('archived');
  }

  unarchive(conversationId: string) {
    return this.changeList(
      conversationId,
      { archived: false },
      { archived: true },
      AssistantApi.archive(conversationId, false),
    );
  }

  /** Shows a change at once, and takes it back if the server doesn't do it. */
  private async changeList(
    conversationId: string,
    change: Partial<Conversation>,
    former: Partial<Conversation>,
    saving: Promise<unknown>,
  ) {
    this.patchConversation(conversationId, change);
    this.listChanges += 1;
    try {
      await saving;
    } catch (error) {
      this.patchConversation(conversationId, former);
      throw error;
    } finally {
      this.listChanges += 1;
    }
  }

  /** Each user's own, on this device. */
  private get pinnedKey() {
    const { unitId, userId } = stores.commonStore;
    return ['assistantPinned', unitId, userId].join('-');
  }

  async loadPinned() {
    try {
      return await AppStorage.load<string[]>({ key: this.pinnedKey });
    } catch (error) {
      if ((error as Error).name === 'NotFoundError') return [];
      throw error;
    }
  }

  async togglePin(conversationId: string) {
    const conversation = this.conversations.find(({ id }) => id === conversationId);
    if (!conversation) return;
    const pinned = !conversation.pinned;
    this.patchConversation(conversationId, { pinned });
    const data = this.conversations.filter((one) => one.pinned).map(({ id }) => id);
    await AppStorage.save({ key: this.pinnedKey, data });
    this.note(pinned ? 'pinned' : 'unpinned');
  }

  timeText = hhmm;
  listTimeText = listTimeText;
  isToday = isToday;
  isValidConversationId = isValidConversationId;
}

type PrivateFields =
  | 'orphanCards'
  | 'pendingLocalId'
  | 'stopped'
  | 'clockLagMs'
  | 'turnTimers'
  | 'noticeTimer'
  | 'lastLoad'
  | 'listChanges';
