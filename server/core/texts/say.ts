import { dayIn, dayOfYearIn } from '../../../src/core/texts/dayIn';
import { marksOf, withMarks } from '../../../src/core/texts/figureMarks';
import { withThousands } from '../../../src/core/texts/withDecimals';
import { type Currency, currencyIn } from './currencyIn';
import { ENGLISH } from './english';
import es from './es';
import ja from './ja';
import ka from './ka';
import ru from './ru';
import th from './th';
import { traditional } from './traditional';
import { translator } from './translator';
import { WORDS } from './words';

type Table = Record<string, string>;

export const TABLES: Record<string, Table> = { es, ja, ka, ru, th };

/** All that the server speaks. */
export const LANGUAGES = ['zh-cn', 'zh-tw', 'en', ...Object.keys(TABLES)];

/** What all texts are written for. */
const YUAN = 'CNY';

/** Text messages are paid in yuan, whatever the shop sells for. */
const IN_YUAN = ['充值{}元'];

let language = 'zh-cn';
let currency = YUAN;

/** Answers are worked out one after the other, each in the language and the money of whoever asks. */
export function sayingIn<Answer>(
  asked: unknown,
  work: () => Answer,
  { abbr }: Pick<Currency, 'abbr'> = { abbr: currency },
): Answer {
  const before = { language, currency };
  language = String(asked).toLowerCase();
  currency = abbr;
  try {
    return work();
  } finally {
    ({ language, currency } = before);
  }
}

export const spokenNow = () => language;

export const speaksChinese = () => language.startsWith('zh');

export const speaksSimplified = () => speaksChinese() && !/^zh-(tw|hk|mo|hant)/.test(language);

/** Chinese and Japanese have marks as wide as their letters, and no blanks between words. */
const isWide = () => /^(zh|ja)/.test(language);

/** A figure such as "1,688.40" with the marks that whoever asks is used to: "1 688,40". */
export const sayFigure = (figure: string) => withMarks(marksOf(language, currency), figure);

/** So many of something, as whoever asks writes it. */
export const sayCount = (count: number) => sayFigure(withThousands(count));

function writtenLanguage() {
  const own = language.slice(0, 2);
  return speaksChinese() || Object.hasOwn(TABLES, own) ? own : 'en';
}

/** A day such as "2026-12-30" as whoever asks writes it. */
export const sayDay = (day: unknown) => dayIn(writtenLanguage(), String(day ?? ''));

/** The same without its year. */
export const sayDayOfYear = (day: string) => dayOfYearIn(writtenLanguage(), day);

/** Names one after the other. */
export const listed = (names: readonly unknown[]) => names.join(isWide() ? '、' : ', ');

/** A name that somebody else has chosen: whatever it says, the server doesn't. */
export const quoted = (name: string) => `“${name}”`;

/** A name, and behind it what else that is called. */
export const alsoCalled = (name: string, other: string) =>
  other ? (isWide() ? `${name}（${other}）` : `${name} (${other})`) : name;

/** Words that make one text. */
export const joined = (...words: unknown[]) =>
  words.filter((word) => word !== '').join(isWide() ? '' : ' ');

/** What a language has of a table; what it lacks is said in English. */
function tableIn(own: string, table: Table, tables: Record<string, Table>): Table {
  const texts = Object.keys(table);
  if (own === 'zh') return Object.fromEntries(texts.map((text) => [text, traditional(text)]));
  const known = texts.filter((text) => Object.hasOwn(tables[own] ?? {}, text));
  return { ...table, ...Object.fromEntries(known.map((text) => [text, tables[own][text]])) };
}

/** The same texts for a shop with another currency. */
function inMoney(table: Table, { unit, symbol }: Currency): Table {
  const change = (text: string) =>
    text.replace(/(?<=\})元/g, () => unit).replaceAll('¥', () => symbol);
  const texts = Object.entries(table).map(([text, said]) => [
    text,
    IN_YUAN.includes(text) ? said : change(said),
  ]);
  return { ...Object.fromEntries(texts), 元: unit };
}

/** Says what a table has in the language of whoever asks. */
export function speaker(table: Table, tables = TABLES) {
  const made: Record<string, (text: string) => string> = {};
  const withMoney = Object.keys(table).filter((text) => /元|¥/.test(text));
  const asWritten = Object.fromEntries(withMoney.map((text) => [text, text]));
  return (text: string) => {
    const isYuan = currency === YUAN;
    if (speaksSimplified() && isYuan) return text;
    const own = language.slice(0, 2);
    const key = `${speaksSimplified()} ${own} ${currency}`;
    if (!made[key]) {
      const said = speaksSimplified() ? asWritten : tableIn(own, table, tables);
      const money = currencyIn(language, currency);
      made[key] = translator(isYuan ? said : inMoney(said, money), own, money);
    }
    return made[key](text);
  };
}

const inOwnWords = speaker({ ...ENGLISH, ...WORDS });

/** The server's own words for whoever asks now. What people have written stays as it is. */
export const say = <Text>(chinese: Text) =>
  typeof chinese === 'string' ? (inOwnWords(chinese) as Text) : chinese;

/** The same for each field that has a text. */
export const inWords = <Fields extends object>(fields: Fields): Fields =>
  Object.fromEntries(Object.entries(fields).map(([name, text]) => [name, say(text)])) as Fields;

const refusal = speaker(ENGLISH);

/** Why something was refused, line by line. */
export const sayWhy = (message: string) => message.split('\n').map(refusal).join('\n');
