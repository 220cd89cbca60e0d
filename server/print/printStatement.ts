import { linesOf } from '../bill/billLines';
import { ownShopIfNeeded } from '../bill/billList';
import { detailRows } from '../bill/saleBill';
import { line, rule, table, textWidth } from '../core/documents/printLayout';
import type { Fields } from '../core/forms/form';
import { refuse, type Session } from '../core/people/session';
import { dateText, find, roundMoney } from '../core/records/record';
import { getParty } from '../customer/parties';
import { besideGoods, nameOfParty, seesStatement, statementOf } from '../customer/partyMoves';
import { goodsMarkup } from './printGoods';
import { amounts, factIn, framed, type PaperStyle, plainMoney, politeName } from './printReceipt';

export type AskedStatement = Fields<'compId' | 'proDateGte' | 'proDateLte'>;

/** What a customer or supplier bought and paid in a time, and what he owes now. */
export function statementPaper(
  given: AskedStatement,
  hasGoods: boolean,
  paper: PaperStyle,
  session: Session,
): string {
  const { say, width } = paper;
  const fact = factIn(width);
  const form = ownShopIfNeeded(given, session);
  const party = Number(form.compId) || refuse('请选择客户或供应商');
  const supplier = find('sc_org_supp', party, session);
  getParty(supplier ? 'sc_org_supp' : 'sc_user_cust', party, session);
  if (!seesStatement(Boolean(supplier), session)) refuse('您当前暂无该权限');
  const money = plainMoney(paper, session);
  const name = nameOfParty(party, session);
  const { rows, beginMoney, endMoney } = statementOf(form, session);
  const bills = [...rows].reverse().map((bill) => {
    const { id, proDate } = bill;
    if (bill.otherShopsMoney !== undefined) {
      return { id, proDate, billNo: say('otherBills'), num: bill.otherShopsMoney };
    }
    const { billNo, payMoney, rechargeMoney, totalMoney, prepaid } = bill;
    const num = roundMoney(payMoney + rechargeMoney - totalMoney);
    return { id, proDate, billNo, num, prepaid, totalMoney };
  });
  const goodsStyle = { ...paper, money };
  const moneyWidth = Math.max(9, ...bills.map(({ num }) => textWidth(money(num))));
  return framed(
    { ...paper, title: say('statement'), shopId: session.shopId },
    [
      supplier ? fact(say('supplier'), name) : fact(say('customer'), politeName(name, say)),
      ...(given.proDateGte
        ? [
            fact(
              say('period'),
              `${paper.day(given.proDateGte)} - ${paper.day(given.proDateLte || dateText())}`,
            ),
          ]
        : []),
      ...amounts([[say('beginMoney'), money(beginMoney), true]], width),
      rule(width),
      ...bills.flatMap(({ id, proDate, billNo, num, prepaid, totalMoney }) => [
        ...table(
          [width - moneyWidth - 1, moneyWidth],
          [
            line(
              { text: `${paper.dayOfYear(String(proDate))} ${billNo ?? ''}` },
              { text: money(num), align: 'right' },
            ),
          ],
        ),
        ...(prepaid ? [fact(`· ${say('orderDeposit')}`, money(prepaid))] : []),
        ...(hasGoods
          ? [
              ...goodsMarkup(detailRows(linesOf(id), session), goodsStyle, session),
              ...besideGoods(id, totalMoney, session).map((beside) =>
                fact(`· ${say(beside.name)}`, money(beside.money)),
              ),
            ]
          : []),
      ]),
      rule(width),
      ...amounts([[say('endMoney'), money(endMoney), true]], width),
    ],
    session,
  ).join('\n');
}
