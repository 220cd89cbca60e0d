import '../../platform/buffer';
import iconv from 'iconv-lite';

/** No printer has Georgian letters: these stand on the country's road signs and passports. */
const GEORGIAN =
  'ა a ბ b გ g დ d ე e ვ v ზ z თ t ი i კ k ლ l მ m ნ n ო o პ p ჟ zh რ r ს s ტ t უ u ფ p ქ k ღ gh ყ q შ sh ჩ ch ც ts ძ dz წ ts ჭ ch ხ kh ჯ j ჰ h';

/** Of Cyrillic letters they have the Russian ones, and of some marks others that look the same. */
const CYRILLIC = 'ә а ғ г қ к ң н ө о ұ у ү у һ х і i ґ г є е ї i ў у';
const MARKS = '・ · • · ‧ · 〜 ～ − – ‐ – ‑ – « “ » ” „ “ ‹ ‘ › ’ ʻ ’ ʼ ’ ¿ ? ¡ !';
const SPELLED = `${GEORGIAN} ${CYRILLIC} ${CYRILLIC.toUpperCase()} ${MARKS}`;

/** Signs that stand for one currency each, and that few printers and fonts have. */
const CURRENCIES =
  '₾ GEL ₽ RUB ៛ KHR ₸ KZT ₺ TRY ₼ AZN ₴ UAH ₩ KRW ₫ VND ₹ INR ৳ BDT ₱ PHP ₭ LAK ₮ MNT ₪ ILS ₦ NGN ₵ GHS ₡ CRC ₲ PYG ֏ AMD ؋ AFN ⃀ KGS ฿ THB';

const WORDS: Record<string, string | undefined> = {
  ...Object.fromEntries(
    [...SPELLED.matchAll(/(\S+) (\S+)/g)].map(([, sign, word]) => [sign, word]),
  ),
  '\u00a0': ' ',
  '\u202f': ' ',
  '£': '￡',
  ...Object.fromEntries(
    [...CURRENCIES.matchAll(/(\S) (\S+)/g)].map(([, sign, abbr]) => [sign, `${abbr} `]),
  ),
  ß: 'ss',
  æ: 'ae',
  Æ: 'AE',
  ø: 'o',
  Ø: 'O',
  ł: 'l',
  Ł: 'L',
  đ: 'd',
  Đ: 'D',
  ı: 'i',
  º: 'o',
  ª: 'a',
  '™': 'TM',
  '®': '(R)',
  '©': '(C)',
};

const MISSING = '□';

/** What stands for a sign that no printer has. */
export const spelledSign = (sign: string) => WORDS[sign];

/** Latin letters beyond the plain ones, and the pound and the marks that come with them. */
const ACCENTED = /[¡£ª«º»¿À-ÖØ-öø-ɏḀ-ỿ]/;

export const isAccented = (sign: string) => ACCENTED.test(sign);

/** Korean letters, for which a printer has a font of its own. */
export const KOREAN = /([\u3131-\u318e\uac00-\ud7a3]+)/;

/** Thai letters with their signs, and the baht. */
export const THAI = /([\u0e00-\u0e7f]+)/;

/** Receipt printers have them as wide as plain letters; the Chinese ones, as wide as two, tear a word. */
export const ACCENTS = 'cp1252';

const isKnown = (sign: string, encodings: string[]) =>
  encodings.some((encoding) => {
    const bytes = iconv.encode(sign, encoding);
    return bytes.length <= 2 && bytes.toString('latin1') !== '?';
  });

/** Printers have characters of two bytes at most; of others the plain letter, or one sign that can be seen. */
export const knownSigns = (text: string, ownEncoding: string, accents: string[] = []) =>
  text.replace(/[\u0080-\u{10ffff}]/gu, (sign, at: number) => {
    if (isKnown(sign, isAccented(sign) ? accents : ['gb18030', ownEncoding])) return sign;
    const plain = sign.normalize('NFKD').replace(/\p{M}/gu, '');
    // A currency keeps its distance from an amount behind it alone.
    const word = /\d/.test(text[at + sign.length])
      ? WORDS[sign]
      : WORDS[sign]?.replace(/(?<=\w) $/, '');
    return word ?? (/^[\x20-\x7e]+$/.test(plain) ? plain : MISSING);
  });
