import type { Fields } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, everybody } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { run } from '../../core/records/db';
import {
  annotate,
  count,
  type ListOptions,
  listRecords,
  type Rec,
  records,
} from '../../core/records/record';
import { inWords, say } from '../../core/texts/say';
import { seesColleagues } from '../../statistics/methods/staffFigures';
import { sellerSummary } from '../../statistics/sellerReport';
import { SUGGESTION } from '../newMessages';

/** These are about the shop in which somebody works. */
const isSuggestion = ({ bizType }: Fields<'bizType'>) => String(bizType) === SUGGESTION;

/** Everybody reads his own messages only. */
const own = (form: Fields<'id' | 'bizType'>, { userId, shopId }: Session) => ({
  ...form,
  userId,
  ...(isSuggestion(form) && { shopId }),
});

const toReader = (message: Rec<'message'>) => ({
  ...message,
  title: say(message.title),
  content: say(message.content),
  body: message.body && inWords(message.body),
  unread: message.readFlag ? 0 : 1,
});

/** The index is one of messages alone, so the kind has to be written out. */
const OWN_INDEX: ListOptions = {
  index: 'rec_of_messages',
  conditions: () => [["kind = 'message'"]],
};

const unread = (
  { msgIds, otherIds, ...form }: Fields<'msgIds' | 'otherIds' | 'bizType'>,
  session: Session,
) => ({
  ...own(form, session),
  readFlag: 0,
  ...(msgIds && { id: [msgIds, otherIds].join() }),
});

const countUnread: HandlerOf<'vx-rofa-message-getUnreadMsgCount', 'bizType'> = (form, session) => ({
  val: count('message', unread(form, session), session, OWN_INDEX),
});

/** Somebody may have thousands: each by itself would keep the tills waiting. */
const markRead: HandlerOf<'vx-rofa-message-makeMsg2Read'> = (form, session) => {
  const ids = records('message', unread(form, session), session, OWN_INDEX).map(({ id }) => id);
  run(
    `UPDATE rec SET data = json_set(data, '$.readFlag', 1)
     WHERE id IN (SELECT value FROM json_each(?))`,
    JSON.stringify(ids),
  );
  // Their reader's other devices hear of it once.
  if (ids.length) annotate('message', ids[0], { readFlag: 1 }, session);
  return { val: ids.length, othersRead: true };
};

/** What somebody sold on a day: for himself, and for who may see what the staff achieve. */
const summary: Handler = ({ proDate, staffId }, session) => {
  const isOwn = Number(staffId) === session.userId;
  if (!isOwn && !seesColleagues(session)) refuse('您没有查看店员业绩的权限');
  return sellerSummary(Number(staffId), proDate, session);
};

export default {
  'vx-rofa-message-findMsgList': (form, session) =>
    listRecords('message', own(form, session), session, {
      ...OWN_INDEX,
      ofShop: isSuggestion(form),
      search: ['title', 'content'],
      each: toReader,
    }),
  'vx-rofa-message-getMessageById': ({ id }, session) => {
    const [message] = records('message', own({ id: Number(id) }, session), session);
    return message ? toReader(message) : refuse('消息不存在');
  },
  'vx-rofa-message-getUnreadMsgCount': countUnread,
  'vx-rofa-message-makeMsg2Read': allow(everybody, markRead),
  'vx-rofa-sellerAchieve-get': summary,
} satisfies Handlers;
