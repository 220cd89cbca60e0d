/*
 * Looks customers up by membership card and creates one for a card that nobody holds. Both methods
 * search with `holderOf`, so creating with a known number returns the customer who is there.
 */
import { Features } from '../../src/core/Features';
import { welcomeCustomer } from '../couponPlans';
import { once } from '../once';
import { insert, records } from '../record';
import { allow } from '../rights';
import { type Handler, refuse, type Session } from '../session';

/** Who holds a membership card: it carries a number of its own or the customer's mobile number. */
function holderOf(cardNo: unknown, session: Session) {
  const number = String(cardNo ?? '');
  if (!number) return;
  const customers = records('sc_user_cust', { flag: 1 }, session);
  // A card number wins over an equal mobile number, even if the customer with that mobile comes
  // earlier.
  const byCard = customers.find((customer) => customer.cardNo === number);
  return byCard ?? customers.find(({ mobile }) => mobile === number);
}

const createHolder: Handler = ({ cardNo }, session) => {
  if (!cardNo) refuse('会员卡号不能为空');
  const known = holderOf(cardNo, session);
  if (known) return { val: known.id };
  const number = String(cardNo);
  // Card '88001234' gives the name 会员1234; a number under four digits is used whole.
  const name = `会员${number.slice(-4)}`;
  const holder = { userName: name, cardNo: number, mobile: '', rank: 0 };
  const { id } = insert('sc_user_cust', holder, session);
  // Needs the id, so it follows the insert.
  welcomeCustomer(id, session);
  return { val: id };
};

export default {
  'vx-amkt-fetchCustomer': ({ cardNo }, session) => {
    const holder = holderOf(cardNo, session);
    return holder && { ...holder, name: holder.userName };
  },
  'vx-amkt-createCustomer': allow(Features.customer.add, once(createHolder)),
} satisfies Record<string, Handler>;
