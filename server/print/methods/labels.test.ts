/*
 * Prints labels through the server's handlers in one test shop and reads the returned commands as
 * text. The shop opens once for all tests, so what one of them saves, such as a usual template, a
 * currency or a price, is still there for the next. Some tests therefore put values back, and the
 * order of the tests matters. ask gives the data of an answer, while post gives the whole answer
 * with its code, which the refused cases look at.
 */
import iconv from 'iconv-lite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DictType } from '../../../src/db/DictType';
import { labelBytes } from '../../../src/print/BillPrintParser';
import type { Form } from '../../core/people/session';
import { insert, records, update } from '../../core/records/record';
import { demoLogins } from '../../demo/seed';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { printedPapers } from '../printedPapers';

const { execStd, safetyCat, grade, origin, inspecter } = DictType;

let boss: ReturnType<typeof logIn>;
let skus: Form[];

beforeAll(() => {
  openTestShop();
  boss = logIn();
  skus = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
});
afterAll(closeTestShop);

const line = ({ tenantSpuId, colorId, sizeId }: Form, num = 1) => ({
  tenantSpuId,
  colorId,
  sizeId,
  num,
  printNum: num,
});
const styles = () => boss.ask('vx-dres-spu-list', {}).rows as Form[];
/**
 * The lookahead cuts before a line that begins with '! ' without eating it, so each part is one
 * print order with its own header.
 */
const labels = (...details: Form[]) =>
  boss.ask('vx-printer-tagPrint', { details }).content.split(/^(?=! )/m) as string[];

test('each colour and size gets its own label, with its barcode and as many copies as asked for', () => {
  const printed = labels(line(skus[0], 3), line(skus[1], 12));
  expect(printed.map((label) => /^! 0 200 200 240 (\d+)\r/.exec(label)?.[1])).toEqual(['3', '12']);
  for (const [place, label] of printed.entries()) {
    expect(label).toMatch(
      new RegExp(`^BARCODE 128 2 1 \\d+ 12 \\d+ ${skus[place].barcode}\r$`, 'm'),
    );
  }
});

test('a large purchase gets all of its labels, though printers count to 999', () => {
  const counts = labels(line(skus[0], 2000)).map(
    (label) => /^! 0 200 200 240 (\d+)/.exec(label)?.[1],
  );
  expect(counts).toEqual(['999', '999', '2']);
});

test('a size with a price of its own shows that', () => {
  const priced = styles().find(({ priceBySku }) => priceBySku) as Form;
  const own = skus.filter(({ tenantSpuId }) => tenantSpuId === priced.id);
  // The first and the last size are printed because their prices differ: the last one costs 20
  // more than the style's own price.
  const prices = labels(line(own[0]), line(own[own.length - 1])).map(
    (label) => /￥(\d+)/.exec(label)?.[1],
  );
  expect(prices).toEqual([priced.stdprice1, priced.stdprice1 + 20].map(String));
});

test('goods without a price aren’t labelled as free', () => {
  const { id, ver, ...style } = styles().find(({ priceBySku }) => !priceBySku) as Form;
  const sku = skus.find(({ tenantSpuId }) => tenantSpuId === id) as Form;
  const session = { ...boss.record, unitId: 1 } as never;
  expect(labels(line(sku))[0]).toContain(`￥${style.stdprice1}`);
  update('dres_style', id, { stdprice1: 0 }, session);
  const [label] = labels(line(sku));
  expect(label).toContain(style.code);
  // Neither the money sign nor the prefix may be left: a price of 0 gives no text, and the field
  // drops out as a whole.
  expect(label).not.toMatch(/￥|价/);
  update('dres_style', id, { stdprice1: style.stdprice1 }, session);
});

test('labels and their samples name the money of the shop', () => {
  const style = styles().find(({ priceBySku }) => !priceBySku) as Form;
  const sku = skus.find(({ tenantSpuId }) => tenantSpuId === style.id) as Form;
  // The yuan comes last, because the shop keeps its currency and later tests expect ￥.
  for (const [abbr, sign] of [
    ['USD', '$'],
    ['CNY', '￥'],
  ]) {
    boss.ask('vx-config-currency-save', { abbr });
    // A price from 1000 on is printed with a comma, which the number in stdprice1 doesn't have.
    const label = labels(line(sku))[0].replace(',', '');
    expect(label).toContain(`${sign}${style.stdprice1}`);
    const { rows } = boss.ask('vx-printer-findPZMTemplates');
    expect(rows.some(({ picture }: Form) => picture.includes(`${sign}1,299`))).toBe(true);
  }
});

test('a name commands nothing, and the barcode has its place below a long one', () => {
  const [sku] = skus;
  const style = boss.ask('vx-dres-spu-list', { id: sku.tenantSpuId }).rows[0];
  boss.ask('vx-printer-saveTagTemplate', {
    name: '长',
    width: 40,
    high: 30,
    defaultFlag: 1,
    fields: {
      name: { print: 1, prefix: `${'很长的名字'.repeat(20)}\r\nPRINT\r\n` },
      barcode: { print: 1, prefix: '' },
    },
  });
  const [label] = labels(line(sku));
  // The prefix brings a PRINT between line breaks. If the breaks got through, a second line would
  // begin with PRINT.
  expect(label.match(/^PRINT/gm)).toHaveLength(1);
  const [, height, y] = /^BARCODE 128 2 1 (\d+) 12 (\d+)/m.exec(label) ?? [];
  // The label is 240 high in the same unit, so the barcode's top and height together must stay
  // below that.
  expect(Number(y) + Number(height)).toBeLessThan(240);
  expect(style).toBeTruthy();
});

test('a label says what printers can say of its texts', () => {
  const template = {
    name: '外文',
    width: 40,
    high: 30,
    defaultFlag: 1,
    fields: { code: { print: 1, prefix: 'Größe ñ™🙂𠮷:' } },
  };
  boss.ask('vx-printer-saveTagTemplate', template);
  // Letters lose their accents, ß becomes ss and ™ becomes TM; the last two signs before the colon
  // leave a single box.
  expect(labels(line(skus[0]))[0]).toContain(' Grosse nTM□:');
});

// The first two aren't above 0, 1.5 isn't whole, 'x' is no number, and 10000 is one more than a
// line may have.
test.each([0, -1, 1.5, 'x', 10_000])('%s labels are refused', (num) => {
  const details = [{ ...line(skus[0]), num }];
  expect(boss.post('vx-printer-tagPrint', { details }).code).toBeLessThan(0);
});

test('labels of goods codes follow the template that the unit has chosen', () => {
  const details = [line(skus[0])];
  const print = (templateId: number, printer?: Form) =>
    boss.post('vx-printer-getTemplateInstruction', { details, templateId, ...printer });
  // Number 0 finds no template, and that case has a code of its own, which the application can
  // tell from other refusals.
  expect(print(0).code).toBe(-93);
  const { rows } = boss.ask('vx-printer-findPZMTemplates');
  boss.ask('vx-printer-usePZMTemplate', { id: rows[1].id });
  const { templateId } = boss.ask('vx-printer-fetchPZCodeSetting');
  expect(templateId).toBe(rows[1].id);
  expect(print(templateId).data.content[0]).toContain('PAGE-WIDTH 400');

  const cloud = { printChannelId: 1, clientDeviceNo: boss.record.deviceNo };
  boss.ask('vx-printer-saveCloudPrinterNo', { ...cloud, printerTypeId: 400, code: 'CODES' });
  print(templateId, cloud);
  const [paper] = printedPapers();
  expect(paper.printer).toBe('云盒 CODES');
  expect(paper.markup).toContain('PAGE-WIDTH 400');
});

/**
 * Valid as it stands, so a refusal comes from the one field that a case adds or replaces.
 */
const TEMPLATE = { name: '试', width: 40, high: 30, fields: {} };

// 40.5 passes the check for a size above 0 and fails only as no whole number; 6 is one beyond the
// highest speed.
test.each<[string, Form]>([
  ['commands in place of the darkness', { contrast: '1\r\nPRINT' }],
  ['a speed that no printer has', { speed: 6 }],
  ['a margin that is no number', { marginTop: 'x' }],
  ['half a millimetre', { width: 40.5 }],
])('a label template with %s is refused', (_what, fields) => {
  expect(boss.post('vx-printer-saveTagTemplate', { ...TEMPLATE, ...fields }).code).toBeLessThan(0);
});

test('templates belong to the shop of who saves them; who may only add makes none the usual', () => {
  const { rows } = boss.ask('vx-printer-fetchTagTemplates');
  const usual = rows.find(({ defaultFlag }: Form) => defaultFlag === 1);
  const clerk = boss.ask('vx-om-getPositionList').rows.find(({ code }: Form) => code === 'clerk');
  const position = boss.ask('vx-om-role-getWithPrivs', { id: clerk.id });
  // Leaves the clerk a single right, with which he may add templates but not change them.
  boss.ask('vx-om-role-saveWithPrivs', { ...position, funcs: [{ id: '403-50-10' }] });
  const { record, ask, post } = logIn(demoLogins[2].account);
  // The form claims another shop and the default flag, and gives the width as text. What is stored
  // has his own shop, flag 0 and the number 50.
  const { val: id } = ask('vx-printer-saveTagTemplate', {
    ...TEMPLATE,
    width: '50',
    shopId: record.shopId + 1,
    defaultFlag: 1,
  });
  expect(ask('vx-printer-getTagTemplate', { id })).toMatchObject({
    width: 50,
    shopId: record.shopId,
    defaultFlag: 0,
  });
  expect(ask('vx-printer-getTagTemplate')).toMatchObject({ id: usual.id });
  // With an id the same form is a change, for which his right doesn't suffice.
  expect(post('vx-printer-saveTagTemplate', { ...TEMPLATE, id }).msg).toContain('权限');
});

test('a printer with Korean letters puts them on its test page and on labels, beside Chinese ones', () => {
  const printLanguage = 'ko';
  const session = { ...boss.record, unitId: 1 } as never;
  const { id, name } = styles()[0];
  const sku = skus.find(({ tenantSpuId }) => tenantSpuId === id) as Form;
  // Spreading the usual template keeps its id, so that one is changed and no second one is made.
  boss.ask('vx-printer-saveTagTemplate', {
    ...boss.ask('vx-printer-getTagTemplate'),
    fields: { name: { print: 1, prefix: '' } },
  });
  update('dres_style', id, { name: '셔츠 衬衫' }, session);
  // Hangul comes out for 'EN' as well as for 'ko'; the call after the loop names no language and
  // gets boxes.
  for (const language of [printLanguage, 'EN']) {
    const form = { details: [line(sku)], printLanguage: language };
    // The printer is switched to Korean for one piece and back to Chinese for the next, each with
    // a TEXT of its own.
    expect(boss.ask('vx-printer-tagPrint', form).content).toMatch(
      /COUNTRY KOREA\r\nTEXT \S+ 0 12 12 셔츠\r\nCOUNTRY CHINA\r\nTEXT .* 衬衫\r/,
    );
  }
  expect(labels(line(sku))[0]).toContain('□□ 衬衫');
  update('dres_style', id, { name }, session);

  const params = JSON.stringify({ printLanguage });
  const printer = { connectTypeId: 1, printerTypeId: 100, scene: 2, params };
  const { id: printerConfigId } = insert('printTemplate', printer, session);
  const page = boss.ask('vx-printer-printTest', { printerConfigId }).content;
  expect(page).toContain('프린터가');
  // The right text doesn't prove that the printer can read it: the bytes must hold the Korean part
  // in its own encoding.
  const bytes = Buffer.from(labelBytes(page));
  expect(bytes.includes(iconv.encode('프린터가', 'ksc5601'))).toBe(true);
});

test('a label says all that the law wants to be read on it', () => {
  const session = { ...boss.record, unitId: 1 } as never;
  const [sku] = skus;
  const texts: Form = {
    execStd: 'FZ/T 73020-2019',
    safetyCat: 'B类 直接接触皮肤',
    grade: '合格品',
    origin: '浙江杭州',
    inspecter: '检验员02',
  };
  const types = { execStd, safetyCat, grade, origin, inspecter };
  // Each name gets a dictionary entry of its own type, numbered 9000 to 9004, and the style then
  // points to it by fields such as execStdId.
  const codes = Object.entries(types).map(([name, typeId], index) => {
    const codeValue = 9000 + index;
    insert('sc_dict', { typeId, codeValue, codeName: texts[name] }, session);
    return [`${name}Id`, codeValue];
  });
  update('dres_style', sku.tenantSpuId, Object.fromEntries(codes), session);
  const fields = Object.fromEntries(
    Object.keys(texts).map((name) => [name, { print: 1, prefix: '' }]),
  );
  // This must be the template that the boss's labels follow; changing another would leave the
  // print as it was.
  const [template] = records('tagTemplate', { shopId: 11, defaultFlag: 1 }, session);
  update('tagTemplate', template.id, { fields, width: 60, high: 60 }, session);
  const [label] = labels(line(sku));
  for (const text of Object.values(texts)) expect(label).toContain(text);
});

test('a hang tag shows the tag price beside what one pays, also where sizes have their own prices', () => {
  const session = { ...boss.record, unitId: 1 } as never;
  const fields = {
    tagPrice: { print: 1, prefix: '吊牌价:' },
    price: { print: 1, prefix: '现价:' },
  };
  const [template] = records('tagTemplate', { shopId: 11, defaultFlag: 1 }, session);
  update('tagTemplate', template.id, { fields }, session);
  // First goods with one price, then goods with prices by size. Of the latter the first size is
  // taken, which costs the style's own price.
  for (const priceBySku of [0, 1]) {
    const style = styles().find((one) => one.priceBySku === priceBySku) as Form;
    const sku = skus.find(({ tenantSpuId }) => tenantSpuId === style.id) as Form;
    update('dres_style', style.id, { tagPrice: 2999 }, session);
    const [label] = labels(line(sku));
    expect(label).toContain('吊牌价:￥2,999');
    expect(label).toContain(`现价:￥${style.stdprice1}`);
  }
});
