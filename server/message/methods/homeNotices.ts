import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import type { Session } from '../../core/people/session';
import { records, timeText } from '../../core/records/record';

/** What the maker tells the shops: his own service keeps it, and sends the details as text. */
const messagesInForce = (form: Fields<'id'>, session: Session) => {
  const now = timeText();
  const rows = records('popupMessage', { flag: 1 }, session)
    .filter(({ effectiveDateEnd }) => !effectiveDateEnd || effectiveDateEnd >= now)
    .filter(({ id }) => !Number(form.id) || id === Number(form.id))
    .map(({ msg, alertRules, ...message }) => ({
      ...message,
      msg: JSON.stringify(msg ?? {}),
      alertRules: JSON.stringify(alertRules ?? {}),
    }));
  return { rows, total: rows.length };
};

export default {
  'vx-rofa-msg-popupMsg': messagesInForce,
  'vx-rofa-msg-list': messagesInForce,
  // This server's application is always the one that belongs to it.
  'vx-rofa-need-upgrade': () => ({ upgradeFlag: 0 }),
  'vx-camp-getPoster': () => ({}),
} satisfies Handlers;
