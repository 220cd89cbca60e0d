import { createInterface } from 'node:readline/promises';

/** What most shops of a language take. */
const CURRENCIES = {
  zh: 'CNY',
  'zh-tw': 'TWD',
  en: 'USD',
  ja: 'JPY',
  es: 'EUR',
  ru: 'RUB',
  th: 'THB',
  ka: 'GEL',
};

/** Other names for a language, and what people pay with there. */
const ALSO = {
  'zh-hk': ['zh-tw', 'HKD'],
  'zh-hant': ['zh-tw', 'TWD'],
};

const isPhone = (text) => /^\+?\d{5,15}$/.test(text);
/** Without the "+" nobody could tell the country's code, and the number as it is dialled at home. */
const numberIn = (text) => text?.replace(/[^+\d]/g, '');
const isCurrency = (text) => Intl.supportedValuesOf('currency').includes(text);

/** What a shop of one's own needs to begin: as it was given, or asked for where somebody can answer. */
export async function askForShop({ name, phone, language, currency }) {
  const isAsked = process.stdin.isTTY;
  const lines = createInterface({ input: process.stdin, output: process.stdout });
  // Ctrl+C at a question: nothing has begun yet.
  lines.once('SIGINT', () => process.exit(1));
  async function find(given, question, standard, isRight, read = (text) => text) {
    let answer = read(given);
    while (answer === undefined || !isRight(answer)) {
      if (!isAsked) {
        console.error(`${question}? Give it: ${standard}`);
        process.exit(1);
      }
      if (answer) console.log(`  "${answer}" can't be taken.`);
      const hint = standard.startsWith('--') ? '' : ` (${standard})`;
      const typed = (await lines.question(`  ${question}${hint}: `)).trim();
      answer = read(typed || (hint && standard));
    }
    return answer;
  }
  try {
    const known = Object.keys(CURRENCIES);
    const shop = { name: await find(name, 'Name of the shop', '--name "My shop"', Boolean) };
    const number = 'Telephone number of its owner, 5 to 15 digits';
    shop.phone = await find(phone, number, '--phone 07700900123', isPhone, numberIn);
    const question = `Language, one of ${[...known, 'zh-hk'].join(', ')}`;
    const isKnown = (text) => known.includes(text) || text in ALSO;
    const spoken = await find(language, question, 'en', isKnown, (text) => text?.toLowerCase());
    const [own, usual] = ALSO[spoken] ?? [spoken, CURRENCIES[spoken]];
    shop.language = own;
    const code = 'Currency, by its three letters, such as GBP';
    shop.currency = await find(currency, code, usual, isCurrency, (text) => text?.toUpperCase());
    return shop;
  } finally {
    lines.close();
  }
}
