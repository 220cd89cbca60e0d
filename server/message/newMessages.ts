import { push } from '../core/background/push';
import { OWN_TASK } from '../core/background/tasks';
import type { Session } from '../core/people/session';
import { storedId } from '../core/people/sessions';
import { onWrite } from '../core/records/db';
import type { Rec } from '../core/records/record';

/** The kind of messages in which the operations assistant suggests something. */
export const SUGGESTION = '5000';

/** As they were written since their readers were told last. */
let written = new Map<number, Rec<'message'>>();
onWrite((kind, record) => {
  if (kind === 'message') written.set(Number(record?.id), record as Rec<'message'>);
  // What a refused request wrote isn't there.
  if (!kind) written = new Map();
});

/** Shows people on their devices what came for them to read, and that something was read elsewhere. */
export function tellReaders({ id: sessionId }: Pick<Session, 'id'>) {
  const messages = [...written.values()];
  written = new Map();
  const told = new Set<string>();
  const placeOf = ({ unitId, userId, shopId }: Rec<'message'>) => [unitId, userId, shopId].join();
  const suggested = new Map(
    messages.flatMap((one) => (one.bizType === SUGGESTION ? [[placeOf(one), one.id]] : [])),
  );
  for (const { id, unitId, userId, title, content, tagOne, ...rest } of messages) {
    const isSuggestion = rest.bizType === SUGGESTION;
    // Many come at once in the morning, and one banner leads to all of them.
    if (isSuggestion && suggested.get(placeOf({ id, unitId, userId, ...rest })) !== id) continue;
    const { proDate, staffId, token, linkUrl, isMkt, umKey } = rest;
    const isOwn = tagOne === OWN_TASK;
    // More came of what he has been told.
    const isAdded = !rest.readFlag && rest.ver > 1;
    if (!rest.readFlag && !isAdded) {
      const body = { ...rest.body, title, text: content };
      const custom = { proDate, staffId, token, linkUrl, isMkt, umKey };
      const except = isOwn ? sessionId : undefined;
      push(
        { id, type: rest.bizType ?? 'message', tagOne, body, custom },
        { unitId, userId, except, ...(isSuggestion && { shopId: rest.shopId }) },
      );
    }
    // Who began it knows the outcome already.
    if (!rest.readFlag && isOwn) push({ id, type: 'message' }, { sessionId: storedId(sessionId) });
    if (!rest.readFlag && !isAdded) continue;
    const reader = [unitId, userId].join();
    if (!told.has(reader)) push({ type: 'message' }, { unitId, userId });
    told.add(reader);
  }
}
