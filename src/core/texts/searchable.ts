import { homeNumber } from './homeNumber';
import { Validators } from './Validators';

/** ASCII and Han: most texts are, and a search goes through all. */
const HAS_ONE_FORM = /^[\x20-\x7e\u3400-\u9fff]*$/;

/** What no accent makes of a plain letter, and the apostrophes that phones type. */
const PLAIN: Record<string, string> = {
  ß: 'ss',
  æ: 'ae',
  œ: 'oe',
  ø: 'o',
  ł: 'l',
  đ: 'd',
  ı: 'i',
  '‘': "'",
  '’': "'",
};

/** Chinese, Japanese, Korean and Thai need no blanks between their words. */
export const NEEDS_NO_BLANKS = /[\u0e00-\u0e7f\u3040-\u9fff\uac00-\ud7af]/;
const NEEDLESS_BLANKS = RegExp(` +(?=${NEEDS_NO_BLANKS.source})`, 'g');

/**
 * A text as searches compare it: people type neither capitals nor accents, either kind of kana, and dashes
 * where they like. 佐藤 幸恵 is 佐藤幸恵, too.
 */
export function searchable(text: unknown) {
  const small = String(text ?? '')
    .toLowerCase()
    .replaceAll('-', '');
  return (HAS_ONE_FORM.test(small) ? small : inOneForm(small)).replace(NEEDLESS_BLANKS, '');
}

function inOneForm(small: string) {
  return small
    .replace(/[ßæœøłđı‘’]/g, (sign) => PLAIN[sign])
    .normalize('NFKD')
    .replace(/[\u0300-\u036f]/g, '')
    .normalize('NFC')
    .replace(/[ァ-ヶ]/g, (kana) => String.fromCharCode(kana.charCodeAt(0) - 0x60));
}

/** The words that somebody searches for. A telephone number is one, without what may be missing in its record. */
export function wordsIn(typed: unknown) {
  const words = String(typed ?? '')
    .replace(/(\d)\s(?=\d{3},\d\d$)/, '$1') // 1 250,00
    .split(/\s+/)
    .filter(Boolean);
  const text = words.join(' ');
  // A code may have dashes, too, and a size behind it.
  const isNumber = /[ +(]|^\d+$/.test(text) && !/^\d+ \d{1,3}$/.test(text);
  const number = isNumber ? Validators.getRealPhone(text) : '';
  return Validators.isAnyPhone(number) ? [homeNumber(number)] : words;
}

/** Tells of texts whether each word that was typed stands in one of them. */
export function searchFor(typed: unknown) {
  const words = wordsIn(typed).map(searchable);
  return (...texts: unknown[]) => {
    const found = words.length ? texts.map(searchable) : [];
    return words.every((word) => found.some((text) => text.includes(word)));
  };
}
