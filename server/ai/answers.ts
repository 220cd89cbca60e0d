/*
 * Plans how the assistant deals with a question: by one of a few fixed reports when the wording
 * matches a suggested question, otherwise with a hint at what can be asked. planAnswer compares
 * the question with the suggestions in each of LANGUAGES and returns a function that reads the
 * figures only when called. The report functions turn figures of the statistics modules into
 * Markdown, and the weekly one adds a card. KNOWN ties question, step and report together, so an
 * entry added there is both suggested and answered.
 */
import { periodOf } from '../../src/statistics/periods';
import { DateChooseMode } from '../../src/statistics/statisticsConstants';
import { hasTextService } from '../core/background/textService';
import type { Session } from '../core/people/session';
import { shownMoney } from '../core/places/shownMoney';
import { caption } from '../core/records/captions';
import { dateText, daysAgo } from '../core/records/record';
import { reportShops } from '../core/records/reportScope';
import { LANGUAGES, listed, say, sayDayOfYear, sayingIn } from '../core/texts/say';
import type { describeGoods } from '../statistics/describeGoods';
import {
  diaryFigures,
  type Figures,
  type SectionFigures,
  salesTrend,
} from '../statistics/diaryFigures';
import { salesTable, unsalesTable } from '../statistics/methods/goodsAnalysis';

interface Answer {
  text: string;
  card?: { title: string; rows: { label: string; value: string }[] };
}

/**
 * `question` and `step` are kept in Chinese and go through `say` when used, so one entry serves
 * all languages.
 */
interface Known {
  question: string;
  /** What is looked up meanwhile. */
  step: string;
  answer(session: Session): Answer;
}

const MOST_GOODS = 5;
const MOST_SHOPS = 3;

const moneyOf = (session: Session) => (sum: number) => shownMoney(sum, session);

/** A name as it is, whatever signs it has. */
const name = (text: unknown) => String(text ?? '').replace(/[\\`*_[\]|<>#]/g, '\\$&');

/**
 * The second row is Markdown's divider, which also aligns: the first column stays at the left and
 * the others go right, as they hold figures. Two columns give `| --- | --: |`.
 */
const table = (head: string[], rows: unknown[][]) =>
  [head, head.map((_title, index) => (index ? '--:' : '---')), ...rows]
    .map((cells) => `| ${cells.join(' | ')} |`)
    .join('\n');

/**
 * Name and code share the first cell, so `head` needs one title more than `cells` returns.
 */
const goodsTable = <Goods extends ReturnType<typeof describeGoods>>(
  head: string[],
  rows: Goods[],
  cells: (row: Goods) => unknown[],
) =>
  table(
    head,
    rows.map((row) => [`${name(row.dresName)} ${name(row.dresCode)}`, ...cells(row)]),
  );

/** Reports are about several shops, where suggestions are about one. */
function shopsInWords(session: Session) {
  const shops = reportShops({}, session);
  // Up to 3 shops are named; from 4 on only their number is told.
  return shops.length > MOST_SHOPS
    ? say(`${shops.length}家门店`)
    : listed(shops.map((id) => name(caption('shopId', id, session))));
}

/**
 * The week runs from the start that periodOf gives up to today, so the sentence shows today as its
 * end even if the period goes on.
 */
function salesOfWeek(session: Session): Answer {
  const money = moneyOf(session);
  const today = dateText();
  const period = periodOf(today, DateChooseMode.week);
  const scope = { period, shops: reportShops({}, session), session };
  const { all, shops } = diaryFigures(scope).find(
    ({ name: section }) => section === 'sales',
  ) as SectionFigures;
  // The order is money, pieces, bills. The headings in `figures` and the rows of the card rely on
  // it.
  const cells = ({ salesMoney, salesNum, billNum }: Figures) => [
    money(salesMoney),
    salesNum,
    billNum,
  ];
  const [sum, num, bills] = cells(all);
  const days = [period.startDate, today].map(sayDayOfYear).join(' – ');
  const figures = [say('销售额'), say('件数'), say('销售单数')];
  const byDay = Object.entries(salesTrend(scope)).map(([day, sold]) => [
    sayDayOfYear(day),
    money(sold),
  ]);
  const parts = [
    say(`本周（${days}）销售额 **${sum}**，共 ${bills} 单，卖出 ${num} 件。`),
    `### ${say('每天的销售额')}`,
    table([say('日期'), figures[0]], byDay),
  ];
  if (shops.length) {
    const rows = shops.map(({ shopName, figures: own }) => [name(shopName), ...cells(own)]);
    parts.push(`### ${say('各门店')}`, table([say('门店'), ...figures], rows));
  }
  const row = (label: string, figure: number | string) => ({ label, value: String(figure) });
  // The number of bills behind the average is shown only where it differs from the number of bills
  // above. With 10 bills of which 8 count, the card has both, so that the average can be followed.
  return {
    text: parts.join('\n\n'),
    card: {
      title: say('本周销售'),
      rows: [
        ...[sum, num, bills].map((figure, index) => row(figures[index], figure)),
        ...(all.purchaseNum === all.billNum ? [] : [row(say('计入客单价的单数'), all.purchaseNum)]),
        row(say('客单价'), money(all.moneyPerBill)),
      ],
    },
  };
}

function bestSellers(session: Session): Answer {
  // Today counts as well, so 29 days back make 30.
  const days = {
    proDateGte: daysAgo(29),
    proDateLte: dateText(),
  };
  const form = { ...days, pageSize: MOST_GOODS, orderBy: 'totalNum desc' };
  const { rows } = salesTable(form, session);
  // Without this the line below would have no best row to name.
  if (!rows.length) return { text: say('近30天还没有卖出货品。') };
  const [best] = rows;
  const money = moneyOf(session);
  const head = [say('货品'), say('件数'), say('销售额'), say('库存')];
  return {
    text: [
      say(`近30天卖得最好的是 **${name(best.dresName)}**，卖出 ${best.totalNum} 件。`),
      goodsTable(head, rows, ({ totalNum, totalMoney, invNum }) => [
        totalNum,
        money(totalMoney),
        invNum,
      ]),
      say(`统计门店：${shopsInWords(session)}`),
    ].join('\n\n'),
  };
}

function restingGoods(session: Session): Answer {
  // `total` counts what rests altogether, while `rows` holds at most the 5 that the table shows.
  const { rows, total } = unsalesTable({ pageSize: MOST_GOODS }, session);
  if (!total) return { text: say('目前没有滞销的货品。') };
  const head = [say('货品'), say('滞销天数'), say('库存')];
  return {
    text: [
      say(`有 **${total}** 款货品滞销，放得最久的是：`),
      goodsTable(head, rows, ({ unsalableDay, stockNum }) => [unsalableDay, stockNum]),
      say(`统计门店：${shopsInWords(session)}`),
    ].join('\n\n'),
  };
}

/** What can be answered by a report, without a service that understands texts. */
const KNOWN: Known[] = [
  { question: '本周销售怎么样？', step: '查询本周销售', answer: salesOfWeek },
  { question: '近30天什么卖得最好？', step: '查询货品销量', answer: bestSellers },
  { question: '哪些货品滞销了？', step: '查询滞销货品', answer: restingGoods },
];

export const suggestedQuestions = (locale: unknown) =>
  sayingIn(locale, () => KNOWN.map(({ question }) => say(question)));

/**
 * Signs, spaces and capitals don't count, so “本周销售怎么样” matches the suggestion that ends in a
 * question mark. Combining marks, as in Thai, drop out too, but on both sides of the comparison.
 */
const letters = (text: string) => text.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

/** How a question is dealt with: what is looked up for it, if anything, and what it finds. */
export function planAnswer(question: string, locale: unknown, session: Session) {
  const asked = letters(question);
  // Each language gives the place of the question in KNOWN, or -1; the first that isn't negative
  // wins. A question may thus be asked in another language than that of the answer.
  const place = LANGUAGES.map((language) =>
    suggestedQuestions(language).findIndex((known) => letters(known) === asked),
  ).find((found) => found >= 0);
  const inOwnLanguage = <Said>(work: () => Said) => sayingIn(locale, work);
  // Place 0 is a real match, so this must not be a test for truth.
  if (place !== undefined) {
    const { step, answer } = KNOWN[place];
    return {
      step: inOwnLanguage(() => say(step)),
      // The caller runs this after planAnswer has returned, so the language is set anew for the
      // report.
      answer: () => inOwnLanguage(() => answer(session)),
    };
  }
  // This serves as the answer when the text service is missing or returned nothing; the two cases
  // get different words.
  const text = inOwnLanguage(() =>
    say(
      hasTextService()
        ? '文本服务没有回答这个问题。可以问我：'
        : '这台服务器没有接入文本服务，无法回答这个问题。可以问我：',
    ),
  );
  const list = suggestedQuestions(locale).map((suggestion) => `- ${suggestion}`);
  // No `step` is given here, which tells answerQuestion to try the text service first.
  return { answer: (): Answer => ({ text: [text, list.join('\n')].join('\n\n') }) };
}
