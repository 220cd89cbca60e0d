import { periodOf } from '../../src/statistics/periods';
import { DateChooseMode } from '../../src/statistics/statisticsConstants';
import { dateText } from '../core/record';
import { reportShops } from '../core/reportScope';
import type { Form, Session } from '../core/session';
import { spokenNow } from '../core/texts/say';
import { diaryFigures, salesTrend } from '../statistics/diaryFigures';
import { salesTable, unsalesTable } from '../statistics/methods/goodsAnalysis';

interface Answer {
  text: string;
  card?: { title: string; rows: { label: string; value: string }[] };
}

/** Gives the text that the reader understands. */
type Say = (chinese: string, english: string) => string;

interface Known {
  question: [chinese: string, english: string];
  /** What is looked up meanwhile. */
  step: [chinese: string, english: string];
  answer(session: Session, say: Say): Answer;
}

const DAY_MS = 24 * 60 * 60_000;
const MOST_GOODS = 5;

const money = (sum: number) =>
  `¥${sum.toLocaleString('en', { minimumFractionDigits: 2, maximumFractionDigits: 2 })}`;

/** A name as it is, whatever signs it has. */
const name = (text: unknown) => String(text ?? '').replace(/[\\`*_[\]|<>#]/g, '\\$&');

const table = (head: string[], rows: unknown[][]) =>
  [head, head.map((_title, index) => (index ? '--:' : '---')), ...rows]
    .map((cells) => `| ${cells.join(' | ')} |`)
    .join('\n');

const goodsTable = (head: string[], rows: Form[], cells: (row: Form) => unknown[]) =>
  table(
    head,
    rows.map((row) => [`${name(row.dresName)} ${name(row.dresCode)}`, ...cells(row)]),
  );

function salesOfWeek(session: Session, say: Say): Answer {
  const today = dateText();
  const period = periodOf(today, DateChooseMode.week);
  const scope = { period, shops: reportShops({}, session), session };
  const { all, shops } = diaryFigures(scope).find(({ name: section }) => section === 'sales') as {
    all: Form;
    shops: Form[];
  };
  const cells = ({ salesMoney, salesNum, billNum }: Form) => [money(salesMoney), salesNum, billNum];
  const [sum, num, bills] = cells(all);
  const days = `${period.startDate.slice(5)} – ${today.slice(5)}`;
  const figures = [say('销售额', 'Sales'), say('件数', 'Pieces'), say('单数', 'Bills')];
  const byDay = Object.entries(salesTrend(scope)).map(([day, sold]) => [day, money(sold)]);
  const parts = [
    say(
      `本周（${days}）销售额 **${sum}**，共 ${bills} 单，卖出 ${num} 件。`,
      `This week (${days}) sales came to **${sum}**: ${bills} bills with ${num} pieces.`,
    ),
    `### ${say('每天的销售额', 'Day by day')}`,
    table([say('日期', 'Day'), figures[0]], byDay),
  ];
  if (shops.length) {
    const rows = shops.map((shop) => [name(shop.shopName), ...cells(shop)]);
    parts.push(`### ${say('各门店', 'The shops')}`, table([say('门店', 'Shop'), ...figures], rows));
  }
  const values = [sum, num, bills, money(all.moneyPerBill)].map(String);
  const labels = [...figures, say('客单价', 'Per bill')];
  return {
    text: parts.join('\n\n'),
    card: {
      title: say('本周销售', 'Sales this week'),
      rows: labels.map((label, index) => ({ label, value: values[index] })),
    },
  };
}

function bestSellers(session: Session, say: Say): Answer {
  const days = {
    proDateGte: dateText(new Date(Date.now() - 29 * DAY_MS)),
    proDateLte: dateText(),
  };
  const form = { ...days, pageSize: MOST_GOODS, orderBy: 'totalNum desc' };
  const { rows } = salesTable(form, session) as { rows: Form[] };
  if (!rows.length) {
    return { text: say('近30天还没有卖出货品。', 'Nothing was sold in the last 30 days.') };
  }
  const head = [say('货品', 'Goods'), say('件数', 'Pieces'), say('销售额', 'Sales')];
  const rest = say('库存', 'In stock');
  return {
    text: [
      say(
        `近30天卖得最好的是 **${name(rows[0].dresName)}**，卖出 ${rows[0].totalNum} 件。`,
        `**${name(rows[0].dresName)}** sold best in the last 30 days, with ${rows[0].totalNum} pieces.`,
      ),
      goodsTable([...head, rest], rows, ({ totalNum, totalMoney, invNum }) => [
        totalNum,
        money(totalMoney),
        invNum,
      ]),
    ].join('\n\n'),
  };
}

function restingGoods(session: Session, say: Say): Answer {
  const { rows, total } = unsalesTable({ pageSize: MOST_GOODS }, session) as {
    rows: Form[];
    total: number;
  };
  if (!total) return { text: say('目前没有滞销的货品。', 'Nothing lies about unsold at present.') };
  const head = [say('货品', 'Goods'), say('滞销天数', 'Days unsold'), say('库存', 'In stock')];
  return {
    text: [
      say(
        `有 **${total}** 款货品滞销，放得最久的是：`,
        `**${total}** styles aren’t selling. These have waited longest:`,
      ),
      goodsTable(head, rows, ({ unsalableDay, stockNum }) => [unsalableDay, stockNum]),
    ].join('\n\n'),
  };
}

/** What can be answered by a report, without a service that understands texts. */
const KNOWN: Known[] = [
  {
    question: ['本周销售怎么样？', 'How were sales this week?'],
    step: ['查询本周销售', "Looking up this week's sales"],
    answer: salesOfWeek,
  },
  {
    question: ['近30天什么卖得最好？', 'What sold best in the last 30 days?'],
    step: ['查询货品销量', 'Looking up what was sold'],
    answer: bestSellers,
  },
  {
    question: ['哪些货品滞销了？', 'Which goods aren’t selling?'],
    step: ['查询滞销货品', 'Looking up unsold goods'],
    answer: restingGoods,
  },
];

const sayIn =
  (locale: unknown): Say =>
  (chinese, english) =>
    String(locale ?? spokenNow()).startsWith('zh') ? chinese : english;

export const suggestedQuestions = (locale: unknown) =>
  KNOWN.map(({ question }) => sayIn(locale)(...question));

const letters = (text: string) => text.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

/** How a question is dealt with: what is looked up for it, if anything, and what it finds. */
export function planAnswer(question: string, locale: unknown, session: Session) {
  const say = sayIn(locale);
  const asked = letters(question);
  const known = KNOWN.find((entry) => entry.question.some((text) => letters(text) === asked));
  if (known) return { step: say(...known.step), answer: () => known.answer(session, say) };
  const text = say(
    '这台服务器没有接入文本服务，无法回答这个问题。可以问我：',
    'This server has no text service and can’t answer that. You can ask me:',
  );
  const list = suggestedQuestions(locale).map((suggestion) => `- ${suggestion}`);
  return { answer: (): Answer => ({ text: [text, list.join('\n')].join('\n\n') }) };
}
