/** Such languages have blanks between thousands, too. */
export const hasDecimalComma = (language: string) => ['es', 'ru', 'ka'].includes(language);

/** Whose people write a thousand as 1.000, whatever language the application has. */
const POINTED = 'ARS AZN BAM BOB BRL CLP COP DKK EUR IDR ISK MKD PYG RON RSD TRY UYU VES VND'.split(
  ' ',
);

export const hasPointedThousands = (currency = 'CNY') => POINTED.includes(currency);

/** A figure such as "1,688.40" with the marks of a language: "1 688,40". */
export const withMarksOf = (language: string, figure: string) =>
  hasDecimalComma(language)
    ? figure.replace(/[,.]/g, (mark) => (mark === ',' ? '\u00a0' : ','))
    : figure;

/** An amount with its currency where a language has it: "€20.00", "20,00 €", "CHF 20.00". */
export function withCurrencyOf(language: string, symbol: string, amount: string) {
  if (hasDecimalComma(language)) return `${amount}\u00a0${symbol}`;
  return symbol + (/\p{L}$/u.test(symbol) ? '\u00a0' : '') + amount;
}

/** The number that such a figure says. */
export const numberIn = (language: string, figure: string) =>
  Number(
    hasDecimalComma(language)
      ? figure.replaceAll('\u00a0', '').replace(',', '.')
      : figure.replaceAll(',', ''),
  );
