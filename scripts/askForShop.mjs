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

const isPhone = (text) => /^\d{5,15}$/.test(text);

/** What a shop of one's own needs to begin: as it was given, or asked for where somebody can answer. */
export async function askForShop({ name, phone, language, currency }) {
  const isAsked = process.stdin.isTTY;
  const lines = createInterface({ input: process.stdin, output: process.stdout });
  async function find(given, question, standard, isRight) {
    let answer = given;
    while (answer === undefined || !isRight(answer)) {
      if (!isAsked) throw new Error(`${question}? Give it: ${standard}`);
      const hint = standard.startsWith('--') ? '' : ` (${standard})`;
      answer = (await lines.question(`  ${question}${hint}: `)).trim();
      if (!answer && hint) answer = standard;
    }
    return answer;
  }
  try {
    const known = Object.keys(CURRENCIES);
    const shop = { name: await find(name, 'Name of the shop', '--name "My shop"', Boolean) };
    const plain = phone?.replace(/[^\d]/g, '');
    shop.phone = await find(plain, 'Telephone number of its owner', '--phone 07700900123', isPhone);
    shop.language = await find(language, `Language, one of ${known.join(', ')}`, 'en', (text) =>
      known.includes(text),
    );
    const usual = CURRENCIES[shop.language];
    const isCurrency = (text) => /^[A-Z]{3}$/.test(text);
    shop.currency = await find(currency?.toUpperCase(), 'Currency', usual, isCurrency);
    return shop;
  } finally {
    lines.close();
  }
}
