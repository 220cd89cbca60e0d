import { ENGLISH } from '../core/texts/english';
import {
  LANGUAGES,
  sayingIn,
  speaker,
  speaksChinese,
  speaksSimplified,
  spokenNow,
  TABLES,
} from '../core/texts/say';
import en from './words/en';
import es from './words/es';
import ja from './words/ja';
import ka from './words/ka';
import ru from './words/ru';
import th from './words/th';

const OWN = Object.entries({ es, ja, ka, ru, th });

/** What the server says elsewhere stands on pages, too, but some words are others there. */
const sayOnPage = speaker(
  { ...ENGLISH, ...en },
  Object.fromEntries(OWN.map(([language, words]) => [language, { ...TABLES[language], ...words }])),
);

/** Scripts, what is drawn on paper and what somebody typed stay as they are. */
const KEPT = /(<(script|style|svg|textarea|code|bdi)\b[\s\S]*?<\/\2>)/;
const SHOWN = /(?<=>|^)([^<>]*[\u4e00-\u9fff][^<>]*)|(?<=\s(?:placeholder|alt)=")([^"]*)/g;

/** Agreements stand below each other in both languages. */
const CHINESE_SECTION = /<section lang="zh-CN">[\s\S]*?<\/section>\s*<hr>/;

function reworded(page: string, say: (text: string) => string) {
  // Each kept part is followed by the name of its tag.
  const parts = page.split(KEPT).filter((_part, index) => index % 3 !== 2);
  return parts
    .map((part, index) =>
      index % 2 ? part : part.replace(SHOWN, (text) => text.replace(/\S.*\S|\S/s, say)),
    )
    .join('');
}

function inOwnWords(page: string) {
  if (speaksSimplified()) return page;
  if (speaksChinese()) return reworded(page, sayOnPage);
  const own = spokenNow().slice(0, 2);
  const language = LANGUAGES.includes(own) ? own : 'en';
  const shown = page.replace(CHINESE_SECTION, '').replace(/lang="zh[^"]*"/, `lang="${language}"`);
  const colon = language === 'ja' ? '：' : ': ';
  return reworded(shown, (text) => sayOnPage(text).replaceAll('：', colon));
}

/** `languages` are those that a browser asks for; who names none gets the page as it is. */
export const inLanguageOf = (languages = 'zh', page: string) =>
  /^[a-z]{2}/i.test(languages) ? sayingIn(languages, () => inOwnWords(page)) : page;
