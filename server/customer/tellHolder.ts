import { debtPaidOn, giftOn } from '../bill/rechargeMoney';
import type { Bill } from '../core/billKinds';
import { shopParam } from '../core/params';
import type { Session } from '../core/people/session';
import { shownMoney } from '../core/places/shownMoney';
import { toCustomers } from '../core/places/toCustomers';
import { amount } from '../core/records/amounts';
import { caption } from '../core/records/captions';
import { find, roundMoney } from '../core/records/record';
import { say } from '../core/texts/say';
import { sendNotice } from './crowdMessages';

/** Who has the shop's card hears by text message what became of his money, where the shop wants that. */
function tellHolder(
  { compId }: Bill,
  parameter: string,
  textOf: () => string,
  reason: string,
  session: Session,
) {
  if (shopParam(parameter, session) !== '1') return;
  if (!Number(find('sc_user_cust', compId, session)?.vipId)) return;
  const text = toCustomers(session, () => say(textOf()));
  sendNotice([compId], text, reason, session);
}

const atShop = ({ shopId }: Bill, session: Session) => `您在${caption('shopId', shopId, session)}`;

/** What a sale comes to without the earlier debts that were paid along with it. */
export const goodsMoney = ({ due, verified }: Pick<Bill, 'due' | 'verified'>) =>
  roundMoney(due + (verified ?? 0));

export function tellOfSale(sale: Bill, own: Session) {
  const session = { ...own, shopId: sale.shopId };
  const money = goodsMoney(sale);
  if (money <= 0) return;
  const text = () => `${atShop(sale, session)}消费${shownMoney(money, session)}`;
  tellHolder(sale, 'rofa_vip_send_sales_bill_msg', text, '消费通知', session);
}

export function tellOfRecharge(recharge: Bill, own: Session) {
  const session = { ...own, shopId: recharge.shopId };
  const { payMoney, form } = recharge;
  const given = giftOn(recharge, form.payways);
  const paidDebt = debtPaidOn(recharge);
  if (amount(payMoney) <= 0) return;
  const text = () => {
    const gift = given > 0 ? `，赠送${shownMoney(given, session)}` : '';
    const debt = paidDebt > 0 ? `，其中${shownMoney(paidDebt, session)}抵扣欠款` : '';
    return `${atShop(recharge, session)}充值${shownMoney(payMoney, session)}${debt}${gift}`;
  };
  tellHolder(recharge, 'rofa_vip_send_recharge_msg', text, '充值通知', session);
}
