import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { AccountsTypes } from '../../../src/bill/AccountsTypes';
import { DictType } from '../../../src/db/DictType';
import { callAs } from '../../call';
import { saveParam } from '../../core/params';
import type { Form, Session } from '../../core/people/session';
import { total } from '../../core/records/ledger';
import { dateText, insert, records, roundMoney, update } from '../../core/records/record';
import { skuTitle } from '../../goods/styles';
import { stillHeld } from '../../sale/lastBought';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { linkTo } from '../connecting';
import { supplyingUnits } from '../membership';
import { type Pieces, sendingForm } from '../sendingForm';
import {
  asUpstream,
  buyerAt,
  joinUpstream,
  leaveUpstream,
  type Upstream,
  upstreamsOf,
} from '../upstreams';

const shop: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

const LISTS = {
  chain: 'vx-rofa-chain-pur-distBill-list',
  link: 'vx-rofa-chain-link-getLinkDistBillList',
};

let boss: ReturnType<typeof logIn>;
/** Takes goods in without seeing what they cost. */
let receiver: ReturnType<typeof logIn>;
let office: Upstream;
let link: Upstream;
let bank: number;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  receiver = logIn('13800000009');
  [office] = upstreamsOf(shop, 'chain');
  [link] = upstreamsOf(shop, 'link');
  bank = records('account', { chanId: AccountsTypes.CARD, shopId: 11 }, shop)[0].id;
});
afterAll(closeTestShop);

/** Some colours and sizes of an upstream's style. */
const piecesOf = (upstream: Upstream, place: number, nums: number[]): Pieces[] => {
  const there = asUpstream(upstream, shop);
  const { id } = records('dres_style', {}, there)[place];
  const skus = records('dres_style_detail', { tenantSpuId: id }, there);
  return nums.map((num, index) => [skus[index], num]);
};

function send(upstream: Upstream, pieces: Pieces[], main: Form = {}) {
  const there = asUpstream(upstream, shop);
  const form = sendingForm(pieces, buyerAt(upstream, shop), there, main);
  const { code, msg, data } = callAs(there, 'vx-rofa-saveBill', form);
  if (code) throw new Error(msg);
  return { distBillId: data.val as number, ...upstream, ver: data.ver as number };
}

type Sent = ReturnType<typeof send>;

const detailOf = ({ distBillId, chainUniCode }: Sent, who = boss) =>
  who.ask('vx-rofa-chain-pur-distBill-detail', { distBillId, chainUniCode });

function formOf({ main, details }: Form, paid = 0, more: Form = {}): Form {
  const { distBillId, distBillVer, billNo, chainUniCode, favorMoney, otherCost } = main;
  const way = { typeId: 4, accountId: bank, money: paid, payFlag: 1, tallyType: 1 };
  return {
    main: {
      srcType: main.isWr ? 19 : '10',
      hashkey: randomUUID(),
      shopId: 11,
      proDate: dateText(),
      partnerBillId: distBillId,
      distBillVer,
      partnerBillNo: billNo,
      chainUniCode,
      favorMoney,
      otherCost,
      totalMoney: main.totalMoney,
    },
    details,
    payways: paid ? [way] : [],
    fin: { balance: 0 },
    ...more,
  };
}

const save = 'vx-rofa-savePurchaseBill';
const waits = ({ distBillId, type }: Sent, flag = 1) =>
  (boss.ask(LISTS[type], { flag }).rows as Form[]).find((row) => row.distBillId === distBillId);
const owed = ({ suppId }: Upstream) => total('balance', suppId);
const ownStyle = (chainSpuId: number) => records('dres_style', { chainSpuId }, shop)[0];
const stockOf = ([{ tenantSpuId }]: Pieces) => {
  const { id } = ownStyle(tenantSpuId);
  return records('dres_style_detail', { tenantSpuId: id }, shop).reduce(
    (sum, { colorId, sizeId }) => sum + total('stock', 11, id, colorId, sizeId),
    0,
  );
};

test.each([
  ['head office', 'purDistBill', () => office],
  ['wholesaler', 'linkDistBill', () => link],
] as const)('what the %s has sent waits as a to-do that counts just its list', (...given) => {
  const [, kind, upstream] = given;
  const { type } = send(upstream(), piecesOf(upstream(), 0, [1]));
  const waiting = boss.ask(LISTS[type], { flag: 1, pageSize: 0 }).rows as Form[];
  expect(boss.ask('vx-rofa-todo-list')[kind].itemCnt).toBe(waiting.length);
});

test('a delivery is in stock after one save, at the shop’s prices, paid and owed as it should be', () => {
  const pieces = piecesOf(office, 0, [3, 2, 1]);
  const sent = send(office, pieces);
  const before = owed(office);
  expect(boss.ask('vx-rofa-todo-list').purDistBill.itemCnt).toBeGreaterThan(0);
  const ofOffice = boss.ask(LISTS.chain, { searchToken: office.name }).rows as Form[];
  expect(ofOffice.map(({ distBillId }) => distBillId)).toContain(sent.distBillId);
  const detail = detailOf(sent);
  expect(detail.main).toMatchObject({ totalNum: 6, salesNum: 6, backNum: 0, totalMoney: 588 });
  const priced = detail.details.map((line: Form) => ({ ...line, stdprice1: 259 }));
  const form = formOf({ ...detail, details: priced }, 300);
  const { val } = boss.ask(save, form);
  const [{ tenantSpuId: chainSpuId }] = pieces[0];
  expect(ownStyle(chainSpuId)).toMatchObject({ stdprice1: 259, purPrice: 98 });
  expect(stockOf(pieces[0])).toBe(6);
  expect(roundMoney(owed(office) - before)).toBe(-288);
  expect([waits(sent), waits(sent, 2)]).toMatchObject([undefined, { purBillId: val }]);

  // The answer got lost, then another phone comes.
  expect(boss.ask(save, form).val).toBe(val);
  expect(boss.post(save, formOf(detail)).msg).toContain('采购单号：CG');
  expect(stockOf(pieces[0])).toBe(6);

  boss.ask('vx-rofa-cancelPurchaseBill', { id: val });
  expect([stockOf(pieces[0]), owed(office)]).toEqual([0, before]);
  expect(waits(sent)).toBeDefined();
});

test('who may not see costs takes in what was sent, whatever his form says, and the sum is right', () => {
  const pieces = piecesOf(office, 1, [2, 2]);
  const sent = send(office, pieces);
  const before = owed(office);
  const detail = detailOf(sent, receiver);
  expect(JSON.stringify([detail, receiver.ask(LISTS.chain, { flag: 1 })])).not.toMatch(/[mM]oney/);
  expect(detail.details[0]).not.toHaveProperty('price');
  const forged = detail.details.map((line: Form) => ({ ...line, num: 80, price: 0.01 }));
  receiver.ask(save, formOf({ ...detail, details: forged }));
  expect(stockOf(pieces[0])).toBe(4);
  expect(roundMoney(owed(office) - before)).toBe(-1680);
});

test('what the upstream changes afterwards waits again, and changes that very purchase', () => {
  const pieces = piecesOf(link, 0, [5, 5]);
  const sent = send(link, pieces);
  const { val } = boss.ask(save, formOf(detailOf(sent), 880));
  const before = owed(link);
  const hour = detailOf(sent);
  const changed = piecesOf(link, 0, [5, 2, 1]);
  send(link, changed, { id: sent.distBillId, ver: sent.ver });
  expect(waits(sent)).toMatchObject({ purBillId: val, changedFlag: 1 });
  const { distBillId, chainUniCode } = sent;
  const keys = { distBillId, chainUniCode };
  const { main, details } = boss.ask('vx-rofa-chain-pur-distBill-diff', keys);
  expect(main).toMatchObject({ beforeNum: 10, afterNum: 8, beforeMoney: 880, afterMoney: 704 });
  expect(details).toMatchObject([
    { beforeNum: 5, afterNum: 2 },
    { beforeNum: 0, afterNum: 1 },
  ]);
  const asTaken = { ...keys, purBillId: val };
  expect(boss.ask('vx-rofa-chain-pur-distBill-detail', asTaken).main.totalNum).toBe(10);

  expect(boss.post(save, formOf(hour)).msg).toContain('对方已修改');
  expect(boss.ask(save, formOf(detailOf(sent), 704)).val).toBe(val);
  expect([stockOf(pieces[0]), owed(link)]).toEqual([8, before]);
  expect(waits(sent)).toBeUndefined();
  const { id } = ownStyle((pieces[0][0] as Form).tenantSpuId);
  const skus = records('dres_style_detail', { tenantSpuId: id }, shop);
  expect(skus.filter(({ barcode }) => !barcode)).toEqual([]);
});

/** The same goods at other prices, and other numbers. */
function correct(sent: Sent, lines: [num: number, price: number][]) {
  const there = asUpstream(link, shop);
  const { details } = callAs(there, 'vx-rofa-getBillFull', { id: sent.distBillId, isPend: 0 }).data;
  const corrected = lines.map(([num, realPrice], place) => {
    return { ...details[place], num, price: realPrice, realPrice, money: num * realPrice };
  });
  const totalMoney = corrected.reduce((sum, { money }) => sum + money, 0);
  const main = { id: sent.distBillId, ver: sent.ver, totalMoney };
  const form = { ...sendingForm([], buyerAt(link, shop), there, main), details: corrected };
  const { msg } = callAs(there, 'vx-rofa-saveBill', { ...form, fin: { balance: -totalMoney } });
  if (msg) throw new Error(msg);
}

const boughtOn = (id: number): Form[] => boss.ask('vx-rofa-loadOrderDetail', { id }).details;
const figures = (lines: Form[]) => lines.map(({ num, realPrice }) => [num, realPrice]);

test('of a corrected bill only the corrections are taken over: what the shop has counted itself stays', () => {
  const sent = send(link, piecesOf(link, 8, [5, 5, 2]));
  const { val: id, ver } = boss.ask(save, formOf(detailOf(sent)));
  const [first, second, third] = boughtOn(id);
  const price = first.realPrice;
  const own = records('dres_style_detail', {}, shop)[0];
  const { tenantSpuId, colorId, sizeId } = own;
  const line = (from: Form, num: number, realPrice = price) => {
    return { ...from, num, price: realPrice, realPrice, money: num * realPrice };
  };
  // One piece wasn't there, the last ones were agreed to be cheaper, and something else lay in the parcel.
  const counted = [
    line(first, 4),
    second,
    line(third, 2, price - 10),
    line({ tenantSpuId, colorId, sizeId }, 1, 7),
  ];
  const totalMoney = counted.reduce((sum, { money }) => sum + money, 0);
  boss.ask(save, {
    main: {
      id,
      ver,
      srcType: 19,
      hashKey: randomUUID(),
      shopId: 11,
      compId: link.suppId,
      totalMoney,
    },
    details: counted,
    payways: [],
    fin: { balance: 0 },
    isPend: 0,
  });
  const there = asUpstream(link, shop);
  const { content } = records('message', { title: '客户入库与单据不符' }, there).slice(-1)[0];
  const [missing] = piecesOf(link, 8, [5]);
  const names = [skuTitle(missing[0] as never, there), skuTitle(own as never, shop)];
  expect(content).toContain(`发货12件，入库12件（${names[0]} -1、${names[1]} +1）`);
  correct(sent, [
    [5, price],
    [5, price - 1],
    [3, price],
  ]);
  const changes = boss.ask('vx-rofa-chain-pur-distBill-diff', sent);
  expect(changes.main).toMatchObject({
    beforeNum: 12,
    afterNum: 13,
    beforeMoney: totalMoney,
    afterMoney: totalMoney - 5 + price - 10,
  });
  expect(changes.details).toMatchObject([
    { beforeNum: 5, afterNum: 5, beforePrice: price, afterPrice: price - 1 },
    { beforeNum: 2, afterNum: 3, beforePrice: price - 10, afterPrice: price - 10 },
  ]);
  const detail = detailOf(sent);
  expect(detail.main).toMatchObject({ totalNum: 13, totalMoney: changes.main.afterMoney });
  boss.ask(save, formOf(detail));
  expect(figures(boughtOn(id))).toEqual([
    [4, price],
    [5, price - 1],
    [3, price - 10],
    [1, 7],
  ]);
});

test('a corrected bill changes the same pieces, whatever the shop calls their colour by now', () => {
  const sent = send(link, piecesOf(link, 10, [5, 2]));
  const { val: id } = boss.ask(save, formOf(detailOf(sent)));
  const [{ colorId, realPrice }] = boughtOn(id);
  const [color] = records('sc_dict', { typeId: DictType.color, codeValue: colorId }, shop);
  update('sc_dict', color.id, { codeName: '自家的叫法' }, shop);
  correct(sent, [
    [6, realPrice],
    [2, realPrice],
  ]);
  boss.ask(save, formOf(detailOf(sent)));
  update('sc_dict', color.id, { codeName: color.codeName }, shop);
  expect(boughtOn(id)).toMatchObject([
    { colorId, num: 6 },
    { colorId, num: 2 },
  ]);
});

test('goods that were left out of a scanned ticket stay out when it is corrected, and are paid as before', () => {
  const sent = send(link, piecesOf(link, 9, [2, 3]));
  const { distBillId: billId, upUniCode: sn } = sent;
  const { details, ...preview } = boss.ask('vx-rofa-loadScanPreData', { billId, sn });
  const [style] = details;
  const [kept, { num, price }] = style.colorSizeDetails;
  const leftOut = { specialFlag: 1, num, price };
  const { val: id } = boss.ask('vx-rofa-commitScanData', {
    ...preview,
    compId: link.suppId,
    totalMoney: style.money,
    details: [{ ...style, colorSizeDetails: [kept] }, leftOut],
  });
  correct(sent, [
    [2, price - 1],
    [3, price],
  ]);
  boss.ask(save, formOf(detailOf(sent)));
  expect(figures(boughtOn(id))).toEqual([[2, price - 1]]);
  expect(records('purchase', { id }, shop)[0].totalMoney).toBe(style.money - 2);
});

test('goods wait only once they are sold: not while a phone is to pay for them', () => {
  const there = asUpstream(link, shop);
  const form = sendingForm(piecesOf(link, 1, [5]), buyerAt(link, shop), there);
  const { totalMoney: money } = form.main;
  const { id: accountId } = insert('account', { chanId: AccountsTypes.ONLINE_PAY }, there);
  const way = { typeId: 16384, accountId, money, payFlag: 0, tallyType: 2 };
  const { data, msg } = callAs(there, 'vx-rofa-saveBill', {
    ...form,
    payways: [way],
    fin: { balance: 0 },
  });
  expect(msg).toBe('');
  expect(records('sale', { id: data.val }, there)[0].settledAs).toBe('?');
  expect(waits({ ...link, distBillId: data.val, ver: 1 })).toBeUndefined();
});

test('what a phone was to pay and is owed instead is a new delivery, not a changed one', () => {
  const there = asUpstream(link, shop);
  const form = sendingForm(piecesOf(link, 1, [5]), buyerAt(link, shop), there);
  const { totalMoney: money } = form.main;
  const { id: accountId } = insert('account', { chanId: AccountsTypes.ONLINE_PAY }, there);
  const payways = [{ typeId: 16384, accountId, money, payFlag: 0, tallyType: 2 }];
  const { val: id, ver } = callAs(there, 'vx-rofa-saveBill', { ...form, payways }).data;
  const main = { ...form.main, id, ver, hashKey: randomUUID() };
  expect(callAs(there, 'vx-rofa-saveBill', { ...form, main }).msg).toBe('');
  const told = records('message', { userId: 101 }, shop).filter(({ body }) => body?.billId === id);
  expect(told.map(({ title }) => title)).toContain('新的配货单');
  expect(told.map(({ title }) => title)).not.toContain('配货单已修改');
});

test('stopped goods of which new pieces come are in use again, but not for what goes back', () => {
  const pieces = piecesOf(office, 3, [5]);
  boss.ask(save, formOf(detailOf(send(office, pieces))));
  const { id } = ownStyle((pieces[0][0] as Form).tenantSpuId);
  const state = () => records('dres_style', { id }, shop)[0].flag;
  update('dres_style', id, { flag: 0 }, shop);
  boss.ask(save, formOf(detailOf(send(office, piecesOf(office, 3, [-2])))));
  expect([stockOf(pieces[0]), state()]).toEqual([3, 0]);
  const form = formOf(detailOf(send(office, pieces)));
  const { code, msg: consent } = boss.post(save, form);
  expect([code, consent]).toEqual([-5010, expect.stringContaining('已停用，保存后将恢复使用')]);
  boss.ask(save, { ...form, consent });
  expect([stockOf(pieces[0]), state()]).toEqual([8, 1]);
});

test('a colour that the shop lacks is in its lists once its goods have it, and a stopped one asks first', () => {
  const there = asUpstream(link, shop);
  const pieces = piecesOf(link, 7, [2]);
  const [codeValue] = [(pieces[0][0] as Form).colorId];
  const [theirs] = records('sc_dict', { typeId: DictType.color, codeValue }, there);
  update('sc_dict', theirs.id, { codeName: '极光紫' }, there);
  const states = () =>
    records('sc_dict', { typeId: DictType.color }, shop)
      .filter(({ codeName }) => codeName === '极光紫')
      .map(({ flag }) => flag);
  const take = (consent?: string) =>
    boss.post(save, { ...formOf(detailOf(send(link, pieces))), consent });

  detailOf(send(link, pieces));
  expect(states()).toEqual([]);
  expect(take().msg).toBe('');
  expect(states()).toEqual([1]);
  const [{ id }] = records('sc_dict', { codeName: '极光紫' }, shop);
  update('sc_dict', id, { flag: 0 }, shop);
  const { msg: question } = take();
  expect([question, states()]).toEqual([expect.stringContaining('“极光紫”已停用'), [0]]);
  expect(take(question).msg).toBe('');
  expect(states()).toEqual([1]);
  update('sc_dict', theirs.id, { codeName: theirs.codeName }, there);
});

test('a bill that is withdrawn when its goods are in stock is told of, and leads to its purchase', () => {
  const pieces = piecesOf(link, 5, [2]);
  const sent = send(link, pieces);
  const { val, billNo } = boss.ask(save, formOf(detailOf(sent)));
  const there = asUpstream(link, shop);
  callAs(there, 'vx-rofa-cancellationBill', { id: sent.distBillId, hashKey: randomUUID() });
  const { distBillId: billId } = sent;
  expect(records('message', { userId: 101 }, shop).at(-1)).toMatchObject({
    title: '配货单已撤回',
    body: { billId, shopId: 11, flag: 2, purBillId: val },
    content: expect.stringContaining(billNo),
  });
  expect([waits(sent), waits(sent, 2)]).toMatchObject([
    undefined,
    { purBillId: val, withdrawnFlag: 1 },
  ]);
  expect(detailOf(sent).main).toMatchObject({ totalNum: 2, doneFlag: 1, purBillId: val });
  expect(boss.post(save, formOf(detailOf(sent))).msg).toContain('已入库');
  const { id: tenantSpuId } = ownStyle(pieces[0][0].tenantSpuId);
  const [{ colorId, sizeId }] = records('dres_style_detail', { tenantSpuId }, shop);
  const back = { tenantSpuId, colorId, sizeId, num: -1, price: 1, realPrice: 1, money: -1 };
  const main = { srcType: 18, hashKey: randomUUID(), shopId: 11, compId: link.suppId };
  const sentBack = { isPend: 0, main: { ...main, totalMoney: -1 }, details: [back], payways: [] };
  expect(boss.post(save, sentBack).msg).toContain(`请作废采购单${billNo}`);
  boss.ask('vx-rofa-cancelPurchaseBill', { id: val });
  expect([waits(sent), waits(sent, 2), stockOf(pieces[0])]).toEqual([undefined, undefined, 0]);
});

test('what the shop has paid on top of a bill stays when its sender changes it', () => {
  const sent = send(link, piecesOf(link, 6, [2]));
  const { main, details } = detailOf(sent);
  const own = { ...main, otherCost: 20, totalMoney: main.totalMoney + 20 };
  boss.ask(save, formOf({ main: own, details }));
  send(link, piecesOf(link, 6, [3]), { id: sent.distBillId, ver: sent.ver });
  expect(detailOf(sent).main).toMatchObject({ totalNum: 3, otherCost: 20, favorMoney: 0 });
  const { val } = receiver.ask(save, formOf(detailOf(sent, receiver)));
  const [purchase] = records('purchase', { id: val }, shop);
  expect(purchase.totalMoney).toBe((main.totalMoney / 2) * 3 + 20);
});

test('a code that the shop uses is decided on before anything is taken in', () => {
  const own = records('dres_style', { flag: 1, servFlag: 0 }, shop);
  const there = asUpstream(office, shop);
  const styles = records('dres_style', {}, there).slice(4, 6);
  for (const [index, { id }] of styles.entries()) {
    update('dres_style', id, { code: own[index].code }, there);
  }
  const sent = send(office, [...piecesOf(office, 4, [1]), ...piecesOf(office, 5, [1])]);
  const detail = detailOf(sent);
  const [same, other] = own.map(({ code }) => code);
  const [{ id: tenantSpuId, stdprice1 }] = own;
  expect(detail.codeRepeatMap).toMatchObject({
    [same]: { tenantSpuId, prices: { stdprice1 } },
  });
  expect(boss.post(save, formOf(detail)).msg).toContain(`款号${same}已有货品`);
  const codeRepeatStrategy = {
    [same]: { type: 'bind', tenantSpuId: own[0].id },
    [other]: { type: 'new', code: `${other}-ZB` },
  };
  boss.ask(save, formOf(detail, 0, { codeRepeatStrategy }));
  expect(ownStyle(styles[0].id)).toMatchObject({ id: own[0].id, stdprice1: own[0].stdprice1 });
  expect(ownStyle(styles[1].id).code).toBe(`${other}-ZB`);
  expect(detailOf(send(office, piecesOf(office, 4, [1]))).codeRepeatMap).toEqual({});
});

test('own goods without a purchase price get that of the delivery', () => {
  const pieces = piecesOf(office, 7, [3]);
  const [{ tenantSpuId: chainSpuId }] = pieces[0] as [Form, number];
  const { chainUniCode, suppId } = office;
  const asked = { chainUniCode, chainSpuId, suppId };
  const { spuExtraDto } = boss.ask('vx-rofa-chain-spu-getLocalChain', asked);
  expect(spuExtraDto.vxCaption.orgSuppId).toBe(
    records('sc_org_supp', { id: suppId }, shop)[0].name,
  );

  boss.ask(save, formOf(detailOf(send(office, pieces))));
  const { id, purPrice } = ownStyle(chainSpuId);
  expect(purPrice).toBeGreaterThan(0);
  // So the goods editor leaves it for who may not see costs.
  update('dres_style', id, { purPrice: 0 }, shop);
  boss.ask(save, formOf(detailOf(send(office, piecesOf(office, 7, [-1])))));
  expect(ownStyle(chainSpuId).purPrice).toBe(0);
  boss.ask(save, formOf(detailOf(send(office, pieces))));
  expect(ownStyle(chainSpuId).purPrice).toBe(purPrice);
});

test('goods of the head office are known as the chain’s, those of a wholesaler are the shop’s own', () => {
  const [ofOffice, ofLink] = [office, link].map((upstream) => {
    const pieces = piecesOf(upstream, 0, [1]);
    boss.ask(save, formOf(detailOf(send(upstream, pieces))));
    return ownStyle((pieces[0][0] as Form).tenantSpuId);
  });
  const isOfChain = ({ id }: { id: number }) =>
    boss.ask('vx-dres-fetchGoodsDetails', { id }).isChain;
  expect([ofOffice, ofLink].map(isOfChain)).toEqual([true, false]);
  const ids = [ofOffice.id, ofLink.id].join();
  const found = boss.ask('vx-dres-spu-list', { tenantSpuIds: ids, ignoreChainSpu: 1 });
  expect(found.rows.map(({ id }: Form) => id)).toEqual([ofLink.id]);
});

test('goods that are taken back leave the stock and stand to the shop’s credit', () => {
  const pieces = piecesOf(office, 2, [4]);
  boss.ask(save, formOf(detailOf(send(office, pieces))));
  const before = owed(office);
  const back = detailOf(send(office, piecesOf(office, 2, [-3])));
  expect(back.main).toMatchObject({ backNum: -3, totalMoney: -258 });
  boss.ask(save, formOf(back));
  expect([stockOf(pieces[0]), roundMoney(owed(office) - before)]).toEqual([1, 258]);
});

test('a bill without lines, of somebody else or withdrawn is refused', () => {
  const sent = send(link, piecesOf(link, 1, [1]));
  const detail = detailOf(sent);
  expect(boss.post(save, formOf({ ...detail, details: [] })).msg).toContain('没有可入库的货品');
  const there = asUpstream(link, shop);
  callAs(there, 'vx-rofa-cancellationBill', { id: sent.distBillId, hashKey: randomUUID() });
  expect(boss.post(save, formOf(detail)).msg).toContain('撤回');
  const elsewhere = logIn();
  elsewhere.ask('vx-mdm-rofa-change-unit', { unitId: 2, shopId: 21 });
  expect(elsewhere.post('vx-rofa-chain-pur-distBill-detail', detail.main).msg).toContain(
    '未与该上游',
  );
});

test('goods go back to the wholesaler who sent them, and into his books', () => {
  const pieces = piecesOf(link, 4, [3, 1]);
  boss.ask(save, formOf(detailOf(send(link, pieces))));
  const [{ tenantSpuId, ...skuThere }] = pieces[0] as [Form, number];
  const { id } = ownStyle(tenantSpuId);
  const [{ colorId, sizeId }] = records('dres_style_detail', { tenantSpuId: id }, shop);
  const line = { colorId, sizeId, num: -2, price: 118, realPrice: 118, money: -236 };
  const form = (spuId: number) => ({
    main: {
      srcType: 18,
      hashKey: randomUUID(),
      shopId: 11,
      compId: link.suppId,
      proDate: dateText(),
      totalMoney: -236,
    },
    details: [{ ...line, tenantSpuId: spuId }],
    payways: [],
    fin: { balance: 0 },
    isPend: 0,
  });
  const stranger = records('dres_style', { flag: 1, servFlag: 0 }, shop)[3].id;
  const refused = { subCode: -4001, data: { tenantSpuIds: String(stranger) } };
  expect(boss.post('vx-rofa-chainPurRefundVerify', form(stranger))).toMatchObject(refused);
  expect(boss.post(save, form(stranger))).toMatchObject(refused);

  const given = {
    ...form(id),
    details: [...form(id).details, { ...line, tenantSpuId: stranger, num: 1 }],
  };
  expect(boss.post(save, given)).toMatchObject(refused);
  const bought = { ...form(id), details: [{ ...line, tenantSpuId: id, num: 1 }] };
  expect(boss.post(save, bought)).toMatchObject({ subCode: -4000 });

  const there = () =>
    total('stock', link.chainOrgId, tenantSpuId, skuThere.colorId, skuThere.sizeId);
  const before = [there(), owed(link)];
  const told = () => records('message', { userId: 101, tagOne: 'ticketBrief' }, shop).length;
  const toldBefore = told();
  const { val } = boss.ask(save, form(id));
  expect(told()).toBe(toldBefore);
  expect([there(), owed(link)]).toEqual([before[0] + 2, before[1] + 236]);
  expect(boss.ask(LISTS.link, { flag: 2 }).rows[0]).toMatchObject({ purBillId: val, totalNum: -2 });
  boss.ask('vx-rofa-cancelPurchaseBill', { id: val });
  expect([there(), owed(link)]).toEqual(before);

  // He keeps a part of their price: in both books it is the same.
  const credit = () => [owed(link), total('balance', buyerAt(link, shop).id)];
  const [own, theirs] = credit();
  const { main, ...rest } = form(id);
  const kept = { ...main, hashKey: randomUUID(), favorMoney: 36, totalMoney: -200 };
  const { val: second, ver } = boss.ask(save, { ...rest, main: kept });
  expect(credit()).toEqual([own + 200, theirs + 200]);
  const [{ billId }] = records('receiptDone', { purBillId: second, flag: 1 }, shop);
  callAs(asUpstream(link, shop), 'vx-rofa-cancellationBill', { id: billId, hashKey: 'refused' });
  const late = { ...kept, id: second, ver, hashKey: randomUUID() };
  expect(boss.post(save, { ...rest, main: late }).msg).toContain('对方已作废该退货单');
  boss.ask('vx-rofa-cancelPurchaseBill', { id: second });
  expect(boss.ask(LISTS.link, {}).rows.some((row: Form) => row.purBillId === val)).toBe(false);
});

test('what rests in the shop goes back into the books of its wholesaler, too', () => {
  const pieces = piecesOf(link, 5, [3]);
  const before = [owed(link), total('balance', buyerAt(link, shop).id)];
  boss.ask(save, formOf(detailOf(send(link, pieces))));
  const [{ tenantSpuId }] = pieces[0];
  const { id } = ownStyle(tenantSpuId);
  const [{ colorId, sizeId }] = records('dres_style_detail', { tenantSpuId: id }, shop);
  // Who sees no costs sends none.
  const details = [{ tenantSpuId: id, colorId, sizeId, num: -3 }];
  const { rows } = receiver.ask('vx-rofa-savePurchaseBillBatch', {
    main: { shopId: 11, hashKey: randomUUID() },
    details,
  });
  expect(records('receiptDone', { purBillId: rows[0].val, flag: 1 }, shop)).toHaveLength(1);
  expect([owed(link), total('balance', buyerAt(link, shop).id)]).toEqual(before);
});

test('resting goods that go back to a linked wholesaler go into his books, for what he got', () => {
  const pieces = piecesOf(link, 6, [3]);
  const { val } = boss.ask(save, formOf(detailOf(send(link, pieces))));
  const [{ tenantSpuId, colorId, sizeId, realPrice }] = boughtOn(val);
  update('dres_style', tenantSpuId, { suppId: link.suppId }, shop);
  const balances = () => [owed(link), total('balance', buyerAt(link, shop).id)];
  const before = balances();
  const line = { tenantSpuId, colorId, sizeId, num: -1, price: 999, realPrice: 999, money: -999 };
  const main = { hashKey: randomUUID(), shopId: 11, proDate: dateText() };
  const { rows } = boss.ask('vx-rofa-savePurchaseBillBatch', { main, details: [line] });
  expect(records('receiptDone', { purBillId: rows[0].val, flag: 1 }, shop)).toHaveLength(1);
  expect(balances()).toEqual(before.map((money) => money + realPrice));
});

test('a wholesaler takes back no more than was bought, and for no more money; what he corrects stands', () => {
  const pieces = piecesOf(link, 10, [10]);
  const { val } = boss.ask(save, formOf(detailOf(send(link, pieces))));
  const [line] = boughtOn(val);
  const price = line.realPrice;
  const giveBack = (num: number, realPrice = price, main: Form = {}) => {
    const { tenantSpuId, colorId, sizeId } = line;
    const money = -num * realPrice;
    const goods = { tenantSpuId, colorId, sizeId, num: -num, price: realPrice, realPrice, money };
    const head = { srcType: 18, hashKey: randomUUID(), shopId: 11, compId: link.suppId };
    const rest = { details: [goods], payways: [], fin: { balance: 0 }, isPend: 0 };
    return boss.post(save, { main: { ...head, totalMoney: money, ...main }, ...rest });
  };
  expect(giveBack(1, price + 1).msg).toContain('退货价不能高于进货价');
  const costs = { otherCost: 5000, totalMoney: -price - 5000 };
  expect(giveBack(1, price, costs).msg).toContain('退货金额高于进货金额');
  const most = Number(/最多可退(\d+)件/.exec(giveBack(999).msg)?.[1]);
  const num = most - 4;
  const { data } = giveBack(num);
  expect(giveBack(6).msg).toContain('最多可退4件');

  // He counts one less, and the shop changes its bill without having seen that.
  const books = () => [owed(link), total('balance', buyerAt(link, shop).id)];
  const before = books();
  const [{ billId: distBillId }] = records('receiptDone', { purBillId: data.val, flag: 1 }, shop);
  const sent = { ...link, distBillId, ver: 1 };
  correct(sent, [[1 - num, price]]);
  expect(records('message', { userId: 101 }, shop).at(-1)?.title).toBe('配货单已修改');
  const { id, ver } = records('purchase', { id: data.val }, shop)[0];
  expect(giveBack(4, price, { id, ver }).msg).toContain('对方已修改');
  boss.ask(save, formOf(detailOf(sent)));
  expect(books()).toEqual(before.map((money) => money - price));
  expect(records('purchase', { id }, shop)[0]).toMatchObject({ srcType: 18, totalNum: 1 - num });
  boss.ask('vx-rofa-cancelPurchaseBill', { id });
  expect(books()).toEqual(before.map((money) => money - num * price));
});

test('what a wholesaler let off a whole bill doesn’t come back with its goods', () => {
  const there = asUpstream(link, shop);
  const skus = records('dres_style_detail', {}, there);
  const unsold = skus.find((sku) => !stillHeld(sku, {}, there, true).length) as Pieces[0];
  const pieces: Pieces[] = [[unsold, 10]];
  const { totalMoney } = sendingForm(pieces, buyerAt(link, shop), there).main;
  const half = totalMoney / 2;
  const sent = send(link, pieces, { favorMoney: half, totalMoney: half });
  const { val } = boss.ask(save, formOf(detailOf(sent)));
  const [{ tenantSpuId, colorId, sizeId, realPrice: price }] = boughtOn(val);
  const giveBack = (num: number, favorMoney = 0, saved: Form = {}) => {
    const money = -num * price;
    const goods = { tenantSpuId, colorId, sizeId, num: -num, price, realPrice: price, money };
    const head = { srcType: 18, hashKey: randomUUID(), shopId: 11, compId: link.suppId };
    const main = { ...head, ...saved, favorMoney, totalMoney: money + favorMoney };
    return boss.post(save, { main, details: [goods], payways: [], fin: { balance: 0 }, isPend: 0 });
  };
  expect(giveBack(10).msg).toContain(`实付${half}`);
  expect(giveBack(4).msg).toContain(`实付${2 * price}`);
  expect(giveBack(4, 2 * price).msg).toBe('');
  expect(giveBack(6).msg).toContain(`实付${3 * price}`);
  const { msg, data } = giveBack(6, 3 * price);
  expect(msg).toBe('');

  // Pieces that were dearer later make these no dearer, and don't come back on their bill.
  boss.ask(save, formOf(detailOf(send(link, pieces))));
  const saved = { id: data.val, ver: data.ver };
  expect(giveBack(6, 0, saved).msg).toContain(`实付${3 * price}`);
  expect(giveBack(7, 3 * price, saved).msg).toContain('由后来的单据');
  expect(giveBack(5, 3 * price, saved).msg).toBe('');
});

test('a return leaves the books of who doesn’t get it any more, whoever stands for him', () => {
  const [knitter] = supplyingUnits().filter(({ id }) => id === 5);
  linkTo(knitter, shop);
  const [other] = upstreamsOf(shop, 'link').filter(({ upUnitId }) => upUnitId === 5);
  const goodsOf = (upstream: Upstream) => {
    const pieces = piecesOf(upstream, 2, [3]);
    boss.ask(save, formOf(detailOf(send(upstream, pieces))));
    const { id: tenantSpuId } = ownStyle((pieces[0][0] as Form).tenantSpuId);
    const [{ colorId, sizeId }] = records('dres_style_detail', { tenantSpuId }, shop);
    return { tenantSpuId, colorId, sizeId, num: -1, price: 50, realPrice: 50, money: -50 };
  };
  const [hisGoods, otherGoods] = [link, other].map(goodsOf);
  const books = () => [link, other].map((one) => total('balance', buyerAt(one, shop).id));
  const [his, others] = books();
  const giveBack = (to: Upstream, line: Form, main: Form = {}) =>
    boss.ask(save, {
      main: {
        srcType: 18,
        hashKey: randomUUID(),
        shopId: 11,
        compId: to.suppId,
        proDate: dateText(),
        totalMoney: -50,
        ...main,
      },
      details: [line],
      payways: [],
      fin: { balance: 0 },
      isPend: 0,
    });
  const { val: id, ver } = giveBack(link, hisGoods);
  expect(books()).toEqual([his + 50, others]);
  giveBack(other, otherGoods, { id, ver });
  expect(books()).toEqual([his, others + 50]);

  // Who isn't supplied any more takes back what he gave back, too.
  const later = giveBack(other, otherGoods);
  leaveUpstream(other, shop);
  boss.ask('vx-rofa-cancelPurchaseBill', { id: later.val });
  expect(books()).toEqual([his, others + 50]);
  joinUpstream('link', other.upUnitId, [11], shop);

  const [stranger] = records('sc_org_supp', { flag: 1 }, shop).filter(({ targetSn }) => !targetSn);
  update('upstream', other.id, { suppId: stranger.id }, shop);
  boss.ask('vx-rofa-cancelPurchaseBill', { id });
  expect(books()).toEqual([his, others]);
});

test('goods that two wholesalers sell belong to both: nobody is asked again, and they go back to either', () => {
  const other = upstreamsOf(shop, 'link').filter(({ upUnitId }) => upUnitId === 5)[0];
  boss.ask(save, formOf(detailOf(send(link, piecesOf(link, 3, [3])))));
  const [[{ tenantSpuId: first }]] = piecesOf(link, 3, [1]) as [[Form, number]];
  const own = ownStyle(first);
  const pieces = piecesOf(other, 3, [3]);
  const there = asUpstream(other, shop);
  const [[{ tenantSpuId: second }]] = pieces as [[Form, number]];
  update('dres_style', second, { code: own.code }, there);
  const asked = detailOf(send(other, pieces));
  const codeRepeatStrategy = { [own.code]: { type: 'bind', tenantSpuId: own.id } };
  expect(Object.keys(asked.codeRepeatMap)).toEqual([own.code]);
  const { val } = boss.ask(save, formOf(asked, 0, { codeRepeatStrategy }));

  const again = detailOf(send(other, pieces));
  expect(again.codeRepeatMap).toEqual({});
  expect(again.details[0].tenantSpuId).toBe(own.id);
  const { colorId, sizeId, realPrice } = boughtOn(val)[0];
  const line = { tenantSpuId: own.id, colorId, sizeId, num: -1, price: realPrice, realPrice };
  const main = { srcType: 18, hashKey: randomUUID(), shopId: 11, compId: other.suppId };
  const before = total('balance', buyerAt(other, shop).id);
  boss.ask(save, {
    main: { ...main, totalMoney: -realPrice },
    details: [{ ...line, money: -realPrice }],
    payways: [],
    fin: { balance: 0 },
    isPend: 0,
  });
  expect(total('balance', buyerAt(other, shop).id)).toBe(before + realPrice);
});

test('what a wholesaler sends for an order counts there, and nobody stores it twice unasked', () => {
  const there = asUpstream(link, shop);
  const form = sendingForm(piecesOf(link, 2, [5]), buyerAt(link, shop), there);
  const ask = (method: string, given: Form) => {
    const { data, msg } = callAs(there, method, given);
    if (msg) throw new Error(`${method}: ${msg}`);
    return data;
  };
  const { val: relBillId } = ask('vx-rofa-saveSaleOrder', { ...form, fin: { balance: 0 } });
  const { details, ...preview } = boss.ask('vx-rofa-loadScanPreData', {
    billId: relBillId,
    sn: link.upUniCode,
  });
  const ticket = { ...preview, compId: link.suppId, totalMoney: details[0].money, details };
  const { val: orderId } = boss.ask('vx-rofa-commitScanOrderData', ticket);
  const order = () => records('purchaseOrder', { id: orderId }, shop)[0];

  /** He sends so many pieces of it. */
  const deliver = (num: number) => {
    const [line] = ask('vx-rofa-loadOrderDetails', { id: relBillId }).details;
    const money = num * line.realPrice;
    const goods = { ...line, id: undefined, relBillDetId: line.id, num, money };
    const main = { ...form.main, hashKey: randomUUID(), srcType: 2, relBillId, totalMoney: money };
    const bill = { ...form, main, details: [goods], fin: { balance: -money } };
    return { ...link, distBillId: ask('vx-rofa-saveBill', bill).val, ver: 1 };
  };
  const { val } = boss.ask(save, formOf(detailOf(deliver(2))));
  expect(order()).toMatchObject({ deliverNum: 2, diffNum: 3, doneFlag: 1 });
  boss.ask('vx-rofa-cancelPurchaseBill', { id: val });
  expect(order()).toMatchObject({ deliverNum: 0, diffNum: 5, doneFlag: 0 });

  // Somebody stores the rest by the order, before he has looked at the delivery.
  const [{ id: relBillDetId }] = boss.ask('vx-rofa-loadPurOrderDetail', { id: orderId }).details;
  const main = { relBillId: orderId, hashKey: randomUUID(), shopId: 11, compId: link.suppId };
  boss.ask('vx-rofa-orderStorage', { main, details: [{ relBillDetId, num: 5 }] });
  const { distBillId, ...last } = deliver(3);
  const scanned = boss.ask('vx-rofa-loadScanPreData', { billId: distBillId, sn: link.upUniCode });
  const { money: totalMoney } = scanned.details[0];
  const scan = { ...scanned, compId: link.suppId, totalMoney };
  expect(boss.post('vx-rofa-commitScanData', scan).msg).toContain('已有3件入库');
  const late = formOf(detailOf({ distBillId, ...last }));
  const { code, msg: consent } = boss.post(save, late);
  expect([code, consent]).toEqual([-5010, expect.stringContaining('已有3件入库')]);
  boss.ask(save, { ...late, consent });
  expect(order()).toMatchObject({ deliverNum: 8, diffNum: 0, doneFlag: 2 });

  ask('vx-rofa-orderDone', { id: relBillId, hashKey: randomUUID() });
  expect(records('message', { userId: 101 }, shop).at(-1)).toMatchObject({
    title: '供应商已完成订单',
    body: { billId: orderId },
  });
});

test('an order that its wholesaler gives to another customer is over for the shop that noted it', () => {
  const there = asUpstream(link, shop);
  const form = sendingForm(piecesOf(link, 2, [5]), buyerAt(link, shop), there);
  const order = { ...form, fin: { balance: 0 } };
  const { val: id, ver } = callAs(there, 'vx-rofa-saveSaleOrder', order).data;
  const preview = boss.ask('vx-rofa-loadScanPreData', { billId: id, sn: link.upUniCode });
  const ticket = { ...preview, compId: link.suppId, totalMoney: preview.details[0].money };
  const { val: billId } = boss.ask('vx-rofa-commitScanOrderData', ticket);
  const told = () => records('message', { tagOne: 'chainLinkOrderEnded', userId: 101 }, shop);
  const books = () => [
    owed(link),
    total('balance', buyerAt(link, shop).id),
    stockOf(piecesOf(link, 2, [1])[0]),
  ];
  const [before, heard] = [books(), told().length];

  const other = insert('sc_user_cust', { userName: '别人', traderKind: 2 }, there);
  const change = (compId: number, seen: number) => {
    const main = { ...form.main, id, ver: seen, compId, hashKey: randomUUID() };
    const { msg, data } = callAs(there, 'vx-rofa-saveSaleOrder', { ...order, main });
    expect(msg).toBeFalsy();
    return data.ver;
  };
  const same = change(form.main.compId, ver);
  expect(told()).toHaveLength(heard);
  change(other.id, same);
  expect(told()).toHaveLength(heard + 1);
  expect(told().at(-1)).toMatchObject({ title: '供应商已作废订单', body: { billId } });
  expect(books()).toEqual(before);
});

test('a shop that counts in whole yuan owes what its wholesaler’s books say', () => {
  const sent = send(link, piecesOf(link, 11, [5]));
  correct(sent, [[5, 56.59]]);
  saveParam('shop', 11, 'price_scale', '0', shop);
  const before = owed(link);
  const detail = detailOf(sent);
  const main = { ...detail.main, totalMoney: 283 };
  const { val: id } = boss.ask(save, formOf({ ...detail, main }));
  expect(roundMoney(owed(link) - before)).toBe(-282.95);
  boss.ask('vx-rofa-cancelPurchaseBill', { id });
  const { val: paid } = boss.ask(save, formOf({ ...detail, main }, 283));
  expect(owed(link)).toBe(before);

  const [{ tenantSpuId, colorId, sizeId }] = boughtOn(paid);
  const line = { tenantSpuId, colorId, sizeId, num: -2, price: 57, realPrice: 57, money: -114 };
  const head = { srcType: 18, hashKey: randomUUID(), shopId: 11, compId: link.suppId };
  const rest = { details: [line], payways: [], fin: { balance: 0 }, isPend: 0 };
  const theirs = total('balance', buyerAt(link, shop).id);
  boss.ask(save, { main: { ...head, totalMoney: -114 }, ...rest });
  expect(roundMoney(owed(link) - before)).toBe(113.18);
  expect(roundMoney(total('balance', buyerAt(link, shop).id) - theirs)).toBe(113.18);
  saveParam('shop', 11, 'price_scale', '2', shop);
});

test('a bill is found by its number, and by its goods', () => {
  const sent = send(link, piecesOf(link, 3, [1]));
  const { billNo, distBillId } = waits(sent) as Form;
  const find = (searchToken: string) =>
    (boss.ask(LISTS.link, { flag: 1, searchToken }).rows as Form[]).map((row) => row.distBillId);
  const [{ dresCode, dresName }] = detailOf(sent).details;
  expect(find(billNo)).toEqual([distBillId]);
  for (const token of [dresCode.toLowerCase(), dresName]) expect(find(token)).toContain(distBillId);
  expect(find(`${dresCode} nothing`)).toEqual([]);
});

test('new goods of a head office are the chain’s, too, where its delivery was scanned', () => {
  const place = records('dres_style', {}, asUpstream(office, shop)).findIndex(
    (style) => !ownStyle(style.id),
  );
  const { distBillId: billId, upUniCode: sn } = send(office, piecesOf(office, place, [1]));
  const preview = boss.ask('vx-rofa-loadScanPreData', { billId, sn });
  const [{ money: totalMoney, isStrictMatch }] = preview.details;
  expect(isStrictMatch).toBe(0);
  const form = { ...preview, compId: office.suppId, totalMoney };
  const { val } = boss.ask('vx-rofa-commitScanData', form);
  const [{ tenantSpuId: id }] = boss.ask('vx-rofa-loadOrderDetail', { id: val }).details;
  expect(boss.ask('vx-dres-fetchGoodsDetails', { id }).isChain).toBe(true);
});

test('a delivery that somebody has only marked as received can still go into stock', () => {
  const { upUniCode: sn } = office;
  if (!records('receiptSupp', { sn, flag: 1 }, shop).length) insert('receiptSupp', { sn }, shop);
  const pieces = piecesOf(office, 0, [2]);
  const sent = send(office, pieces);
  receiver.ask('vx-mdm-ticketBatchConfirm');
  const detail = detailOf(sent);
  expect(detail.main.doneFlag).toBe(0);
  const before = stockOf(pieces[0]);
  const { val } = boss.ask(save, formOf(detail));
  expect(stockOf(pieces[0])).toBe(before + 2);
  expect(detailOf(sent).main).toMatchObject({ doneFlag: 1, purBillId: val });
  expect(boss.post(save, formOf(detail)).msg).toContain('采购单号：CG');
});
