import { times } from '../../src/core/numbers/DecimalMath';
import { payeeCard } from '../bill/payee';
import { decidesLater } from '../core/background/outsideWork';
import { ownerOfShop, type Session } from '../core/people/session';
import { atShop } from '../core/places/shopClock';
import { row, rows, transaction } from '../core/records/db';
import { post } from '../core/records/ledger';
import { annotate, belongsToShop, type Rec, records, update } from '../core/records/record';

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

/** Only the end of a card's number is for people to read. */
export const masked = (number: string) => number.replace(/.(?=.{4})/g, '*');

function contractWith(token: string): Rec<'bankContract'> | undefined {
  const found = row<{ data: string }>(
    "SELECT data FROM rec WHERE kind = 'bankContract' AND json_extract(data, '$.token') = ?",
    token,
  );
  return found && JSON.parse(found.data);
}

const cardText = ({ bankName, bankAccountNo }: Rec<'bankContract'>) =>
  `${bankName} ${masked(bankAccountNo)}`;

/** What somebody has to know before he signs: which card gets the money, and which one got it until now. */
export function cardsToSign(token: string) {
  const contract = contractWith(token);
  if (!contract) return undefined;
  const { id, unitId, shopId } = contract;
  const signed = records('bankContract', { shopId, status: 1 }, { unitId } as Session);
  const former = signed.findLast((other) => other.id !== id && other.bankAccountNo);
  return { card: cardText(contract), former: former && cardText(former) };
}

/** What the bank's page does when its button is pressed. */
export function signBankContract(token: string) {
  const found = contractWith(token);
  if (!found) return false;
  const { id, unitId, shopId, createdBy: userId } = found;
  const session: Session = { id: '', unitId, shopId, userId, isBoss: false, origin: '' };
  atShop(session, () => transaction(() => update('bankContract', id, { status: 1 }, session)));
  return true;
}

/** Contracts once held for whichever card a shop had. Those that are there hold for the present one. */
export function nameContractCards() {
  for (const { id, unitId, shopId } of rows<Pick<Rec, 'id' | 'unitId' | 'shopId'>>(
    "SELECT id, unitId, shopId FROM rec WHERE kind = 'bankContract'",
  )) {
    const session = ownerOfShop({ unitId, shopId });
    const card = payeeCard(shopId, session);
    if (card) annotate('bankContract', id, { ...card }, session);
  }
}
