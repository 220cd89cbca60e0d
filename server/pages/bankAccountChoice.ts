import { escaped } from '../core/documents/html';
import type { Session } from '../core/people/session';
import { bankAccounts } from '../finance/wallet';

/** The shop's account on the other side of its wallet, so that the books have the money once. */
export function bankAccountChoice(label: string, name: string, session: Session) {
  const options = bankAccounts(session).map(
    (account) => `<option value="${account.id}">${escaped(account.name)}</option>`,
  );
  return `<label>${label} <select name="${name}">${options.join('')}
<option value="0">不是店里的账户</option></select></label>`;
}
