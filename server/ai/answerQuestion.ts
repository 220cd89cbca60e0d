/*
 * Answers one stored question of the assistant: it streams steps and small pieces of text to the
 * login that asked, then stores the reply. The plan decides whether a report or the outside text
 * service supplies the text. Running answers sit in `underWay`, where stopAnswers and dropAnswers
 * set flags that the running function checks after its waits. A stopped answer keeps the part
 * already told, while a dropped one stores nothing.
 */
import { randomUUID } from 'node:crypto';
import { type Said, writeOutside } from '../core/background/textService';
import type { Session } from '../core/people/session';
import { atShop } from '../core/places/shopClock';
import { transaction } from '../core/records/db';
import type { Rec } from '../core/records/record';
import { planAnswer } from './answers';
import { isListening, tellAssistant } from './assistantStreams';
import { addMessage, isStored, messagesOf } from './conversations';

interface Answering {
  question: Rec<'assistantMessage'>;
  isStopped?: boolean;
  /** The server ends, and its database with it. */
  isDropped?: boolean;
}

/**
 * An entry goes in before the first event is told and leaves in the `finally` block, so a failed
 * answer doesn't stay here either.
 */
const underWay = new Set<Answering>();

const TASK = `You assist the owner of a clothing shop. You see none of the shop's figures but those in this talk: make up no others.
Answer briefly, in Markdown without links or pictures.`;
const MOST_EARLIER = 10;

/**
 * A text of 100 characters makes 13 pieces, the last one of 4; at 30 ms each they take about 0.4
 * seconds.
 */
const PIECE_LENGTH = 8;
const PIECE_MS = 30;
const STEP_MS = 300;

/** Somebody wants to read along. Nobody waits for an answer that isn't being read. */
const pause = (sessionId: string, ms: number) =>
  isListening(sessionId) && new Promise((resolve) => setTimeout(resolve, ms).unref());

const piecesOf = (text: string) =>
  Array.from({ length: Math.ceil(text.length / PIECE_LENGTH) }, (_, index) =>
    text.slice(index * PIECE_LENGTH, (index + 1) * PIECE_LENGTH),
  );

/** What was said up to a question. */
function talkBefore({ key, conversation }: Rec<'assistantMessage'>, session: Session): Said[] {
  const known = messagesOf({ conversationId: conversation }, session);
  // A question that isn't among the messages gives -1 + 1 = 0, and so an empty talk. Of 14
  // messages up to the question, the last 10 go out, the question itself among them.
  const end = known.findIndex(({ messageId }) => messageId === key) + 1;
  return known
    .slice(0, end)
    .slice(-MOST_EARLIER)
    .map(({ role, text }) => ({ role, content: text }));
}

/** Tells the steps and the text of an answer as they come, and keeps as much of it as was told. */
export async function answerQuestion(
  question: Rec<'assistantMessage'>,
  locale: unknown,
  session: Session,
) {
  if (!isStored(question, session)) return;
  const own: Answering = { question };
  underWay.add(own);
  const began = Date.now();
  const messageId = randomUUID();
  const about = { conversationId: question.conversation, messageId, replyTo: question.key };
  const tell = (name: string, event: object = {}) =>
    tellAssistant(session.id, name, { ...about, ...event });
  const step = (name: string, text?: string) =>
    tell('agent_step', {
      step: name,
      elapsedMs: Date.now() - began,
      ...(text && { data: { text } }),
    });
  let told = '';
  try {
    tell('accepted', { messageId: question.key, localId: question.localId });
    tell('typing');
    const plan = () => planAnswer(question.text, locale, session);
    const { step: lookUp, answer } = atShop(session, plan);
    // The second step names the report being looked up; without a report it is only `planned`.
    for (const [name, text] of [['understanding'], lookUp ? ['querying', lookUp] : ['planned']]) {
      await pause(session.id, STEP_MS);
      if (own.isStopped || own.isDropped) return;
      step(name, text);
    }
    await pause(session.id, STEP_MS);
    if (own.isStopped || own.isDropped) return;
    // For a known question the service isn't asked. If the service gives no text, `written` is
    // empty and the plan's own answer takes its place below.
    const written = lookUp
      ? undefined
      : await writeOutside(TASK, talkBefore(question, session), locale);
    // The service may have taken a while, so the flags are read again before anything is shown.
    if (own.isStopped || own.isDropped) return;
    const { text, card } = written ? { text: written } : atShop(session, answer);
    step('rendering');
    if (card) tell('message_card', card);
    for (const chunk of piecesOf(text)) {
      await pause(session.id, PIECE_MS);
      if (own.isDropped) return;
      // Leaving the loop, rather than the function, lets the part told so far be stored below.
      if (own.isStopped) break;
      told += chunk;
      tell('agent_reply_delta', { chunk });
    }
    if (!told) return;
    const cards = card ? [card] : [];
    const reply = { key: messageId, role: 'assistant', text: told, cards };
    const keep = () => addMessage(question.conversation, reply, session);
    // Nothing is awaited between the last look at `isDropped` and this write, so dropAnswers can't
    // come in between.
    const { at } = atShop(session, () => transaction(keep));
    // `text` is the whole answer, of which a stopped reader was told only a part.
    if (!own.isStopped) tell('message', { text, at: new Date(at).toISOString() });
  } catch (error) {
    console.error('An answer failed:', error);
    tell('error');
  } finally {
    underWay.delete(own);
  }
}

/** Ends the answer to one question, or all that are under way in a conversation. */
export function stopAnswers(conversation: string, localId: string | undefined, session: Session) {
  for (const answering of underWay) {
    const { question } = answering;
    const isMeant =
      question.userId === session.userId &&
      question.unitId === session.unitId &&
      question.conversation === conversation &&
      (!localId || question.localId === localId);
    // This only sets a mark: the answer ends at its own next check, which may come after a pause
    // or after the outside service has replied.
    if (isMeant) answering.isStopped = true;
  }
}

/**
 * Called as the server ends: each answer under way then returns at its next check, without
 * touching the database.
 */
export function dropAnswers() {
  for (const answering of underWay) answering.isDropped = true;
}
