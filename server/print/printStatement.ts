import { linesOf } from '../bill/billLines';
import { detailRows } from '../bill/saleBill';
import { columnLines, line, rule, table, textWidth } from '../core/documents/printLayout';
import type { Session } from '../core/people/session';
import { dateText } from '../core/records/record';
import { besideGoods, nameOfParty, type StatementForm } from '../customer/partyMoves';
import { statementOnPaper } from '../customer/statementOnPaper';
import { goodsMarkup } from './printGoods';
import { amounts, factIn, framed, type PaperStyle, plainMoney, politeName } from './printReceipt';

const FIGURES = [
  { field: 'totalMoney', word: 'billMoney' },
  { field: 'paid', word: 'paidMoney' },
  { field: 'balance', word: 'balanceAfter' },
] as const;

type Figure = (typeof FIGURES)[number];

/** What a customer or supplier bought and paid in a time, and what he owes now. */
export function statementPaper(
  given: StatementForm,
  hasGoods: boolean,
  paper: PaperStyle,
  session: Session,
): string {
  const { say, width } = paper;
  const fact = factIn(width);
  const money = plainMoney(paper, session);
  const { form, isSupplier, begin, bills, end } = statementOnPaper(given, session);
  const name = nameOfParty(Number(form.compId), session);
  const figureOf = (bill: (typeof bills)[number], { field }: Figure) =>
    bill[field] === undefined ? '' : money(bill[field]);
  const columns = FIGURES.map((figure) => {
    const texts = [say(figure.word), ...bills.map((bill) => figureOf(bill, figure))];
    const longest = Math.max(...texts.map(textWidth));
    return { ...figure, weight: 1, least: longest, most: longest };
  });
  const layout = columnLines(columns, width);
  const inColumns = (textOf: (figure: Figure) => string) =>
    layout.flatMap(({ columns: own, widths }) =>
      table(widths, [
        line(...own.map((figure) => ({ text: textOf(figure), align: 'right' as const }))),
      ]),
    );
  const titles = inColumns(({ word }) => say(word));
  return framed(
    { ...paper, title: say('statement'), shopId: session.shopId },
    [
      isSupplier ? fact(say('supplier'), name) : fact(say('customer'), politeName(name, say)),
      ...(form.proDateGte
        ? [
            fact(
              say('period'),
              `${paper.day(form.proDateGte)} - ${paper.day(form.proDateLte || dateText())}`,
            ),
          ]
        : []),
      ...amounts([[say(begin.name), money(begin.money), true]], width),
      rule(width),
      // Between tables of goods each bill needs them again.
      ...(hasGoods ? [] : titles),
      ...bills.flatMap((bill) => [
        line({
          text: `${paper.dayOfYear(String(bill.proDate))} ${bill.billNo ?? say('otherBills')}`,
          isStrong: true,
        }),
        ...(hasGoods ? titles : []),
        ...inColumns((figure) => figureOf(bill, figure)),
        ...(bill.prepaid ? [fact(`· ${say('orderDeposit')}`, money(bill.prepaid))] : []),
        ...(bill.rem ? [fact(say('remark'), bill.rem)] : []),
        ...(hasGoods
          ? [
              ...goodsMarkup(detailRows(linesOf(bill.id), session), { ...paper, money }, session),
              ...besideGoods(bill.id, bill.totalMoney, session).map((beside) =>
                fact(`· ${say(beside.name)}`, money(beside.money)),
              ),
            ]
          : []),
      ]),
      rule(width),
      ...amounts([[say(end.name), money(end.money), true]], width),
    ],
    session,
  ).join('\n');
}
