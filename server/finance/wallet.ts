import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { times } from '../../src/core/numbers/DecimalMath';
import { payeeCard } from '../bill/payee';
import { decidesLater } from '../core/background/outsideWork';
import { ownerOfShop, type Session } from '../core/people/session';
import { atShop } from '../core/places/shopClock';
import { toCustomers } from '../core/places/toCustomers';
import { row, rows, transaction } from '../core/records/db';
import { post } from '../core/records/ledger';
import {
  annotate,
  belongsToShop,
  dateText,
  insert,
  type Rec,
  records,
  update,
} from '../core/records/record';
import { say } from '../core/texts/say';

belongsToShop('withdrawal', 'bankContract');

/** The account that online payments come to is the shop's wallet. */
export const walletOf = (shopId: number, session: Session): Rec<'account'> | undefined =>
  records('account', { shopId, acctType: 15, flag: 1 }, session)[0];

/** Shops that take online payments from now on have the account to which they come. */
export function openWallets(shopIds: number[], session: Session) {
  for (const shopId of shopIds) {
    const accounts = records('account', { shopId }, session);
    const known = accounts.find(({ acctType }) => acctType === 15);
    if (known) {
      update('account', known.id, { flag: 1 }, session);
      continue;
    }
    const name = toCustomers(session, () => say('扫码收款'));
    const kind = { name, acctType: 15, chanId: AccountsTypes.ONLINE_PAY, onlineFlag: 1 };
    const place = { shopId, showOrder: accounts.length + 1, defaultFlag: 0, printFlag: 0 };
    insert('account', { ...kind, ...place, payCap: 1024, rem: '' }, session);
  }
}

/** What became of a withdrawal; the money of a failed one is in the wallet again. */
export const WithdrawalState = { UNDER_WAY: 0, DONE: 1, FAILED: -1 } as const;

/** The last digit of a card that the bank can't pay to, so that this can be seen too. */
const REFUSED_CARD = /9$/;

export function bookWithdrawal({ id, accountId, money, proDate }: Rec<'withdrawal'>) {
  post(id, proDate, [{ what: 'account', a: accountId, num: times(money, -1) }]);
}

/** The accounts of a shop that a bank card can be. */
export const bankAccounts = (session: Session) =>
  records('account', { shopId: session.shopId, acctType: 13, flag: 1 }, session);

decidesLater('withdrawal', (withdrawal, session) => {
  const { id, proDate, money, accountId, ownAccountId } = withdrawal;
  if (REFUSED_CARD.test(withdrawal.bankAccountNo)) {
    update('withdrawal', id, { state: WithdrawalState.FAILED }, session);
    post(id, proDate, []);
    return;
  }
  const arrivedDate = dateText();
  update('withdrawal', id, { state: WithdrawalState.DONE, arrivedDate }, session);
  if (!ownAccountId) return;
  // What has left the wallet is still the shop's.
  post(id, proDate, [
    { what: 'account', a: accountId, num: times(money, -1) },
    { what: 'account', a: ownAccountId, num: money, proDate: arrivedDate },
  ]);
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
