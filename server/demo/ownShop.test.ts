import { randomUUID } from 'node:crypto';
import { afterEach, expect, test } from 'vitest';
import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { TaskStatus } from '../../src/components/guide/newbie/newbieTaskSteps';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { DictType } from '../../src/db/DictType';
import { playServices } from '../core/outside';
import { param, roundBill, saveParam } from '../core/params';
import { plainNumber } from '../core/people/phoneNumbers';
import type { Form } from '../core/people/session';
import { changeSmsBalance } from '../core/people/smsBalance';
import { sentCode } from '../core/people/smsCodes';
import { closeDb, openDb } from '../core/records/db';
import { post, total } from '../core/records/ledger';
import { dateText, insert, records, update } from '../core/records/record';
import { testControl } from '../core/testControl';
import { saveSmsConfig } from '../customer/crowdMessages';
import { openFullShop } from '../everyForm';
import { claimant } from '../marketing/claimant';
import { methods } from '../methods';
import { numberSteps } from '../pages/numberSteps';
import { logIn } from '../testShop';
import { beginOwnShop, type OwnShop } from './ownShop';
import { SHOP_LANGUAGES } from './ownShopNames';

playServices('sms');
afterEach(closeDb);

const PHONE = '07700900123';

function beginShop(
  language: OwnShop['language'],
  currency = 'GBP',
  account = PHONE,
  phone = PHONE,
) {
  openDb(':memory:');
  testControl.start(true);
  const shop = { name: 'Hilda & Co', phone, language, currency };
  const password = beginOwnShop(shop) as string;
  // It is there now: another start changes nothing.
  expect(beginOwnShop(shop)).toBeUndefined();
  return logIn(account, password);
}

test('the owner logs in with his country’s code, too, and nobody with another one', () => {
  expect(beginShop('en', 'GBP', '+44 7700 900123').record.userId).toBe(101);
  closeDb();
  expect(() => beginShop('en', 'GBP', '+39 7700 900123')).toThrow('账号或密码错误');
});

test.each([
  ['EUR', '+353851234567', '085 123 4567'],
  ['USD', '13015551234', '(301) 555-1234'],
  ['KZT', '87011234567', '+77011234567'],
])('where money is %s, the owner %s logs in as %s', (money, phone, home) => {
  expect(beginShop('en', money, home, phone).record.userId).toBe(101);
});

test.each([
  ['CNY', 35.1],
  ['GBP', 35.11],
])('what a discount leaves of 39.90 is rounded as people pay with %s', (currency, due) => {
  beginShop('zh', currency);
  expect(roundBill(35.112, { unitId: 1, shopId: 11 })).toBe(due);
});

test.each([
  ['zh', '童装码', '80 90 100 110 120 130 140 150'],
  ['zh-tw', '童裝碼', '80 90 100 110 120 130 140 150'],
  ['zh', '腰围码', '25 26 27 28 29 30 31 32 33 34 36'],
  ['en', 'Children', '80 86 92 98 104 110 116 122 128 134 140 146 152'],
  ['ja', '号数', '7号 9号 11号'],
  ['ru', 'Российские', '42 44 46 48 50 52 54 56'],
] as const)('in %s a new shop has the sizes of its labels: %s', (language, group, sizes) => {
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  beginShop(language);
  const known = records('sc_dict', { codeName: group }, session);
  const { codeValue: parentCode } = known[0];
  const names = records('sc_dict', { typeId: DictType.size, parentCode }, session);
  expect(names.map(({ codeName }) => codeName)).toEqual(expect.arrayContaining(sizes.split(' ')));
});

test('who is let in again by his number with its country’s code still logs in, either way', () => {
  const owner = beginShop('en');
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  const [role] = records('role', { code: 'clerk' }, session);
  const ada = { userName: 'Ada', roleIds: String(role.id) };
  const { val: staffId } = owner.ask('vx-mdm-saveStaff', ada);
  const [home, abroad] = ['07700900456', '+447700900456'];
  for (const authPhone of [home, abroad]) {
    owner.ask('vx-mdm-staff-sendCode', { phone: authPhone });
    const verifyCode = sentCode(home);
    owner.ask('vx-mdm-confirmAuthorization', { staffId, authPhone, verifyCode });
  }
  for (const mobile of [home, abroad]) {
    owner.ask('vx-mdm-staff-sendCode', { mobile });
    const login = owner.ask('vx-mdm-rofa-login', { mobile, verifyCode: sentCode(home) });
    expect(login.userId).toBe(staffId);
  }
});

test.each([
  ['GBP', PHONE, '07700900456', '+447700900456'],
  ['EUR', '+393471112223', '3931234567', '+393931234567'],
  ['RUB', PHONE, '89031234567', '+79031234567'],
  ['USD', PHONE, '5550100123', '+15550100123'],
  ['EUR', '+34612000111', '612000222', '+34612000222'],
  ['KZT', '87011234567', '87011234568', '+77011234568'],
  ['THB', '0812345678', '0891234567', '+66891234567'],
  ['BYN', '80291234567', '80291234568', '+375291234568'],
  ['HUF', '06301234567', '06301234568', '+36301234568'],
  ['ISK', '6111234', '6111235', '+3546111235'],
  ['BRL', '21987654321', '55991234567', '+5555991234567'],
  ['NZD', '0211234567', '021123456', '+6421123456'],
])('where money is %s and staff have numbers like %s, %s is %s', (money, staff, home, abroad) => {
  const owner = beginShop('en', money);
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  update('hr_staff', 101, { mobile: staff }, session);
  for (const [known, typed] of [
    [home, abroad],
    [abroad, home],
  ]) {
    const { val: id } = owner.ask('vx-mdm-saveCustomer', { userName: 'Ada', mobile: known });
    expect(claimant(plainNumber(typed), session).id).toBe(id);
    const again = { userName: 'Ida', mobile: typed };
    expect(owner.post('vx-mdm-saveCustomer', again).code).toBeLessThan(0);
    update('sc_user_cust', id, { flag: -1, mobile: '' }, session);
  }
  const neighbour = { userName: 'Eve', mobile: home.replace(/.$/, '9') };
  expect(owner.post('vx-mdm-saveCustomer', neighbour).code).toBe(0);
});

test.each([
  ['USD', '4791234567'],
  ['GBP', '3291234567'],
  ['CNY', '13012345678'],
])(
  'where money is %s, +%s is a phone abroad, and not who has these digits at home',
  (money, home) => {
    beginShop('en', money);
    const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
    const { id } = insert('sc_user_cust', { userName: 'Ada', mobile: home }, session);
    const abroad = claimant(`+${home}`, session);
    expect(abroad.id).not.toBe(id);
    expect(claimant(home, session).id).toBe(id);
    expect(claimant(`00${home}`, session).id).toBe(abroad.id);
  },
);

test('in America a Chinese phone gets nothing of who has its digits behind the 1 that people dial there', () => {
  beginShop('en', 'USD');
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  const { id } = insert('sc_user_cust', { userName: 'Ada', mobile: '3015551234' }, session);
  const step = (mobile: string, code = '') =>
    numberSteps({
      address: '/',
      button: '',
      unit: session,
      form: { mobile, code },
      done: (number) => String(claimant(number, session).id),
    });
  step('+86 130 1555 1234');
  const code = sentCode('13015551234', 'claim');
  expect(step('1 301 555 1234', code).isDone).toBe(false);
  const { html: chinese } = step('008613015551234', code);
  expect([id, claimant('+8613015551234', session).id].map(String)).toEqual([
    String(claimant('(301) 555-1234', session).id),
    chinese,
  ]);
});

test('of two records with one number, as older files have them, each stays who he was', () => {
  beginShop('en');
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  for (const mobile of ['07700900456', '447700900456']) {
    const { id } = insert('sc_user_cust', { userName: mobile, mobile }, session);
    expect(claimant(mobile, session).id).toBe(id);
  }
});

test('a new shop is offered a printer for receipts and one for labels, and is told what each of them is', () => {
  const owner = beginShop('en');
  const offered: Form[] = owner.ask('vx-printV2-printers').rows;
  const known = offered.map(({ code }) =>
    owner.ask('vx-printer-checkPrinterV2', { printerMac: code }),
  );
  expect(known).toEqual([
    { printerType: 400, configScenes: '1' },
    { printerType: 420, configScenes: '2' },
  ]);
});

test('labels of goods codes follow the first template once it is chosen, and others again after it', () => {
  const owner = beginShop('en');
  const using = () => owner.ask('vx-printer-fetchPZCodeSetting').usingPzcode;
  const form = { name: 'Tag', width: 40, high: 30, fields: { name: { print: 1, prefix: '' } } };
  const { val: id } = owner.ask('vx-printer-savePZMTemplate', form);
  expect(using()).toBe(0);
  owner.ask('vx-printer-usePZMTemplate', { id });
  expect(using()).toBe(1);
  owner.ask('vx-printer-usePZMTemplate', { id: 0 });
  expect(using()).toBe(0);
});

test.each(SHOP_LANGUAGES)('a shop of one’s own in %s sells its first goods', (language) => {
  const owner = beginShop(language);
  const rowsOf = (method: string, form: Form = {}): Form[] => owner.ask(method, form).rows;
  const firstJobs = () => {
    const { compulsory, cardClosable } = owner.ask('vx-rofa-getBeginnerTasks');
    const learned = compulsory.filter(({ state }: Form) => state === TaskStatus.Completed);
    return { learned: learned.map(({ code }: Form) => code), cardClosable };
  };
  // Whoever begins a shop is shown the first jobs.
  expect(param('user', 101, 'rofa_need_beginner_task')).toBe('1');
  expect(firstJobs()).toEqual({ learned: [], cardClosable: false });

  const common = { name: 'Scarf', code: 'S1', stdprice1: 30, purPrice: 10 };
  const spuExtraDto = { colorIds: '1', sizeIds: '8' };
  const { val } = owner.ask('vx-dres-saveGoods', { spuCommonDto: common, spuExtraDto });
  const [cash] = rowsOf('vx-fin-acct-list-by-tenantReal');
  expect(cash).toMatchObject({ chanId: AccountsTypes.CASH });
  const line = { tenantSpuId: Number(val), colorId: 1, sizeId: 8, num: 2, price: 30 };
  const main = { shopId: 11, compId: 0, proDate: dateText(), totalNum: 2, totalMoney: 60 };
  owner.ask('vx-rofa-saveBill', {
    isPend: 0,
    main: { ...main, hashKey: randomUUID() },
    details: [{ ...line, realPrice: 30, money: 60 }],
    payways: [{ typeId: 1, accountId: cash.id, money: 60, payFlag: 1, tallyType: 1 }],
    fin: { balance: 0 },
  });
  const [sale] = rowsOf('vx-rofa-sales-bill-list', { pageSize: 5 });
  expect(sale).toMatchObject({ totalMoney: 60 });
  // Nobody is invited to payments that only Chinese banks take.
  expect(param('tenant', 9001, 'rofa_close_scan_pay')).toBe('1');
  expect(firstJobs()).toEqual({ learned: ['createSpu', 'createSalesBill'], cardClosable: true });
});

test('points begin once they are switched on, and pay as their page says', () => {
  const owner = beginShop('en');
  const { val: compId } = owner.ask('vx-mdm-saveCustomer', { userName: 'Ada' });
  const common = { name: 'Scarf', code: 'S1', stdprice1: 30, purPrice: 10 };
  const spuExtraDto = { colorIds: '1', sizeIds: '8' };
  const { val } = owner.ask('vx-dres-saveGoods', { spuCommonDto: common, spuExtraDto });
  const [cash] = owner.ask('vx-fin-acct-list-by-tenantReal').rows;
  const line = { tenantSpuId: Number(val), colorId: 1, sizeId: 8, num: 1, price: 30 };
  const sell = (money: number, usedScore: number, specials: Form[] = []) =>
    owner.ask('vx-rofa-saveBill', {
      isPend: 0,
      main: {
        hashKey: randomUUID(),
        shopId: 11,
        compId,
        totalNum: 1,
        totalMoney: money,
        usedScore,
      },
      details: [{ ...line, realPrice: 30, money: 30 }],
      specials,
      payways: [{ typeId: 1, accountId: cash.id, money, payFlag: 1, tallyType: 1 }],
      fin: { balance: 0 },
    });
  sell(30, 0);
  expect(total('score', compId)).toBe(0);

  const data = [{ code: 'usescore', val: '1', domainKind: 'business', ownerId: 11 }];
  owner.ask('vx-config-saveSystemParam', { ownerKind: '9', data });
  post(-1, dateText(), [{ what: 'score', a: compId, num: 250 }]);
  sell(28, 200, [{ matCode: '66666', price: 2, money: -2, num: -1 }]);
  expect(total('score', compId)).toBe(250 - 200 + 28);
});

test('assistants of a new shop give at most 30% off and take no sales over, its manager does what he likes', () => {
  beginShop('en');
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  const { SALES_MIN_DISCOUNT, MODIFY_SALE_BILL_OWNER_ON_EDIT } = RoleParamKeys;
  const limitsOf = (code: string) => {
    const [{ id }] = records('role', { code }, session);
    return [SALES_MIN_DISCOUNT, MODIFY_SALE_BILL_OWNER_ON_EDIT].map((key) =>
      param('role', id, key),
    );
  };
  const limited = ['0.7', '0'];
  expect(['clerk', 'trainee', 'manager'].map(limitsOf)).toEqual([
    limited,
    limited,
    [undefined, '1'],
  ]);
});

test('customers hear from a shop in its own language, whoever works there', () => {
  const owner = beginShop('en');
  const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
  saveSmsConfig({ sign: 'Hilda' }, session);
  changeSmsBalance(10, '充值', session);
  owner.ask('vx-amkt-saveVipCardParams', { rofa_vip_send_recharge_msg: '1' });
  const { val: compId } = owner.ask('vx-mdm-saveCustomer', { userName: 'Ada', mobile: '07700900' });
  update('sc_user_cust', compId, { vipId: 1 }, session);
  const [cash] = owner.ask('vx-fin-acct-list-by-tenantReal').rows;
  const payways = [{ typeId: 1, accountId: cash.id, money: 50, payFlag: 1 }];
  const main = { compId, rechargeMoney: 50, hashKey: randomUUID() };
  // The till of these tests speaks Chinese.
  owner.ask('vx-mdm-payForRechargeMoney', { main, details: [], payways });
  const [{ content }] = records('smsSent', {}, session);
  expect(content).toMatch(/^[^a-z]*Hilda[^a-z]*You topped up £50.00 at Hilda & Co$/);
});

test('a new shop is told to order the size that is sold out, however many there are of the others', () => {
  const owner = beginShop('en');
  const sizes = [8, 9, 10];
  const { val } = owner.ask('vx-dres-saveGoods', {
    spuCommonDto: { name: 'Shirt', code: 'S1', stdprice1: 30, purPrice: 10 },
    spuExtraDto: { colorIds: '1', sizeIds: sizes.join() },
    skuInvWarnings: sizes.map((sizeId) => ({ colorId: 1, sizeId, invWarningLower: 2 })),
  });
  const tenantSpuId = Number(val);
  const stock = { what: 'stock', a: 11, b: tenantSpuId, c: 1, num: 6 } as const;
  post(
    -1,
    dateText(),
    [9, 10].map((d) => ({ ...stock, d })),
  );
  const [shirt] = owner.ask('vx-rofa-fetchSpuReplenishmentList', { shopId: 11 }).rows;
  expect(shirt.skus).toMatchObject([{ tenantSpuId, sizeId: 8, replenishNum: 2 }]);
});

test.each([
  ['each colour and size', '2'],
  ['whole styles', '1'],
])(
  'who sets no “Warn below” is told to order what he has sold out of, watching %s',
  (_what, mode) => {
    const owner = beginShop('en');
    const session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
    saveParam('shop', 11, 'rofa_inv_warning_mode', mode, session);
    const { val } = owner.ask('vx-dres-saveGoods', {
      spuCommonDto: { name: 'Shirt', code: 'S1', stdprice1: 30, purPrice: 10 },
      spuExtraDto: { colorIds: '1', sizeIds: '8,9' },
    });
    const suggested = () => owner.ask('vx-rofa-fetchSpuReplenishmentList', { shopId: 11 }).rows;
    expect(suggested()).toEqual([]);
    const [cash] = owner.ask('vx-fin-acct-list-by-tenantReal').rows;
    const line = { tenantSpuId: Number(val), colorId: 1, sizeId: 9, num: 1, price: 30 };
    owner.ask('vx-rofa-saveBill', {
      isPend: 0,
      main: { hashKey: randomUUID(), shopId: 11, compId: 0, totalNum: 1, totalMoney: 30 },
      details: [{ ...line, realPrice: 30, money: 30 }],
      payways: [{ typeId: 1, accountId: cash.id, money: 30, payFlag: 1, tallyType: 1 }],
      fin: { balance: 0 },
    });
    // One was sold that wasn't there.
    expect(suggested()).toMatchObject([{ skus: [{ sizeId: 9, stockNum: -1, replenishNum: 2 }] }]);
  },
);

test('an empty shop has an answer for whatever pages ask', () => {
  const { formsOfBoss } = openFullShop('en');
  closeDb();
  openDb(':memory:');
  const shop = { name: 'Hilda & Co', phone: PHONE, language: 'en', currency: 'GBP' } as const;
  const owner = logIn(PHONE, beginOwnShop(shop));
  // What only reads comes first, as long as there is nothing.
  const names = [...formsOfBoss.keys()].sort(
    (one, other) => Number(methods[one].isAllowed ?? 0) - Number(methods[other].isAllowed ?? 0),
  );
  const isBroken = (name: string) => owner.post(name, formsOfBoss.get(name) ?? {}).code === -500;
  expect(names.filter(isBroken)).toEqual([]);
});
