import type { Encoding } from 'receiptline';
import { LanguageType, type PaperLanguage } from '../LanguageType';
import { ACCENTS, KOREAN, knownSigns } from './knownSigns';
import { printable } from './printable';

/** What a paper says of itself in its first line, so that each printer draws it alike. */
export interface PaperHead {
  language: PaperLanguage;
  /** Characters that fit into a line. */
  width: number;
  /** Seconds between two papers. */
  pause: number;
  /** It is looked at, and never printed. */
  isPicture?: boolean;
}

/** Between two papers; nobody's text can look like it, since it is escaped. */
const CUT = '\n=\n';

const ENCODINGS = { [LanguageType.TH]: 'tis620', [LanguageType.KO]: 'ksc5601' } as Partial<
  Record<LanguageType, 'tis620' | 'ksc5601'>
>;

const encodingOf = (language: string): Encoding => ENCODINGS[language as LanguageType] ?? 'gb18030';

/** Text of people stands on the paper as it is, and commands nothing. */
export const escaped = (text: unknown) =>
  printable(String(text ?? '')).replace(/[\\|{}\-=~_"`^]/g, '\\$&');

/** Signs that Thai printers lack, and what comes nearest. */
const PLAIN: Record<string, string> = { '×': 'x', '·': '*', '【': '(', '】': ')', '￥': '' };

/** A text in the signs that printers have. One that prints Chinese has no Korean letters. */
export function printedSigns(text: string, language: PaperLanguage, accents?: string[]) {
  const known = (part: string) => knownSigns(part, encodingOf(language), accents);
  if (language.startsWith(LanguageType.ZH)) return known(text);
  return text
    .split(KOREAN)
    .map((part, place) => (place % 2 ? part : known(part)))
    .join('');
}

/** Receipt printers have Thai letters beside all others. */
function onPaper(text: string, language: PaperLanguage) {
  const shown =
    language === LanguageType.TH ? text.replace(/[×·【】￥]/g, (sign) => PLAIN[sign]) : text;
  return shown.replace(/\P{Script=Thai}+/gu, (part) => printedSigns(part, language, [ACCENTS]));
}

export function markupOf({ language, width, pause, isPicture }: PaperHead, papers: string[]) {
  const text = papers.join(CUT);
  // Phones have all letters.
  const signs = isPicture ? text : onPaper(text, language);
  return `{_:${language} ${width} ${pause}}\n${signs}`;
}

/** A markup's papers, and how they are drawn. */
export function readMarkup(markup: string) {
  const head = /^\{_:(\S+) (\d+) (\d+)\}\n/.exec(markup);
  const [line = '', language = LanguageType.ZH, width = 32, pause = 0] = head ?? [];
  return {
    papers: markup.slice(line.length).split(CUT),
    pause: Number(pause),
    printer: {
      cpl: Number(width),
      encoding: encodingOf(language),
    },
  };
}
