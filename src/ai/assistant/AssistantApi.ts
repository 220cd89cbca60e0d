/*
 * Sends the assistant's requests through the shared gateway and brings the replies into a form the
 * store can rely on. The methods of AssistantApi go through ask, which adds the connection's
 * parameters and the language and turns a failure into an AssistantApiError; lists then pass
 * through rowsOf, and history rows through toItem as well.
 */
import { i18n } from '../../core/texts/i18n';
import type { KZError } from '../../net/KZError';
import { NetClient } from '../../net/NetClient';
import type { Rows } from '../../net/operation';
import { speaksOfSession } from '../../net/sessionEnded';
import { connParams, gatewayUrl } from './assistantConnection';
import type { Card, Conversation, HistoryItem, Message } from './assistantTypes';

/** How the assistant's requests fail. */
export class AssistantApiError extends Error {
  override name = 'AssistantApiError';

  constructor(
    message: string,
    /** The gateway doesn't know the session any more. */
    readonly isAuth: boolean,
  ) {
    super(message);
  }
}

async function ask<Reply = unknown>(method: string, jsonParam: Record<string, unknown> = {}) {
  // Read at each call, so a request carries the session of that moment.
  const { sessionId, sn, up } = connParams();
  const apiKey = `vx-assistant-${method}`;
  // locale stands last and wins over one in jsonParam.
  const params = { apiKey, sessionId, sn, up, jsonParam: { ...jsonParam, locale: i18n.locale } };
  try {
    const { data } = await NetClient.post<Reply>(`${gatewayUrl()}/api.do`, params);
    return data;
  } catch (thrown) {
    const error = thrown as KZError;
    // An ended session can show itself as HTTP status 401 or in the error itself, so both are
    // checked.
    const isAuth = error.response?.status === 401 || speaksOfSession(error);
    throw new AssistantApiError(error.message, isAuth);
  }
}

/**
 * A reply without rows, or no reply at all, counts as an empty list; a failed request still
 * rejects.
 */
const rowsOf = async <Row>(reply: Promise<{ rows?: Row[] }>) => (await reply)?.rows ?? [];

const text = (given: unknown) => (given === undefined || given === null ? '' : String(given));

/** A card as it is told, or as it stands in the history. */
export function normalizeCard({ title, rows }: { title?: unknown; rows?: unknown }): Card {
  // Anything but an array gives a card without rows. A null row becomes an empty label and value,
  // while a value of 0 stays "0".
  const lines: ({ label?: unknown; value?: unknown } | null)[] = Array.isArray(rows) ? rows : [];
  return {
    title: text(title),
    rows: lines.map((row) => ({ label: text(row?.label), value: text(row?.value) })),
  };
}

/**
 * The spread comes first so that the cleaned fields replace the raw ones. A time that isn't a
 * number becomes 0.
 */
const toItem = (row: HistoryItem): HistoryItem => ({
  ...row,
  id: text(row.id),
  text: text(row.text),
  createdAt: Number(row.createdAt) || 0,
  cards: Array.isArray(row.cards) ? row.cards.map(normalizeCard) : [],
});

interface Question {
  text: string;
  conversationId: string;
  enableCards: boolean;
  /** The question's own name: sent again, it is the same question. */
  hashKey: string;
}

export const AssistantApi = {
  sendMessage: (question: Question) =>
    ask<{ messageId: string; createdAt?: number }>('send', { ...question }),

  stop: (conversationId: string, localId: string) => ask('stop', { conversationId, localId }),

  history: async (params: { conversationId: string; limit: number; since?: number }) =>
    (await rowsOf(ask<Rows<HistoryItem>>('history', params))).map(toItem),

  conversations: () => rowsOf(ask<Rows<Conversation>>('conversations')),

  suggestions: () => rowsOf(ask<Rows<string>>('suggestions')),

  rename: (conversationId: string, title: string) => ask('rename', { conversationId, title }),

  archive: (conversationId: string, archived = true) =>
    ask('archive', { conversationId, archived }),

  feedback: (messageId: string, vote: Message['vote']) => ask('feedback', { messageId, vote }),
};
