/*
 * Offers the assistant's requests to the application, each behind assistantRight. Sending only
 * stores the question and returns its key; the answer is worked out afterwards and reaches the
 * reader by the stream or the history. The other requests stop answers, list or change
 * conversations, suggest questions and take votes.
 */
import type { Handlers } from '../../core/forms/handlers';
import { allow } from '../../core/people/rights';
import { refuse, writing } from '../../core/people/session';
import { once } from '../../core/records/once';
import { spokenNow } from '../../core/texts/say';
import { answerQuestion, stopAnswers } from '../answerQuestion';
import { suggestedQuestions } from '../answers';
import { assistantRight } from '../assistantStreams';
import {
  addMessage,
  changeConversation,
  conversationsOf,
  messagesOf,
  voteFor,
} from '../conversations';

const MOST_LETTERS = 2000;

const ask = once(({ text: given, conversationId, locale = spokenNow(), hashKey }, session) => {
  // Missing text and mere spaces both end up empty and are refused.
  const text = String(given ?? '').trim() || refuse('请输入问题');
  if (text.length > MOST_LETTERS) refuse(`问题过长，请控制在${MOST_LETTERS}字以内`);
  // The sender's `hashKey` is kept as `localId`, by which a later stop request can name this
  // question.
  const question = addMessage(conversationId, { role: 'user', text, localId: hashKey }, session);
  // Not before the question is stored.
  queueMicrotask(() => answerQuestion(question, locale, session));
  return { messageId: question.key, createdAt: question.at };
});

const rename = writing(({ conversationId, title: given }, session) => {
  const title = String(given ?? '').trim() || refuse('请输入名称');
  // A name the caller has no conversation for yet makes a new one, since the application may name
  // it before the first question.
  changeConversation(conversationId, { title: title.slice(0, 60) }, session);
});

export default {
  'vx-assistant-send': allow(assistantRight, ask),
  'vx-assistant-stop': allow(assistantRight, ({ conversationId, localId }, session) =>
    stopAnswers(String(conversationId), localId, session),
  ),
  'vx-assistant-history': allow(assistantRight, (form, session) => ({
    rows: messagesOf(form, session),
  })),
  'vx-assistant-conversations': allow(assistantRight, (_form, session) => ({
    rows: conversationsOf(session),
  })),
  'vx-assistant-suggestions': allow(assistantRight, ({ locale = spokenNow() }) => ({
    rows: suggestedQuestions(locale),
  })),
  'vx-assistant-rename': allow(assistantRight, rename),
  'vx-assistant-archive': allow(
    assistantRight,
    writing(({ conversationId, archived = true }, session) => {
      // Left out, `archived` means true; any value but true itself takes the conversation out of
      // the archive.
      changeConversation(conversationId, { archived: archived === true }, session);
    }),
  ),
  'vx-assistant-feedback': allow(
    assistantRight,
    writing(({ messageId, vote }, session) => voteFor(messageId, vote, session)),
  ),
} satisfies Handlers;
