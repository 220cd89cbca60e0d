import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { findFile } from '../documents/files';
import { readPdf } from '../documents/readPdf';
import { ENGLISH } from './english';
import { say, sayingIn, sayWhy, TABLES } from './say';
import { WORDS } from './words';

const SERVER = join(__dirname, '../..');
/** The text with which a request is refused, or answered. */
const REFUSALS = [
  /\b(?:refuse\w*|saying)\(\s*('[^']*'|`[^`]*`)/g,
  /\b(?:countTries|countStrangersTries|checkPasswordOf)\([^;]*('[^']*')\);/g,
];
const VALUE = /\$\{[^{}]*\}/g;
const HAN = /[\u4e00-\u9fff]/;

beforeAll(() => openTestShop());
afterAll(closeTestShop);

test.each([
  ['大衣', '大衣'],
  ['请选择货品', 'Please choose goods'],
  ['条码123已被其他货品使用：大衣（A1）', 'Barcode 123 belongs to other goods: 大衣 (A1)'],
  [
    '货品大衣只剩3件未发货，可能已由其他设备发货，请重新打开订单',
    /^Only 3 of 大衣 are still to be sent/,
  ],
  [
    '货品2号大衣只剩1件未发货，可能已由其他设备发货，请重新打开订单',
    /^Only 1 of 2号大衣 is still to be sent.* have sent it:/,
  ],
  ['次卡只剩1次', 'Only 1 visit is left on the pass'],
  ['次卡只剩12次', 'Only 12 visits are left on the pass'],
  ['应收金额不符：80，应为100', 'The amount due has changed: 80, but 100 is due'],
  ['货品大衣(A1)已被删除\n是否继续？', '大衣 (A1) has been deleted\nContinue?'],
])('%s', (chinese, english) => {
  const said = sayingIn('en', () => sayWhy(chinese));
  if (typeof english === 'string') expect(said).toBe(english);
  else expect(said).toMatch(english);
});

test('a shop with another currency hears of that, in every language, and people’s words stay', () => {
  const inDollars = (language: string, text: string) =>
    sayingIn(language, () => say(text), { abbr: 'USD' });
  expect([
    inDollars('zh-cn', '人民路店收款80元'),
    inDollars('zh-tw', '人民路店收款80元'),
    inDollars('en', '人民路店收款80元'),
    inDollars('ru', '满¥100返10%，返现¥10'),
    inDollars('zh-cn', '满¥100返10%，返现¥10'),
    ...['en', 'ja', 'th', 'zh-tw'].map((language) => inDollars(language, '元')),
    inDollars('zh-cn', '老客户，满100元送袜子'),
    inDollars('zh-cn', '充值50元'),
    inDollars('en', '返现已使用，收回后客户的赠送金为-5元。'),
    sayingIn('en', () => say('人民路店收款80元')),
  ]).toEqual([
    '人民路店收款80美元',
    '人民路店收款80美元',
    '人民路店 received $80',
    'Кешбэк 10% от 100\u00a0$: 10\u00a0$',
    '满$100返10%，返现$10',
    'USD',
    '米ドル',
    'ดอลลาร์สหรัฐ',
    '美元',
    '老客户，满100元送袜子',
    '充值50元',
    'The cash back has been spent: taking it back leaves the customer -$5 of gift money.',
    '人民路店 received ¥80',
  ]);
});

test('who uses the application in another language is refused in it', () => {
  const { post } = logIn();
  const refused = (language?: string) =>
    post('vx-rofa-saveCheckPlan', { checkType: 1 }, { language }).msg;
  expect(['en', 'ja', 'zh-tw', undefined].map(refused)).toEqual([
    'Please choose what is counted',
    '棚卸範囲を選択してください',
    '請選擇盤點範圍',
    '请选择盘点范围',
  ]);
});

test.each([
  ['en', '白云剩1件，A2剩12件等25款', '白云: 1 left, A2: 12 left, 25 styles in all'],
  ['ru', '销售单', 'Продажа'],
  ['ru', '昨天共成交3单', 'Вчера 3 продажи'],
  ['es-ES,es;q=0.9', '销售单', 'Venta'],
  ['es', 'A1：1件', 'A1: 1 ud.'],
  ['es', '短信余额不足，本次需要1条', 'No quedan SMS suficientes: se necesita 1'],
  ['zh-tw', '新增标签模板', '新增標籤範本'],
  ['zh-tw', '支付宝', '支付寶'],
  ['ja', '满300元8.5折', '¥300以上で15%引き'],
  ['en', '满300元8.5折', '-15% from ¥300 on'],
  ['es', '折扣不能低于70%', 'Como máximo un 30% de descuento'],
  ['en', '消费596元，积596分', '596 points for ¥596'],
  ['en', '业绩90.4元，销售3件，共2单', '¥90.40, 3 pcs on 2 bills'],
  ['en', '人民路店收款12350000元', '人民路店 received ¥12,350,000'],
  ['en', '消费1元，积1分', '1 point for ¥1'],
  ['th', '3款货品滞销，可以做促销活动', 'สินค้าค้าง 3 แบบ จัดโปรโมชันได้'],
  ['th', '顺丰速运', 'SF Express'],
  ['zh-cn', '销售单', '销售单'],
])('in %s, %s is %s', (language, chinese, said) => {
  expect(sayingIn(language, () => say(chinese))).toBe(said);
});

test.each([
  'vx-func-codes',
  'vx-config-sysDictTree',
  'vx-config-spuStdClass-tree',
  'vx-printer-fetchPrinterTypes',
  'vx-mdm-getCustomerOperationsRule',
])('%s names things in the language of whoever asks', (method) => {
  const { post } = logIn();
  const answer = (language: string) => JSON.stringify(post(method, {}, { language }));
  expect(answer('zh-cn')).toMatch(HAN);
  // Prices have the names that the shop gave them.
  const said = answer('ru').replace(/ \([^)]*\)/g, '');
  expect(said.match(/[\u4e00-\u9fff]+/g)).toBeNull();
});

test("the day's end is on paper in the language of whoever asks for it", () => {
  const { ask } = logIn();
  const paper = (language: string) => {
    const { val } = ask('vx-rofa-fetchPdfData', {}, { language });
    const { texts } = readPdf(findFile(new URL(val, 'http://shop.test').pathname)?.content);
    return texts.join('\n');
  };
  expect(paper('zh-cn')).toContain('毛利率');
  // Accounts have the names that the shop gave them.
  expect(paper('en')).toMatch(/Business summary[\s\S]*Gross margin[\s\S]*\d\.\d\d%/);
  expect(paper('es')).toMatch(/\d,\d\d%/);
  expect(paper('es')).not.toMatch(/\d\.\d/);
});

test('every refusal has its words in English', () => {
  const sources = readdirSync(SERVER, { recursive: true, encoding: 'utf8' }).filter((file) =>
    /(?<!\.test)\.ts$/.test(file),
  );
  const said = sources.flatMap((file) => {
    const source = readFileSync(join(SERVER, file), 'utf8');
    return REFUSALS.flatMap((said) => [...source.matchAll(said)]).map(([, text]) =>
      text.slice(1, -1).replace(VALUE, '{}'),
    );
  });
  const missing = said.filter((text) => HAN.test(text) && !Object.hasOwn(ENGLISH, text));
  expect([...new Set(missing)]).toEqual([]);
});

test.each(Object.entries(TABLES))(
  '%s translates nothing that the server no longer says',
  (_, table) => {
    expect(Object.keys(table).filter((text) => !(text in WORDS || text in ENGLISH))).toEqual([]);
  },
);
