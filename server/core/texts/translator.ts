import { divide, minus, times } from '../../../src/core/numbers/DecimalMath';
import { marksOf, withMarks, withSymbol } from '../../../src/core/texts/figureMarks';
import { pluralForm } from '../../../src/core/texts/pluralForm';
import { withDecimals } from '../../../src/core/texts/withDecimals';

const GAP = '{}';

/** What stands between several sentences in one. */
const COMMAS: Record<string, string> = { zh: '，', ja: '、' };

/**
 * A value by its order or its number, and words that go by one: "{:coupon|coupons}" by the value before
 * them, "{2:is|are}" by the second. "{-%}" and "{-折}" are what comes off where Chinese names the percent
 * or the tenths that are paid.
 */
const GAPS = /\{(\d?)(-[%折])?(?::([^|}]+\|[^}]+))?\}/g;

const WHOLE: Record<string, number> = { '-%': 100, '-折': 10 };

/** 15 for 85 percent of 100, and for 8.5 tenths of 10. */
const comesOff = (paid: string, unit: string) =>
  String(minus(100, times(divide(paid, WHOLE[unit]), 100)));

const plain = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

const YUAN = { abbr: 'CNY', symbol: '¥' };

/** Says in a language what its table has; what nobody has translated stays as it is. */
export function translator(table: Record<string, string>, language = 'en', money = YUAN) {
  const marks = marksOf(language, money.abbr);
  const gaps = RegExp(`(${plain(money.symbol)})?${GAPS.source}`, 'g');
  /** Sentences with numbers or names in them, the most telling ones first. */
  const patterns = Object.entries(table)
    .filter(([chinese]) => chinese.includes(GAP))
    .sort(([one], [other]) => other.replaceAll(GAP, '').length - one.replaceAll(GAP, '').length)
    .map(([chinese, said]) => {
      const parts = chinese.split(GAP).map(plain);
      const pattern = parts.join('(.+?)').replace('(.+?)折', '([\\d.]+)折');
      return { pattern: RegExp(`^${pattern}$`), said };
    });

  /** Several sentences in one, if all of them are the server's. */
  function inParts(text: string) {
    const parts = text.split('，');
    const said = parts.length > 1 ? parts.map(sentence) : parts;
    const isOwn = said.every((part, place) => part !== parts[place]);
    return isOwn ? said.join(COMMAS[language] ?? ', ') : undefined;
  }

  function sentence(text: string): string {
    if (Object.hasOwn(table, text)) return table[text];
    for (const { pattern, said } of patterns) {
      const found = pattern.exec(text);
      if (!found) continue;
      // What reaches over a comma may be the next sentence.
      const parts = found.slice(1).some((value) => value.includes('，')) && inParts(text);
      if (parts) return parts;
      const values = found.slice(1).map(sentence);
      let next = 0;
      let last = '';
      return said.replace(gaps, (_gap, currency = '', place, unit, forms) => {
        if (forms) return pluralForm(forms, place ? values[Number(place) - 1] : last, language);
        next += 1;
        last = values[(Number(place) || next) - 1];
        if (unit) return comesOff(last, unit);
        if (!currency) return last;
        // The sign of an amount stands before its currency, and cents are two digits: "-¥5.50".
        const [, sign, figure] = /^(-?)(.*)$/.exec(last) as string[];
        const written = () => withDecimals(Number(figure), figure.includes('.') ? 2 : 0);
        const marked = /^\d+(\.\d+)?$/.test(figure) ? withMarks(marks, written()) : figure;
        return sign + withSymbol(marks, currency, marked);
      });
    }
    // A part may be the same in both ways of writing Chinese.
    if (language === 'zh' && text.includes('，')) return text.split('，').map(sentence).join('，');
    return inParts(text) ?? text;
  }

  return sentence;
}
