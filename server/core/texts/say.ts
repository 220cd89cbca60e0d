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

let language = 'zh-cn';

/** Answers are worked out one after the other, each in the language of whoever asks. */
export function sayingIn<Answer>(asked: unknown, work: () => Answer): Answer {
  const before = language;
  language = String(asked).toLowerCase();
  try {
    return work();
  } finally {
    language = before;
  }
}

export const spokenNow = () => language;

export const speaksChinese = () => language.startsWith('zh');

export const speaksSimplified = () => speaksChinese() && !/^zh-(tw|hk|mo|hant)/.test(language);

/** Chinese and Japanese have marks as wide as their letters, and no blanks between words. */
const isWide = () => /^(zh|ja)/.test(language);

/** Names one after the other. */
export const listed = (names: readonly unknown[]) => names.join(isWide() ? '、' : ', ');

/** Words that make one text. */
export const joined = (...words: unknown[]) =>
  words.filter((word) => word !== '').join(isWide() ? '' : ' ');

/** What a language has of a table; what it lacks is said in English. */
function tableIn(own: string, table: Table): Table {
  const texts = Object.keys(table);
  if (own === 'zh') return Object.fromEntries(texts.map((text) => [text, traditional(text)]));
  const known = texts.filter((text) => Object.hasOwn(TABLES[own] ?? {}, text));
  return { ...table, ...Object.fromEntries(known.map((text) => [text, TABLES[own][text]])) };
}

/** Says what a table has in the language of whoever asks. */
function speaker(table: Table) {
  const made: Record<string, (text: string) => string> = {};
  return (text: string) => {
    if (speaksSimplified()) return text;
    const own = language.slice(0, 2);
    made[own] ??= translator(tableIn(own, table), own);
    return made[own](text);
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
