import { makeAutoObservable, runInAction } from 'mobx';
import { t } from '../../core/texts/i18n';
import { AiTextApi } from './AiTextApi';
import { MessageType } from './MessageType';
import type { PromptKind } from './promptKinds';

export interface ChatMessage {
  id: number;
  type: (typeof MessageType)[keyof typeof MessageType];
  isFromSelf: boolean;
  text: string;
  /** Of the text that was asked for. */
  kind?: string;
  /** The questions that the user may choose from. */
  prompt?: PromptKind;
  /** The question that it answers. */
  answers?: number;
  /** Why a question wasn't answered to its end. */
  failure?: string;
}

/** A service that says nothing for so long has forgotten the question. */
export const SILENCE_MS = 60_000;
const MOST_EARLIER = 10;

/** Texts for the shop's customers, asked for and written in a talk that nobody keeps. */
export class ChatStore {
  messages: ChatMessage[] = [];
  draft = '';
  /** The question that is being answered. */
  private asking?: number = undefined;
  private lastId = 0;
  private end: (reason: string) => void = () => undefined;

  constructor() {
    makeAutoObservable<ChatStore, 'lastId' | 'end'>(this, { lastId: false, end: false });
  }

  get isBusy() {
    return this.asking !== undefined;
  }

  /** The answer of which more is on its way. */
  get growing(): ChatMessage | undefined {
    return this.messages.find(({ answers }) => answers !== undefined && answers === this.asking);
  }

  setDraft(text: string) {
    this.draft = text;
  }

  /** Puts the questions of a kind into the talk, in place of others from which nobody has chosen. */
  offer(prompt: PromptKind) {
    if (this.messages.at(-1)?.prompt) this.messages.pop();
    this.add({ type: MessageType.prompt, isFromSelf: false, text: prompt.desc, prompt });
  }

  sendDraft() {
    const question = this.draft.trim();
    if (!question || this.isBusy) return;
    this.draft = '';
    this.send(question);
  }

  send(question: string, kind?: string) {
    if (this.isBusy) return;
    const own = this.add({ type: MessageType.text, isFromSelf: true, text: question, kind });
    this.asking = own.id;
    this.ask(own);
  }

  /** Asks again, below all that was said since; half an answer goes. */
  retry({ id, text, kind }: ChatMessage) {
    if (this.isBusy) return;
    this.messages = this.messages.filter((one) => one.id !== id && one.answers !== id);
    this.send(text, kind);
  }

  stop() {
    this.end(t('aiTextStopped'));
  }

  private add(message: Omit<ChatMessage, 'id'>): ChatMessage {
    this.lastId += 1;
    this.messages.push({ ...message, id: this.lastId });
    return this.messages[this.messages.length - 1];
  }

  /** What was said before a question, without what came to nothing. */
  private earlierThan({ id }: ChatMessage) {
    const failed = new Set(this.messages.flatMap((one) => (one.failure ? one.id : [])));
    return this.messages
      .filter((one) => one.type === MessageType.text && one.id < id)
      .filter((one) => !failed.has(one.answers ?? one.id))
      .slice(-MOST_EARLIER)
      .map(({ isFromSelf, text }) => ({
        role: isFromSelf ? ('user' as const) : ('assistant' as const),
        content: text,
      }));
  }

  private async ask(question: ChatMessage) {
    const gone = new AbortController();
    let silence: ReturnType<typeof setTimeout> | undefined;
    const ended = new Promise<never>((_resolve, reject) => {
      this.end = (reason) => {
        reject(new Error(reason));
        gone.abort();
      };
    });
    const listen = () => {
      clearTimeout(silence);
      silence = setTimeout(() => this.end(t('requestTimeOut')), SILENCE_MS);
    };
    let answer: ChatMessage | undefined;
    const write = (piece: string) => {
      if (gone.signal.aborted) return;
      listen();
      runInAction(() => {
        const { text: type } = MessageType;
        answer ??= this.add({ type, isFromSelf: false, text: '', answers: question.id });
        answer.text += piece;
      });
    };
    listen();
    try {
      await Promise.race([ended, this.write(question, write, gone.signal)]);
    } catch (error) {
      runInAction(() => {
        question.failure = (error as Error).message;
      });
    } finally {
      clearTimeout(silence);
      gone.abort();
      this.end = () => undefined;
      runInAction(() => {
        this.asking = undefined;
      });
    }
  }

  /** The shop may have changed what it says about itself since the last question. */
  private async write(
    question: ChatMessage,
    onPiece: (piece: string) => void,
    signal: AbortSignal,
  ) {
    const { kind, text } = question;
    const messages = this.earlierThan(question);
    const { data } = await AiTextApi.selfConfig();
    if (signal.aborted) return;
    await AiTextApi.writeText(
      { kind, question: text, messages, config: data ?? {} },
      onPiece,
      signal,
    );
  }
}
