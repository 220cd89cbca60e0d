import type { Fields } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { annotate, get, records, timeText } from '../core/records/record';
import { noteCustomerEvent } from './customerChanges';
import { getParty } from './parties';

const idsOf = (text: unknown) =>
  String(text ?? '')
    .split(',')
    .map(Number)
    .filter(Boolean);

/** The labels that a customer carries, in the order in which he got them. */
export function labelsOf(customer: Fields<'labelIds'>, session: Session) {
  const ids = idsOf(customer.labelIds);
  if (!ids.length) return [];
  const known = new Map(records('custLabel', { idIn: ids }, session).map((one) => [one.id, one]));
  return ids.flatMap((id) => {
    const label = known.get(id);
    return label?.flag === 1 ? { id, labelName: String(label.labelName) } : [];
  });
}

/** Gives a customer labels and takes others from him; what isn't named he keeps. */
export function changeLabels(
  custId: unknown,
  change: { added?: unknown; removed?: unknown },
  session: Session,
) {
  const customer = getParty('sc_user_cust', custId, session);
  const [added, removed] = [idsOf(change.added), idsOf(change.removed)];
  for (const id of added) get('custLabel', id, session);
  const old = idsOf(customer.labelIds);
  const now = [...new Set([...old, ...added])].filter((id) => !removed.includes(id));
  if (now.join() === old.join()) return;
  const names = (ids: number[]) =>
    labelsOf({ labelIds: ids.join() }, session)
      .map(({ labelName }) => labelName)
      .join();
  // Whoever has his record open may still save it.
  const fields = { labelIds: now.join(), updatedDate: timeText() };
  annotate('sc_user_cust', customer.id, fields, session);
  const changed = { field: 'labelIds', caption: '标签', old: names(old), new: names(now) };
  noteCustomerEvent(customer.id, '修改标签', [changed], session);
}
