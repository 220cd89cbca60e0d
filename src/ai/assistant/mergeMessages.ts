import { t } from '../../core/texts/i18n';
import type { HistoryItem, Message } from './assistantTypes';

const isOf = (item: HistoryItem) => (message: Message) =>
  item.messageId ? message.messageId === item.messageId : message.id === `h-${item.id}`;

const toMessage = ({ id, cards, localId: _localId, ...item }: HistoryItem): Message => ({
  ...item,
  id: `h-${id}`,
  cards: cards.length ? cards : undefined,
  isWhole: true,
});

/** The server knows better what was said, and when. */
function updated(message: Message, { messageId, text, createdAt, cards, vote }: HistoryItem) {
  const told: Partial<Message> = {
    messageId: messageId || message.messageId,
    text: text || message.text,
    createdAt,
    cards: cards.length ? cards : message.cards,
    vote: vote ?? message.vote,
    isWhole: true,
    ...(message.status && { status: t('assistantAccepted'), hasFailed: undefined }),
  };
  const isSame = Object.entries(told).every(
    ([name, value]) => JSON.stringify(message[name as keyof Message]) === JSON.stringify(value),
  );
  return isSame ? message : { ...message, ...told };
}

/** What a talk comes to with a page of its history, and how many messages are new. */
export function mergeMessages(known: Message[], items: HistoryItem[]) {
  const messages = [...known];
  let added = 0;
  for (const item of items) {
    let at = messages.findIndex(isOf(item));
    // The answer to the question's request may have been lost.
    if (at < 0 && item.localId) at = messages.findIndex(({ id }) => id === item.localId);
    if (at >= 0) messages[at] = updated(messages[at], item);
    else {
      messages.push(toMessage(item));
      added += 1;
    }
  }
  const isChanged = messages.some((message, index) => message !== known[index]);
  return {
    messages: isChanged ? messages.sort((a, b) => a.createdAt - b.createdAt) : known,
    added,
  };
}
