import type { IncomingMessage, ServerResponse } from 'node:http';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { RoleParamKeys } from '../../../src/core/parameters/RoleParamKeys';
import { Features } from '../../../src/core/rights/Features';
import { writeSuggestions } from '../../ai/operationMessages';
import { doAtOnce } from '../../core/background/daily';
import { listen } from '../../core/background/push';
import { finishTask } from '../../core/background/tasks';
import { tellPeople } from '../../core/background/tellPeople';
import { saveTable } from '../../core/documents/files';
import { saveParam } from '../../core/params';
import { endSessionsOf } from '../../core/people/authorizations';
import type { Form, Session } from '../../core/people/session';
import { atShop } from '../../core/places/shopClock';
import { value } from '../../core/records/db';
import { stockOf, total } from '../../core/records/ledger';
import { dateText, insert, records, timeText, update } from '../../core/records/record';
import { sendWebPage } from '../../http/sendPages';
import { diaryReportPage } from '../../pages/diaryReportPage';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

beforeAll(() => openTestShop({ sales: 40 }));
afterAll(closeTestShop);

const CLERK = '13800000003';
const boss = () => logIn();

/** A device that is logged in and hears what the server tells it. */
function device(account?: string) {
  const login = logIn(account);
  const cid = `device ${Math.random()}`;
  const heard: Form[] = [];
  const connect = () => {
    let close = () => {};
    listen(cid, {
      writeHead() {},
      write: (text: string) => text.startsWith('data') && heard.push(JSON.parse(text.slice(6))),
      on: (_event: string, listener: () => void) => {
        close = listener;
      },
      end: () => close(),
    } as never);
  };
  connect();
  login.ask('vx-mdm-user-registerMessageCid', { cid });
  /** What it shows as banners. */
  const banners = () => heard.flatMap(({ msgBean }) => msgBean.body?.text ?? []);
  return { ...login, heard, banners, connect };
}

/** Asked for anything, the server tells everybody what came before. */
const settled = async ({ ask }: ReturnType<typeof logIn>) => {
  ask('vx-rofa-hasTodo');
  await new Promise(setImmediate);
};

test('a finished task and a file tell their owner elsewhere, and nobody else', async () => {
  const [here, there, clerk] = [device(), device(), device(CLERK)];
  const session = { ...here.record, id: here.record.sessionId } as unknown as Session;
  finishTask('batchEnableSpu', session);
  saveTable({ title: '客户', columns: [], rows: [] }, session);
  await settled(here);
  expect(there.banners()).toEqual(['批量启用货品', '客户.xlsx']);
  expect([here.banners(), clerk.banners()]).toEqual([[], []]);
  // Its count changes all the same.
  expect(here.heard.map(({ msgBean }) => msgBean.bizType)).toContain('message');

  const tasks = (who: typeof here, form?: Form) =>
    who.ask('vx-job-vxOnceJobInfoDubbo-listV1', form).rows.map(({ title }: Form) => title);
  expect(tasks(there)).toEqual(['客户.xlsx', '批量启用货品']);
  expect(tasks(there, { bizTypes: 'EXPORT' })).toEqual(['客户.xlsx']);
  expect(tasks(clerk)).toEqual(['批量启用货品']);
});

test('what somebody only looks at is no task, and the same paper is the same file', () => {
  const { ask } = logIn();
  const files = () => value<number>('SELECT count(*) FROM file') ?? 0;
  const told = () => [
    ask('vx-job-vxOnceJobInfoDubbo-listV1').total,
    ask('vx-rofa-message-getUnreadMsgCount').val,
  ];
  const [before, known] = [told(), files()];
  const addresses = [1, 2].map(() => ask('vx-mdm-getSmsBalnaceChangeLogPdf').val);
  expect(addresses[0]).toBe(addresses[1]);
  expect([told(), files()]).toEqual([before, known + 1]);
});

test('a pushed message of the maker brings its link along', async () => {
  const { heard, ask, record } = device();
  const link = { linkUrl: 'https://shop.test/new', isMkt: 1, umKey: 'new' };
  const message = { ...link, title: '新功能', tagOne: '-1', readFlag: 0, userId: 101 };
  insert('message', message, record as Session);
  ask('vx-rofa-hasTodo');
  await new Promise(setImmediate);
  expect(heard.map(({ msgBean }) => msgBean.apnsCustomMsg)).toContainEqual(link);
});

test('of the suggestions of a morning one is shown, and none of another shop', async () => {
  const { heard, ask, record } = device();
  writeSuggestions(record as Session);
  ask('vx-rofa-hasTodo');
  await new Promise(setImmediate);
  const { rows } = ask('vx-rofa-message-findMsgList', {}, { bizType: '5000', pageSize: 0 });
  expect(rows.length).toBeGreaterThan(1);
  const shown = heard.filter(({ msgBean }) => msgBean.bizType === '5000');
  expect(shown.map(({ msgBean }) => msgBean.id)).toEqual([rows[0].id]);
});

test('stock that falls below its bound is told once, until it has been filled up', () => {
  const { record, ask } = boss();
  const session = record as Session;
  const [style] = records('dres_style', { flag: 1, servFlag: 0, special: 0 }, session);
  const [colorId, sizeId] = [style.colorIds, style.sizeIds].map((ids) => Number(ids.split(',')[0]));
  const sku = { tenantSpuId: style.id, colorId, sizeId };
  const setStock = (commitNum: number) =>
    ask('vx-dres-adjustInv', { invId: 11, billDetails: [{ ...sku, commitNum }] });
  setStock(900);
  const others = stockOf(style.id)
    .filter(({ shopId }) => shopId === 11)
    .reduce((all, { num }) => all + num, -900);
  update('dres_style', style.id, { invWarnMin: 10 + others }, session);
  const told = () => records('message', { tagOne: 'invWarning', userId: 101 }, session);
  const steps = [10, 9, 3, 12, 8].map((num) => {
    setStock(num);
    return told().length;
  });
  expect(steps).toEqual([0, 1, 1, 1, 2]);
  expect(told()[0].body.goods).toEqual([{ id: style.id, name: style.name }]);

  const [detail] = records('dres_style_detail', sku, session);
  update('dres_style_detail', detail.id, { invWarningLower: 5 }, session);
  saveParam('shop', 11, 'rofa_inv_warning_mode', '2', session);
  setStock(4);
  expect(told()).toHaveLength(3);
  expect(told()[2].content).toMatch(new RegExp(`^${style.name} .+剩4件$`));

  // Each colour and size that falls at once is named, and leads to the same goods.
  const two = records('dres_style_detail', { tenantSpuId: style.id }, session).slice(0, 2);
  const setBoth = (commitNum: number) =>
    ask('vx-dres-adjustInv', {
      invId: 11,
      billDetails: two.map(({ tenantSpuId, colorId, sizeId }) => {
        return { tenantSpuId, colorId, sizeId, commitNum };
      }),
    });
  setBoth(9);
  for (const { id } of two) update('dres_style_detail', id, { invWarningLower: 5 }, session);
  setBoth(3);
  expect(told()).toHaveLength(4);
  expect(told()[3].content).toMatch(
    new RegExp(`^${style.name} .+剩3件，(?!${style.name}).+剩3件$`),
  );
  expect(told()[3].body.goods).toEqual([{ id: style.id, name: style.name }]);
});

/** On credit. */
function sell(
  { ask, record }: ReturnType<typeof logIn>,
  customer: Form,
  hashKey: string,
  old?: Form,
) {
  const skus = records('dres_style_detail', { flag: 1 }, record as Session);
  const { tenantSpuId, colorId, sizeId } = skus[0];
  const line = { tenantSpuId, colorId, sizeId, num: 2, price: 10, realPrice: 10, money: 20 };
  return ask('vx-rofa-saveBill', {
    main: { ...old, hashKey, shopId: record.shopId, compId: customer.id, totalMoney: 20 },
    isPend: 0,
    details: [line],
    payways: [],
    fin: { balance: -20 },
  });
}

test('a sale that is changed doesn’t tell again what it took', () => {
  const till = boss();
  const session = till.record as Session;
  const [sku] = records('dres_style_detail', { flag: 1 }, session);
  const [customer] = records('sc_user_cust', { flag: 1 }, session);
  const left = total('stock', 11, sku.tenantSpuId, sku.colorId, sku.sizeId);
  update('dres_style_detail', sku.id, { invWarningLower: Math.max(left, 1) }, session);
  const told = () => records('message', { tagOne: 'invWarning', userId: 101 }, session).length;
  const before = told();
  const { val: id, ver } = sell(till, customer, 'sold');
  expect(told()).toBe(before + 1);
  sell(till, { ...customer, rem: '改备注' }, 'changed', { id, ver });
  expect(told()).toBe(before + 1);
});

test('a wholesaler’s sale tells his buyer, with the way to its receipt', () => {
  const wholesaler = logIn('13800000031');
  const session = wholesaler.record as Session;
  const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
  update('shop', 11, { timeZone }, boss().record as Session);
  update('shop', session.shopId, { timeZone: 'Pacific/Kiritimati' }, session);
  const [buyer] = records('sc_user_cust', { buyerUnitId: 1 }, session);
  const { val } = sell(wholesaler, buyer, 'wholesale');
  const { rows } = boss().ask('vx-rofa-message-findMsgList', { tagOneIn: 'ticketBrief' });
  expect(rows[0]).toMatchObject({ unread: 1, body: { billId: val, epid: 3 } });
  const byBuyersClock = Date.parse(rows[0].createdDate);
  expect(Math.abs(byBuyersClock - Date.now())).toBeLessThan(60 * 60_000);
  const open = { id: rows[0].id };
  expect(boss().ask('vx-rofa-message-getMessageById', open).title).toBe(rows[0].title);
  expect(logIn(CLERK).post('vx-rofa-message-getMessageById', open).code).toBeLessThan(0);
  expect(logIn(CLERK).ask('vx-rofa-message-findMsgList', { tagOneIn: 'ticketBrief' }).total).toBe(
    0,
  );
});

/** What a browser that asks for a language shows. */
async function openedIn(language: string, url: URL) {
  let shown = '';
  const answer = { writeHead: () => answer, end: (page: string) => (shown = page) };
  const request = { method: 'GET', headers: { 'accept-language': language }, socket: {} };
  await sendWebPage(request as IncomingMessage, answer as unknown as ServerResponse, url);
  return shown;
}

test('the evening’s report goes to who may read it, and its page knows him by his token', async () => {
  const session = boss().record as Session;
  sell(boss(), records('sc_user_cust', { flag: 1 }, session)[0], 'today');
  const { roleIds } = records('hr_staff', { id: 102 }, session)[0];
  saveParam('role', Number(roleIds), RoleParamKeys.ONLY_SHOW_OWN_SALES, '1', session);
  doAtOnce('shopReport');
  const reports = records('message', { tagOne: 'salesDaily', proDate: dateText() }, session);
  const own = reports.find(({ userId }) => userId === 101) as Form;
  const readers = reports.map(({ userId }) => userId);
  expect(readers).not.toContain(103);
  // Others hear of the day whoever sold nothing himself.
  expect(readers).not.toContain(102);
  expect(readers).toContain(112);
  const addressFor = (token: string) =>
    new URL(
      `http://shop.test/web/diaryReport?extParams=${encodeURIComponent(JSON.stringify({ token }))}`,
    );
  const page = (token: string) => diaryReportPage(addressFor(token));
  expect(page(own.token)).toContain('营业日报');
  const [{ tenantSpuId }] = records('dres_style_detail', { flag: 1 }, session);
  update('dres_style', tenantSpuId, { classId: 0 }, session);
  const inGerman = await openedIn('de-DE,de;q=0.9', addressFor(own.token));
  expect(inGerman).toMatch(/Sales by category.*No category/s);
  expect(page('x')).toContain('没有查看权限');
  update('hr_staff', 101, { flag: 0 }, session);
  expect(page(own.token)).toContain('没有查看权限');
});

test('whose login is ended from a shop in an earlier time zone hears why', async () => {
  const { record } = logIn(CLERK);
  const { unitId } = record;
  for (const [id, timeZone] of [
    [11, 'Asia/Tokyo'],
    [12, 'America/New_York'],
  ] as const) {
    update('shop', id, { timeZone }, record as Session);
  }
  const clerk = device(CLERK);
  atShop({ unitId, shopId: 12 }, () => endSessionsOf(clerk.record.userId, '已取消'));
  await new Promise(setImmediate);
  const { body } = clerk.heard[0].msgBean;
  expect(body).toMatchObject({ text: '已取消' });
  expect(body.data.newLoginTime > clerk.record.loginTime).toBe(true);
});

test('what a business elsewhere causes is told by the clock of who reads it', () => {
  const { record } = logIn(CLERK);
  update('shop', 11, { timeZone: 'Asia/Tokyo' }, record as Session);
  const shop = { ...record, shopId: 11 } as Session;
  const tell = () => tellPeople([Features.sale.add], { title: '新的配货单' }, shop);
  update('shop', 12, { timeZone: 'America/New_York' }, shop);
  vi.useFakeTimers({ toFake: ['Date'] });
  atShop({ ...shop, shopId: 12 }, tell);
  const now = atShop(shop, () => timeText());
  vi.useRealTimers();
  const [told] = records('message', { title: '新的配货单', userId: shop.userId }, shop).slice(-1);
  expect(told.createdDate).toBe(now);
});

test('a shop that closes with a request has nobody left to tell of it', async () => {
  const { ask, heard } = device();
  ask('vx-fin-simple-acct-save', { name: '柜台', acctType: 12 });
  closeTestShop();
  await new Promise(setImmediate);
  expect(heard).toEqual([]);
});
