import { makeAutoObservable, observableRef } from 'mobx';
import type { AssistantEvent, Pipeline } from './assistantTypes';

/** What goes on in a conversation from a question to the end of its answer. */
export interface Turn {
  /** The question's; none where it was asked before this window opened. */
  localId: string;
  /** The answer's. */
  messageId?: string;
  typing: boolean;
  pipeline?: Pipeline;
  thinkingElapsedMs: number;
  /** Nobody wants to hear the rest. */
  isStopped?: boolean;
}

const TURN_TIMEOUT_MS = 120_000;

/** Each conversation waits for its own answer, whichever is open. */
export class Turns {
  private turns: Record<string, Turn> = {};
  /** Questions and answers that were stopped, by all their ids. */
  private stopped = new Set<string>();
  private timers = new Map<string, ReturnType<typeof setTimeout>>();

  constructor(private onTimeout: (conversationId: string) => void) {
    makeAutoObservable<Turns, 'turns' | 'stopped' | 'timers' | 'onTimeout'>(this, {
      turns: observableRef,
      stopped: false,
      timers: false,
      onTimeout: false,
    });
  }

  /** The turn that somebody waits for. */
  of(conversationId: string): Turn | undefined {
    const turn = this.turns[conversationId];
    return turn?.isStopped ? undefined : turn;
  }

  /** The conversations in which somebody waits. */
  get waiting() {
    return Object.keys(this.turns).filter((conversationId) => this.of(conversationId));
  }

  isKnown(conversationId: string) {
    return conversationId in this.turns;
  }

  begin(conversationId: string, localId: string) {
    this.setTurn(conversationId, { localId, typing: false, thinkingElapsedMs: 0 });
    this.startTurn(conversationId);
  }

  change(conversationId: string, fields: Partial<Turn>) {
    const turn = this.of(conversationId) ?? { localId: '', typing: false, thinkingElapsedMs: 0 };
    this.setTurn(conversationId, { ...turn, ...fields });
    this.startTurn(conversationId);
  }

  private setTurn(conversationId: string, turn: Turn) {
    this.turns = { ...this.turns, [conversationId]: turn };
  }

  /** Waits anew with whatever comes of the turn: a long answer isn't late. */
  startTurn(conversationId: string) {
    clearTimeout(this.timers.get(conversationId));
    const giveUp = () => {
      if (!this.of(conversationId)) return;
      this.finishTurn(conversationId);
      this.onTimeout(conversationId);
    };
    this.timers.set(conversationId, setTimeout(giveUp, TURN_TIMEOUT_MS));
  }

  finishTurn(conversationId: string) {
    clearTimeout(this.timers.get(conversationId));
    const { [conversationId]: _ended, ...others } = this.turns;
    this.turns = others;
  }

  finishAll() {
    for (const conversationId of this.waiting) this.finishTurn(conversationId);
  }

  stop(conversationId: string, questionId: string | undefined) {
    const turn = this.of(conversationId);
    if (!turn) return;
    for (const id of [turn.localId, questionId, turn.messageId]) if (id) this.stopped.add(id);
    clearTimeout(this.timers.get(conversationId));
    this.setTurn(conversationId, { ...turn, isStopped: true });
  }

  isStopped(id: string | undefined) {
    return Boolean(id && this.stopped.has(id));
  }

  /** The server calls a question or an answer that was stopped by another name. */
  alsoStopped(id: string | undefined) {
    if (id) this.stopped.add(id);
  }

  /** Belongs to an answer that was stopped. Until the next question, everything new does. */
  isUnwanted({ messageId, replyTo }: AssistantEvent, conversationId: string, isNew: boolean) {
    const isRest = isNew && Boolean(this.turns[conversationId]?.isStopped);
    if (isRest || this.isStopped(replyTo)) this.alsoStopped(messageId);
    return isRest || this.isStopped(messageId);
  }

  dispose() {
    for (const timer of this.timers.values()) clearTimeout(timer);
  }
}
