import { Features } from '../../../src/core/rights/Features';
import { may, need } from '../../core/people/rights';
import type { Form, Handler } from '../../core/people/session';
import { listRecords } from '../../core/records/record';
import { say } from '../../core/texts/say';
import { customerView } from '../customerView';
import { getParty } from '../parties';

const HIDDEN = '***';
const NUMBERS = ['mobile', 'contactPhone'];
/** Their values are words of the server, all others what people have written. */
const NAMED = ['gender', 'vipFlag', 'flag'];

const changes: Handler = ({ custId, ...form }, session) => {
  need(Features.customer.query, session);
  const { id } = getParty('sc_user_cust', custId, session);
  const seesNumber = may(Features.customer.checkPhone, session);
  const shown = ({ field, caption, old, new: now }: Form) => {
    const isVeiled = !seesNumber && NUMBERS.includes(field);
    const [before, after] = [old, now].map((text) => {
      if (isVeiled) return text && HIDDEN;
      return NAMED.includes(field) ? say(text) : text;
    });
    return { field, caption: say(caption), old: before, new: after };
  };
  return listRecords('custChange', { ...form, custId: id }, session, {
    optional: ['custId'],
    each: (entry) => ({
      ...entry,
      bizType: say(entry.bizType),
      changes: entry.changes.map(shown),
    }),
  });
};

export default {
  'vx-rofa-changeLog-listByCust': changes,
  'vx-ui-selfView-getRofaSelfView': (_form, session) => customerView(session),
} satisfies Record<string, Handler>;
