import { makeAutoObservable, observableRef } from 'mobx';
import type { Card, HistoryItem, Message } from './assistantTypes';
import { localId } from './localId';
import { mergeMessages } from './mergeMessages';

const NOTHING: Message[] = [];

/** What was said in each conversation, the oldest first. */
export class Talks {
  messages: Record<string, Message[]> = {};
  /** Cards that came before the first word of their answer. */
  private orphanCards = new Map<string, Card[]>();
  /** How far this device's clock is behind the server's. */
  private clockLagMs?: number;

  constructor() {
    makeAutoObservable<Talks, 'orphanCards' | 'clockLagMs'>(this, {
      messages: observableRef,
      orphanCards: false,
      clockLagMs: false,
    });
  }

  of(conversationId: string) {
    return this.messages[conversationId] ?? NOTHING;
  }

  find(conversationId: string, id: string | undefined) {
    return this.of(conversationId).find((message) => message.id === id);
  }

  answerOf(conversationId: string, messageId: string | undefined) {
    if (!messageId) return;
    return this.of(conversationId).find((message) => message.messageId === messageId);
  }

  /** The server's time, as far as it is known: a clock that is wrong would put answers above their questions. */
  now() {
    return Date.now() + (this.clockLagMs ?? 0);
  }

  /** Whatever the server tells has happened already, so the latest time that it tells is the nearest. */
  learnTime(serverMs: number) {
    const lagMs = serverMs - Date.now();
    if (lagMs) this.clockLagMs = Math.max(this.clockLagMs ?? lagMs, lagMs);
  }

  private setMessages(conversationId: string, messages: Message[]) {
    this.messages = { ...this.messages, [conversationId]: messages };
  }

  appendMessage(conversationId: string, message: Message) {
    this.setMessages(conversationId, [...this.of(conversationId), message]);
  }

  removeMessage(conversationId: string, id: string) {
    const others = this.of(conversationId).filter((message) => message.id !== id);
    this.setMessages(conversationId, others);
  }

  patchLocal(conversationId: string, id: string, patch: Partial<Message>) {
    if (!this.find(conversationId, id)) return;
    const changed = this.of(conversationId).map((message) =>
      message.id === id ? { ...message, ...patch } : message,
    );
    this.setMessages(conversationId, changed);
  }

  /** Writes into an answer, which begins with it if need be. */
  writeAnswer(
    conversationId: string,
    messageId: string | undefined,
    write: (answer: Message) => Partial<Message>,
  ) {
    const known = this.answerOf(conversationId, messageId);
    if (known) {
      this.patchLocal(conversationId, known.id, write(known));
      return;
    }
    const begun: Message = {
      id: localId('a'),
      messageId,
      role: 'assistant',
      text: '',
      createdAt: this.now(),
      cards: this.orphanCards.get(messageId ?? ''),
    };
    this.orphanCards.delete(messageId ?? '');
    this.appendMessage(conversationId, { ...begun, ...write(begun) });
  }

  addCard(conversationId: string, messageId: string, card: Card) {
    const answer = this.answerOf(conversationId, messageId);
    const known = (answer ? answer.cards : this.orphanCards.get(messageId)) ?? [];
    // The history may have told it already.
    if (known.some((one) => JSON.stringify(one) === JSON.stringify(card))) return;
    const cards = [...known, card];
    if (answer) this.patchLocal(conversationId, answer.id, { cards });
    else this.orphanCards.set(messageId, cards);
  }

  /** The application itself says something. */
  addNote(conversationId: string, text: string) {
    const createdAt = this.now();
    this.appendMessage(conversationId, { id: localId('s'), role: 'system', text, createdAt });
  }

  /** Gives how many messages were new. */
  mergeHistory(conversationId: string, items: HistoryItem[]) {
    const known = this.of(conversationId);
    const { messages, added } = mergeMessages(known, items);
    if (messages !== known) this.setMessages(conversationId, messages);
    return added;
  }
}
