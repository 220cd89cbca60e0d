import { LanguageType, type PaperLanguage } from '../../src/print/LanguageType';
import { say, sayingIn } from '../core/texts/say';
import { traditional } from '../core/texts/traditional';
import en from './words/en';
import es from './words/es';
import ja from './words/ja';
import ka from './words/ka';
import ko from './words/ko';
import ru from './words/ru';
import th from './words/th';
import zh from './words/zh';

export type Word = keyof typeof zh;
/** Most languages put nothing behind a name. */
export type Words = Record<Exclude<Word, 'honorific'>, string> & { honorific?: string };
export type Say = (word: Word) => string;

const TABLES: Partial<Record<PaperLanguage, Words>> = { EN: en, es, ja, ka, ko, ru, th };

export const isWord = (name: string): name is Word => name in zh;

export const wordsIn =
  (language: PaperLanguage): Say =>
  (word) =>
    TABLES[language]?.[word] ??
    (language === LanguageType.ZH_TW ? traditional(zh[word]) : zh[word]);

/** Those that every shop begins with have names of the server's; what a shop has chosen itself stays. */
export const accountNameIn = (language: PaperLanguage, name: string) =>
  sayingIn(language, () => say(name));
