import { randomUUID } from 'node:crypto';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { annotate, insert, listRecords, type Rec, records } from '../core/records/record';

const CONVERSATION = 'assistantConversation';
const MESSAGE = 'assistantMessage';

/** As long as a title may be in a list. */
const TITLE_LENGTH = 40;
const PREVIEW_LENGTH = 60;

const shortened = (text: string, length: number) => [...text].slice(0, length).join('');

/** What an answer says, without the signs that form it. */
const plain = (text: string) =>
  text
    .split('\n')[0]
    .replace(/\\(.)|[*#`>]/g, '$1')
    .trim();

/** The application names a conversation itself, before anything is asked in it. */
const nameOf = (given: unknown) =>
  /^[\w-]{1,32}$/.test(String(given ?? '')) ? String(given) : refuse('会话编号不正确');

/** The caller's own conversation, new if need be. */
function conversationOf(given: unknown, session: Session): Rec<'assistantConversation'> {
  const conversation = nameOf(given);
  const { userId } = session;
  const [known] = records(CONVERSATION, { conversation, userId }, session);
  const startedAt = Date.now();
  const times = { startedAt, lastActiveAt: startedAt };
  const empty = { title: '', preview: '', turnCount: 0, archived: false, ...times };
  return known ?? insert(CONVERSATION, { conversation, userId, ...empty }, session);
}

export const changeConversation = (
  given: unknown,
  fields: Partial<Rec<'assistantConversation'>>,
  session: Session,
) => annotate(CONVERSATION, conversationOf(given, session).id, fields, session);

export const conversationsOf = (session: Session) =>
  records(CONVERSATION, { userId: session.userId }, session)
    .sort((a, b) => b.lastActiveAt - a.lastActiveAt)
    .map(({ conversation, startedAt, title, preview, turnCount, lastActiveAt, archived }) => ({
      id: conversation,
      createdAt: startedAt,
      title,
      preview,
      turnCount,
      lastActiveAt,
      archived,
    }));

/** Writes what was said, and brings its conversation to the top of the list. */
export function addMessage(
  conversationId: unknown,
  fields: Partial<Rec<'assistantMessage'>>,
  session: Session,
): Rec<'assistantMessage'> {
  const { id, conversation, title, turnCount } = conversationOf(conversationId, session);
  const { userId } = session;
  const at = Date.now();
  const isQuestion = fields.role === 'user';
  annotate(
    CONVERSATION,
    id,
    {
      lastActiveAt: at,
      preview: shortened(plain(fields.text), PREVIEW_LENGTH),
      title: title || shortened(fields.text, TITLE_LENGTH),
      turnCount: turnCount + (isQuestion ? 1 : 0),
    },
    session,
  );
  return insert(MESSAGE, { key: randomUUID(), ...fields, conversation, userId, at }, session);
}

/** The newest messages of a conversation, the oldest first. */
export function messagesOf(
  { conversationId, since, limit }: Fields<'conversationId' | 'since' | 'limit'>,
  session: Session,
) {
  const { userId } = session;
  const conversation = nameOf(conversationId);
  const asked = {
    conversation,
    userId,
    atGte: since,
    pageSize: Math.min(Number(limit) || 20, 100),
  };
  return listRecords(MESSAGE, asked, session)
    .rows.reverse()
    .map(({ id, key, role, text, at, cards, vote, localId }) => ({
      id: String(id),
      messageId: key,
      role,
      text,
      createdAt: at,
      cards: cards ?? [],
      vote,
      localId,
    }));
}

export function voteFor(key: unknown, vote: unknown, session: Session) {
  const known = { key: String(key), userId: session.userId, role: 'assistant' };
  const [message] = records(MESSAGE, known, session);
  if (!message) refuse('消息不存在');
  if (!['up', 'down', 'none'].includes(String(vote))) refuse('评价不正确');
  annotate(MESSAGE, message.id, { vote }, session);
}

/** Whether a question was stored: what a refused request wrote isn't there. */
export const isStored = ({ key }: Rec<'assistantMessage'>, session: Session) =>
  records(MESSAGE, { key }, session).length > 0;
