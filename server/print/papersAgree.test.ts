import { transform } from 'receiptline';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BillRecordType } from '../../src/bill/BillRecordType';
import { RoundMode } from '../../src/bill/RoundMode';
import { receivedMoney } from '../../src/bill/receivedMoney';
import { LanguageType } from '../../src/print/LanguageType';
import { escaped, markupOf, readMarkup } from '../../src/print/paper/markup';
import { mixedText } from '../../src/print/paper/mixedText';
import type { Bill } from '../core/billKinds';
import { sum } from '../core/records/amounts';
import { rows, value } from '../core/records/db';
import { update } from '../core/records/record';
import { currencyIn } from '../core/texts/currencyIn';
import { memberCardAddress } from '../customer/memberCards';
import { FIRST, SECOND, workIn } from '../demo/busyDay/busyShop';
import { workThrough } from '../demo/busyDay/workThrough';
import { newPhone } from '../pages/testPhone';
import { owedWith } from '../standing/account';
import { customerAccount } from '../standing/standingOf';
import { closeTestShop, openTestShop } from '../testShop';
import zh from './words/zh';

const BOSS = { id: '', unitId: 1, shopId: FIRST, userId: 101, isBoss: true, origin: '' };
const PAPERS: Partial<Record<Bill['kind'], string>> = {
  sale: 'saleBillPrint',
  order: 'saleOrderPrint',
  purchase: 'purchaseBillPrint',
  purchaseOrder: 'purchaseOrderPrint',
  supplierPayment: 'payBillPrint',
  recharge: 'rechargeBillPrint',
  timesCard: 'printTimesCardBill',
};
let customers: number[];

beforeAll(() => {
  openTestShop();
  customers = workThrough(Number(process.env.DAY ?? 3), 200, RoundMode.None).customers;
});
afterAll(closeTestShop);

/** A name and the money behind it, as whoever reads it takes them. */
function figureIn(text: string): [name: string, money: number][] {
  const line = text.replace(/<[^>]+>|\s+/g, ' ').trim();
  const [, name, minus, money] = /^(.*?) *([-+]?)[¥￥]?([\d,]+\.\d\d)$/.exec(line) ?? [];
  return money ? [[name.trim(), Number(minus + money.replaceAll(',', ''))]] : [];
}
const added = (figures: [string, number][]) => sum(figures.map(([, money]) => money));

/** What is owed of a sale by now, with the debts that it settles. */
function owedOf({ id, kind, compId, srcType }: Bill) {
  const { bills } = customerAccount(compId);
  const isSale = kind === 'sale' && srcType !== BillRecordType.CollectionBill;
  const standing = isSale && bills.get(id);
  return standing ? owedWith(standing, bills) : undefined;
}

/** What the paper of a bill says of money, where it isn't what the books say. */
function faultsOf(bill: Bill, content: string) {
  const { papers, printer } = readMarkup(content);
  const text = transform(papers[0], { ...printer, command: mixedText('text') });
  const figures = text.split('\n').flatMap(figureIn);
  const of = (...words: (keyof typeof zh)[]) =>
    added(figures.filter(([name]) => words.some((word) => name === zh[word])));
  const ways = figures.filter(([name]) => /^· /.test(name) && !name.includes(zh.unpaid));
  const moved = value("SELECT sum(num) FROM flow WHERE bill = ? AND what = 'account'", bill.id);
  const others = receivedMoney({ ...bill, payMoney: 0 });
  const paid = of('received', 'returned', 'paid');
  const kept = sum([paid, of('cashGiven') ? 0 : -of('change')]);
  const open = of('debt', 'toBePaid', 'settledLater', 'onDelivery', 'cancelled');
  const rest = sum([open, -of('neverPaid', 'offDebt', 'credit', 'movedDebt')]);
  const due = of('due', 'toReturn', 'toPay');
  const pairs: [string, number, number][] = [
    ['ways to pay', added(ways), paid],
    ['paid', kept, Math.abs(moved ?? 0) + Math.abs(others)],
    ['debt', of('debt'), owedOf(bill) ?? of('debt')],
    ['due', due && sum([kept, bill.due < 0 ? -rest : rest]), due],
  ];
  return pairs
    .filter(([, said, right]) => Math.abs(said - right) > 0.005)
    .map(([what, said, right]) => `${bill.billNo}, ${what}: ${said}, not ${right}`);
}

test('each paper says what was paid, and what is open or over explains the rest', () => {
  const shops = new Map([FIRST, SECOND].map((shopId) => [shopId, workIn(shopId)]));
  const bills = rows<{ data: string }>('SELECT data FROM rec WHERE unitId = 1 AND flag = 1')
    .map(({ data }) => JSON.parse(data) as Bill)
    .filter(({ kind }) => PAPERS[kind]);
  const faults = bills.flatMap((bill) => {
    const method = `vx-printer-${PAPERS[bill.kind]}`;
    const paper = shops.get(bill.shopId)?.ask(method, { id: bill.id, printerType: 280 });
    return faultsOf(bill, paper?.content);
  });
  expect(faults).toEqual([]);
});

test('a member’s card adds up to what he has, and each purchase on it to its price', () => {
  for (const id of customers) {
    const holder = update('sc_user_cust', id, { vipId: 1, mobile: `1370000${id}` }, BOSS);
    const page = newPhone(holder).open(memberCardAddress(FIRST));
    const [own, , moves, bought] = page.split(/(?:明细|记录)<\/b>/);
    const has = new Map(own.split('</div>').flatMap(figureIn));
    const sums = ['可用余额', '余额', '定金', '欠款'].map((name) => has.get(name) ?? 0);
    const moved = [...moves.matchAll(/<b>[^<]+/g)].flatMap(([money]) => figureIn(money));
    expect(sum([...sums, -2 * sums[3]])).toBeCloseTo(added(moved), 2);
    for (const purchase of bought.split('<h3>').slice(1)) {
      const [head, goods] = purchase.split('</h3>');
      const prices = goods.split('</div></div>').map((line) => line.replace(/<small>×.*/, ''));
      expect([head, added(prices.flatMap(figureIn))]).toEqual([head, added(figureIn(head))]);
    }
  }
});

test('what shops write every day leaves no boxes on their papers', () => {
  const symbols = Intl.supportedValuesOf('currency')
    .map((abbr) => currencyIn('zh', abbr).symbol)
    .join(' ');
  const names = 'カード・銀行 〜 − «Айгүл» Қуаныш Їжак ¿Qué? ¡Sí! „ა“ a\u200bb\u202fc';
  for (const language of Object.values(LanguageType)) {
    const paper = markupOf({ language, width: 48, pause: 0 }, [escaped(`${symbols} ${names}`)]);
    expect(paper).not.toContain('□');
  }
});
