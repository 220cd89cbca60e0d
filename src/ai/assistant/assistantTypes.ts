export interface Card {
  title: string;
  rows: { label: string; value: string }[];
}

export interface Message {
  /** Its name on this device; the server knows a question by it too. */
  id: string;
  messageId?: string;
  /** "system" for what the application itself notes. */
  role: 'user' | 'assistant' | 'system';
  /** Of an answer, Markdown. */
  text: string;
  createdAt: number;
  /** What became of a question, in the user's words. */
  status?: string;
  hasFailed?: boolean;
  cards?: Card[];
  thinkingElapsedMs?: number;
  vote?: string;
  /** Nothing more belongs to it. */
  isWhole?: boolean;
}

export interface Conversation {
  id: string;
  title: string;
  turnCount: number;
  lastActiveAt: number;
  createdAt: number;
  preview: string;
  /** On this device only. */
  pinned?: boolean;
  archived: boolean;
}

export interface HistoryItem {
  id: string;
  messageId?: string;
  role: Message['role'];
  text: string;
  createdAt: number;
  cards: Card[];
  vote?: string;
  /** Under which name this device sent it. */
  localId?: string;
}

export interface Step {
  label: string;
  stepKey: string;
  state: 'active' | 'done';
  time: string;
  startedAt: number;
}

/** What the agent does before it speaks. */
export interface Pipeline {
  messageId: string;
  elapsedMs: number;
  steps: Step[];
}

export type LinkState =
  | 'open'
  | 'connecting'
  | 'reconnecting'
  /** Another window reads the answers now. */
  | 'superseded'
  | 'invalid'
  | 'disconnected';

/** Any field of what the stream tells may be missing. */
export interface AssistantEvent {
  conversationId?: string;
  /** Of the answer; of the question where that was accepted. */
  messageId?: string;
  /** The question's. */
  replyTo?: string;
}

export interface StepEvent extends AssistantEvent {
  step?: string;
  data?: unknown;
  elapsedMs?: number | string;
}
