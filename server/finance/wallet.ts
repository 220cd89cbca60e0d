import { times } from '../../src/core/numbers/DecimalMath';
import { decidesLater } from '../core/background/outsideWork';
import type { Session } from '../core/people/session';
import { row, transaction } from '../core/records/db';
import { post } from '../core/records/ledger';
import { belongsToShop, type Rec, records, update } from '../core/records/record';

belongsToShop('withdrawal', 'bankContract');

/** The account that online payments come to is the shop's wallet. */
export const walletOf = (shopId: number, session: Session): Rec<'account'> | undefined =>
  records('account', { shopId, acctType: 15, flag: 1 }, session)[0];

/** What became of a withdrawal; the money of a failed one is in the wallet again. */
export const WithdrawalState = { UNDER_WAY: 0, DONE: 1, FAILED: -1 } as const;

/** The last digit of a card that the bank can't pay to, so that this can be seen too. */
const REFUSED_CARD = /9$/;

export function bookWithdrawal({ id, accountId, money, proDate }: Rec<'withdrawal'>) {
  post(id, proDate, [{ what: 'account', a: accountId, num: times(money, -1) }]);
}

decidesLater('withdrawal', (withdrawal, session) => {
  const isRefused = REFUSED_CARD.test(withdrawal.bankAccountNo);
  const state = isRefused ? WithdrawalState.FAILED : WithdrawalState.DONE;
  update('withdrawal', withdrawal.id, { state }, session);
  if (isRefused) post(withdrawal.id, withdrawal.proDate, []);
});

/** What the bank's page does when its button is pressed. */
export function signBankContract(token: string) {
  const found = row<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'bankContract' AND json_extract(data, '$.token') = ?",
    token,
  );
  if (!found) return false;
  const { id, unitId, shopId, createdBy: userId } = JSON.parse(found.data);
  const session: Session = { id: '', unitId, shopId, userId, isBoss: false, origin: '' };
  transaction(() => update('bankContract', id, { status: 1 }, session));
  return true;
}
