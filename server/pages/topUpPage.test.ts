import { beforeEach, expect, test } from 'vitest';
import type { Form } from '../core/people/session';
import { post, total } from '../core/records/ledger';
import { annotate, dateText, daysAgo, insert, records } from '../core/records/record';
import { demoSecurityCode } from '../demo/seedUnit';
import { walletOf } from '../finance/wallet';
import { logIn, openTestShop, payTopUp } from '../testShop';
import { topUpPage } from './topUpPage';

const SESSION = { unitId: 1, shopId: 11, userId: 101, id: '', isBoss: true, origin: '' };

let boss: ReturnType<typeof logIn>;
let wallet: number;
let billId: number;

const setBalance = (money: number) =>
  post(insert('withdrawal', {}, SESSION).id, dateText(), [
    { what: 'account', a: wallet, num: money - total('account', wallet) },
  ]);

/** The page of a refund that lacks money. */
function cancel(hashKey: string): string {
  const form = { id: billId, hashKey, securityCode: demoSecurityCode };
  const reply = boss.post('vx-rofa-cancellationBill', form);
  expect(reply).toMatchObject({ code: 400, subCode: 401 });
  return reply.data.rechargeUrl;
}

/** A sale of 100 was paid online, and all but 40 is withdrawn since. */
beforeEach(() => {
  openTestShop();
  boss = logIn();
  wallet = walletOf(11, SESSION)?.id ?? 0;
  const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const line = { tenantSpuId, colorId, sizeId, num: 1, price: 100, realPrice: 100, money: 100 };
  const sale: Form = {
    isPend: 0,
    details: [line],
    fin: {},
    main: { hashKey: 'sold', shopId: 11, compId: 0, totalMoney: 100, proDate: dateText() },
    payways: [{ typeId: 16384, accountId: wallet, money: 100, payFlag: 0, tallyType: 2 }],
  };
  billId = boss.ask('vx-rofa-saveBill', sale).val;
  boss.ask('vx-rofa-salesbill-launchMisOnlinePay', { billId, payCode: '134567890123456780' });
  for (const _look of [1, 2]) boss.ask('vx-rofa-salesbill-checkMisPayFlag', { billId });
  setBalance(40);
});

test('a refund that is asked for twice has one code, and takes money once', () => {
  const codes = [cancel('a'), cancel('a')];
  expect(codes[1]).toBe(codes[0]);
  expect(payTopUp(codes[0])).toContain('充值成功，已退款');
  // Pressed twice, or reloaded, the page says what came of it.
  expect(payTopUp(codes[0])).toContain('已退款');
  expect(total('account', wallet)).toBe(0);
  expect(records('topUp', { flag: 1 }, SESSION)).toEqual([]);
});

test('a code of the day before yesterday does nothing until the refund is asked for again', () => {
  const code = cancel('a');
  const [{ id }] = records('topUp', { flag: 1 }, SESSION);
  annotate('topUp', id, { askedOn: daysAgo(1) }, SESSION);
  expect(topUpPage(code.split('token=')[1])).toContain('充值¥60.00');
  // Older ones don't say it.
  for (const askedOn of [daysAgo(2), undefined]) {
    annotate('topUp', id, { askedOn }, SESSION);
    expect(payTopUp(code)).toContain('已失效');
  }
  expect(total('account', wallet)).toBe(40);
  expect(cancel('a')).toBe(code);
  expect(payTopUp(code)).toContain('充值成功，已退款');
});

test('what the owner pays in from the shop’s bank leaves that account', () => {
  const [bank] = records('account', { shopId: 11, acctType: 13, flag: 1 }, SESSION);
  const before = total('account', bank.id);
  const token = cancel('a').split('token=')[1];
  expect(topUpPage(token)).toContain(`<option value="${bank.id}">`);
  expect(topUpPage(token, { money: '60', accountId: String(bank.id) })).toContain('充值成功');
  expect([total('account', bank.id), total('account', wallet)]).toEqual([before - 60, 0]);
});

test('the code of another device takes nothing for what is refunded already', () => {
  const codes = [cancel('a'), cancel('b')];
  payTopUp(codes[0]);
  expect(payTopUp(codes[1])).toMatch(/没有收款：.*作废/);
  expect(total('account', wallet)).toBe(0);
});

test('the page asks for what is missing by now, and nobody pays another sum than he saw', () => {
  const token = cancel('a').split('token=')[1];
  expect(topUpPage(token)).toContain('充值¥60.00');
  setBalance(10);
  expect(topUpPage(token, { money: '60' })).toContain('充值¥90.00');
  expect(total('account', wallet)).toBe(10);
  setBalance(130);
  expect(topUpPage(token)).toContain('余额已足');
  expect(payTopUp(`?token=${token}`)).toContain('>已退款。<');
  expect(total('account', wallet)).toBe(30);
});

test('what is refunded meanwhile without a top-up leaves none open', () => {
  const code = cancel('a');
  setBalance(100);
  boss.ask('vx-rofa-cancellationBill', {
    id: billId,
    hashKey: 'a',
    securityCode: demoSecurityCode,
  });
  expect(payTopUp(code)).toContain('已退款');
  expect(total('account', wallet)).toBe(0);
});
