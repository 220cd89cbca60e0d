import { marksOf } from '../../../src/core/texts/figureMarks';

export interface Currency {
  abbr: string;
  name: string;
  /** As it stands behind an amount: "元", "円", "₸", "USD". */
  unit: string;
  symbol: string;
  decimals: number;
  /** About ten yuan: what nobody misses. */
  small: number;
}

/** About ten yuan in money whose unit is worth much less than one. */
const SMALL: [amount: number, currencies: string][] = [
  [20, 'BWP CZK ERN LSL MDL MVR MXN NAD SCR SLE STN SZL ZAR ZMW ZWG'],
  [50, 'CUP EGP HNL MRU MUR NIO PHP SRD THB TRY TWD UAH UYU'],
  [100, 'AFN ALL BTN DOP GMD INR KGS MKD MZN RUB'],
  [200, 'BDT CVE DJF DZD ETB HTG ISK JMD JPY KES LRD NPR RSD VUV XPF'],
  [500, 'AMD CRC HUF KMF KZT LKR PKR SDG SOS XAF XOF YER'],
  [2_000, 'AOA ARS CLP IQD KRW MMK MWK NGN RWF'],
  [5_000, 'BIF CDF COP KHR MGA MNT TZS UGX'],
  [20_000, 'GNF IDR LAK PYG SLL SYP UZS'],
  [50_000, 'IRR LBP VND'],
];
/** From here on nobody pays with parts of a unit; in Taiwan nobody does either. */
const WHOLE_FROM = 200;

const formatted = (tag: string, currency: string, currencyDisplay: 'name' | 'narrowSymbol') => {
  const format = new Intl.NumberFormat(tag, { style: 'currency', currency, currencyDisplay });
  const sign = format.formatToParts(2).find(({ type }) => type === 'currency')?.value ?? currency;
  return { sign, decimals: format.resolvedOptions().maximumFractionDigits ?? 2 };
};

/** As people there tell them from other dollars. */
const DOLLARS: Record<string, string | undefined> = { HKD: 'HK$', TWD: 'NT$' };

function nameIn(tag: string, abbr: string) {
  // Shops on the mainland call it as Taiwan does.
  const own = abbr === 'IDR' && tag.startsWith('zh') ? 'zh-tw' : tag;
  return new Intl.DisplayNames(own, { type: 'currency' }).of(abbr) ?? abbr;
}

/** "瑞尔" of "柬埔寨瑞尔"; of "越南盾" nothing would be left that says what it is. */
function chineseUnit(tag: string, abbr: string, name: string) {
  if (abbr === 'CNY') return '元';
  const country = new Intl.DisplayNames(tag, { type: 'region' }).of(abbr.slice(0, 2)) ?? '';
  const unit = name.startsWith(country) ? name.slice(country.length) : name;
  return unit.length > 1 ? unit : name;
}

function unitIn(tag: string, abbr: string, symbol: string, name: string) {
  const language = tag.slice(0, 2);
  if (language === 'zh') return chineseUnit(tag, abbr, name);
  if (marksOf(language, abbr).isBehind) return symbol;
  if (language === 'en' || language === 'es') return abbr;
  // One of both can name the country, too: "日本円", "บาทไทย".
  const inSum = formatted(language, abbr, 'name').sign;
  return inSum.length < name.length ? inSum : name;
}

const known = new Map<string, Currency>();

/** All that there is to know of a currency, for who reads such a language ("th", "zh-tw", "en-GB,en;q=0.9"). */
export function currencyIn(spoken: string, abbr: string): Currency {
  const [asked] = /^[a-z]{2}(-[a-z]{2,4})?\b/i.exec(spoken) ?? ['en'];
  const tag = asked.toLowerCase();
  const key = `${tag} ${abbr}`;
  const made = known.get(key);
  if (made) return made;
  const { sign, decimals } = formatted('en', abbr, 'narrowSymbol');
  const symbol = DOLLARS[abbr] ?? sign;
  const name = nameIn(tag, abbr);
  const small = SMALL.find(([, currencies]) => currencies.includes(abbr))?.[0] ?? 10;
  const currency = {
    abbr,
    name,
    unit: unitIn(tag, abbr, symbol, name),
    symbol,
    decimals: small < WHOLE_FROM && abbr !== 'TWD' ? Math.min(decimals, 2) : 0,
    small,
  };
  known.set(key, currency);
  return currency;
}

/** Each currency that there is, as the reader finds it: by its name. */
export const currenciesIn = (spoken: string) =>
  Intl.supportedValuesOf('currency')
    .map((abbr) => currencyIn(spoken, abbr))
    .sort((one, other) => one.name.localeCompare(other.name, spoken.slice(0, 2)));
