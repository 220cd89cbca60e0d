/** Whose people have a comma before cents, whatever language the application has. */
export const COMMAS =
  'ALL AMD AOA ARS AWG AZN BAM BGN BIF BOB BRL BYN CDF CLP COP CRC CVE CZK DJF DKK DZD EUR GEL GNF HRK HUF IDR ISK KGS KZT LAK LBP LYD MAD MDL MKD MRU MZN NOK PLN PYG RON RSD RUB RWF SEK SRD STN TJS TMT TND TRY UAH UYU UZS VES VND';

interface Marks {
  thousands: string;
  decimal: string;
  /** The currency stands behind its amount: "20,00 €". */
  isBehind: boolean;
  /** Pairs of digits stand before the last three: "12,34,567". */
  hasPairs: boolean;
}

const known = new Map<string, Marks>();

/** How people write who read such a language where a currency is at home: its first letters are that country's. */
export function marksOf(language: string, currency = 'CNY'): Marks {
  // Who reads another language gets English, never the digits of Arabic.
  const [own] = /^(es|ja|ka|ru|th|zh)\b/i.exec(language) ?? ['en'];
  const [country] = /^[A-Z]{2}(?=[A-Z]$)/.exec(currency) ?? ['CN'];
  // Price tags in South Africa say R1,250.00, and some browsers don't know Georgian, which has the marks of Russian.
  const place = own === 'en' && country === 'ZA' ? 'US' : country;
  const tag = `${own === 'ka' ? 'ru' : own}-${place}`;
  const made = known.get(tag);
  if (made) return made;
  const figure = new Intl.NumberFormat(tag).format(1_234_567.8);
  const [thousands, , decimal] = figure.replace(/\d/g, '');
  const price = new Intl.NumberFormat(tag, { style: 'currency', currency: 'USD' }).format(1);
  const marks = {
    thousands: thousands.replace(/\s/, '\u00a0'),
    decimal,
    isBehind: /^\d/.test(price),
    hasPairs: figure.startsWith(`12${thousands}34`),
  };
  known.set(tag, marks);
  return marks;
}

const inPairs = (whole: string) => whole.replaceAll(',', '').replace(/\B(?=(\d\d)*\d{3}$)/g, ',');

/** A figure such as "1,688.40" with such marks: "1.688,40". */
export function withMarks({ thousands, decimal, hasPairs }: Marks, figure: string) {
  const grouped = hasPairs ? figure.replace(/[\d,]+,\d{3}/g, inPairs) : figure;
  return grouped.replace(/[,.]/g, (mark) => (mark === ',' ? thousands : decimal));
}

/** An amount with its currency where people have it: "€20.00", "20,00 €", "CHF 20.00". */
export function withSymbol({ isBehind }: Marks, symbol: string, amount: string) {
  if (isBehind) return `${amount}\u00a0${symbol}`;
  return symbol + (/\p{L}$/u.test(symbol) ? '\u00a0' : '') + amount;
}
