import { Generals } from '../src/core/Generals';
import type { Bill } from './billKinds';
import { linesOf } from './billLines';
import { ownShopIfNeeded } from './billList';
import { rows, value } from './db';
import { goodsMarkup } from './printGoods';
import { line, rule, table, textWidth } from './printLayout';
import { amounts, fact, framed, type PaperStyle, plainMoney } from './printReceipt';
import { find, get, type Rec, roundMoney } from './record';
import { maySee } from './rights';
import { detailRows } from './saleBill';
import { type Form, refuse, type Session } from './session';

/** What counts for somebody's account: debts, credit, and what he keeps at the shop. */
const COUNTED = "what IN ('balance', 'stored') AND a = ?";

const balanceUntil = (party: number, day: string, isIncluded: boolean) =>
  roundMoney(
    value(
      `SELECT sum(num) FROM flow WHERE ${COUNTED} AND proDate ${isIncluded ? '<=' : '<'} ?`,
      party,
      day,
    ) ?? 0,
  );

/** The bills that moved the account, with what each did to it. */
const movesOf = (party: number, from: string, to: string) =>
  rows<{ bill: number; num: number }>(
    `SELECT bill, sum(num) num FROM flow WHERE ${COUNTED} AND proDate BETWEEN ? AND ?
     GROUP BY bill ORDER BY proDate, bill`,
    party,
    from,
    to,
  );

const billOf = (id: number, { unitId }: Session) => {
  const [found] = rows<{ data: string }>(
    'SELECT data FROM rec WHERE id = ? AND unitId = ?',
    id,
    unitId,
  );
  return found && (JSON.parse(found.data) as Rec as Bill);
};

/** What a customer or supplier bought and paid in a time, and what he owes now. */
export function statementPaper(
  given: Form,
  hasGoods: boolean,
  paper: PaperStyle,
  session: Session,
): string {
  const { say, width } = paper;
  const form = ownShopIfNeeded(given, session);
  const party = Number(form.compId) || refuse('请选择客户或供应商');
  const supplier = find('sc_org_supp', party, session);
  const name = supplier?.name ?? get('sc_user_cust', party, session).userName;
  const right = supplier ? Generals.providerBalance : Generals.customerBalance;
  if (!maySee(right, session)) refuse('您当前暂无该权限');
  const from = String(form.proDateGte || '0000-01-01').slice(0, 10);
  const to = String(form.proDateLte || '9999-12-31').slice(0, 10);
  const money = plainMoney(session);
  const isWanted = ({ shopId }: Bill) =>
    !Number(form.shopId) || Number(form.shopId) === -1 || Number(form.shopId) === shopId;

  const bills = movesOf(party, from, to).flatMap(({ bill: id, num }) => {
    const bill = billOf(id, session);
    return bill && isWanted(bill) ? [{ bill, num }] : [];
  });
  const moneyWidth = Math.max(9, ...bills.map(({ num }) => textWidth(money(num))));
  return framed(
    { ...paper, title: say('statement'), shopId: session.shopId },
    [
      fact(say(supplier ? 'supplier' : 'customer'), name),
      ...(given.proDateGte ? [fact(say('period'), `${from} - ${to}`)] : []),
      ...amounts([[say('beginMoney'), money(balanceUntil(party, from, false)), true]], width),
      rule(width),
      ...bills.flatMap(({ bill, num }) => [
        ...table(
          [width - moneyWidth - 1, moneyWidth],
          [
            line(
              { text: `${bill.proDate.slice(5)} ${bill.billNo ?? ''}` },
              { text: money(num), align: 'right' },
            ),
          ],
        ),
        ...(hasGoods
          ? goodsMarkup(detailRows(linesOf(bill.id), session), { ...paper, money }, session)
          : []),
      ]),
      rule(width),
      ...amounts([[say('endMoney'), money(balanceUntil(party, to, true)), true]], width),
    ],
    session,
  ).join('\n');
}
