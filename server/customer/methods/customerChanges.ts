import { Features } from '../../../src/core/Features';
import { listRecords } from '../../core/record';
import { may, need } from '../../core/rights';
import type { Form, Handler } from '../../core/session';
import { customerView } from '../customerView';
import { getParty } from '../parties';

const HIDDEN = '***';
const NUMBERS = ['mobile', 'contactPhone'];

const changes: Handler = ({ custId, ...form }, session) => {
  need(Features.customer.query, session);
  const { id } = getParty('sc_user_cust', custId, session);
  const seesNumber = may(Features.customer.checkPhone, session);
  const veil = (change: Form) =>
    seesNumber || !NUMBERS.includes(change.field)
      ? change
      : { ...change, old: change.old && HIDDEN, new: change.new && HIDDEN };
  return listRecords('custChange', { ...form, custId: id }, session, {
    optional: ['custId'],
    each: (entry) => ({ ...entry, changes: entry.changes.map(veil) }),
  });
};

export default {
  'vx-rofa-changeLog-listByCust': changes,
  'vx-ui-selfView-getRofaSelfView': (_form, session) => customerView(session),
} satisfies Record<string, Handler>;
