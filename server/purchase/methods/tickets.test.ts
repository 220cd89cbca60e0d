/*
 * Tests the ticket handlers from outside, mostly by asking as one of four people with different
 * rights: the list and its filters, whole receipts, parcels, the photo album, codes on pictures,
 * goods compared with stock, and marking receipts as received. The test shop is opened once for
 * all tests, so what one of them stores or renumbers is still there for the next; mind their order
 * when adding or moving one. Where a test needs a supplier's side or another shop, it builds a
 * session by hand and calls with that.
 */
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { prepareZXingModule, writeBarcode } from 'zxing-wasm/writer';
import { callAs } from '../../call';
import { sendingForm } from '../../chain/sendingForm';
import { asUpstream, buyerAt, upstreamsOf } from '../../chain/upstreams';
import type { Form, Session } from '../../core/people/session';
import { value } from '../../core/records/db';
import { dateText, get, records, update } from '../../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../../testShop';
import { PHOTO } from '../receipts';
import { readTicketPicture } from '../ticketPictures';

const LIST = 'vx-rofa-ticketBrief-list';
const FULL = 'vx-rofa-ticketBrief-getTicketFullV2';
const TRACE = 'vx-rofa-serviceAccount-getTraceInfo';
const SAVE = 'vx-rofa-ticketAlbum-save';
const TICKET = 'vx-rofa-ticketAlbum-getById';
/**
 * Stands for the boss in shop 11 of unit 1 where a function wants a session and no login; tests
 * copy it with another unitId to act for a supplier.
 */
const SHOP: Session = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const DAY_MS = 24 * 60 * 60 * 1000;

/**
 * These are filled in beforeAll, which runs after the tables of test.each have been built, so such
 * a table can't use them directly.
 */
let boss: ReturnType<typeof logIn>;
/** Takes goods in without seeing what they cost. */
let receiver: ReturnType<typeof logIn>;
let clerk: ReturnType<typeof logIn>;
let wholesaler: ReturnType<typeof logIn>;
let supplier: number;

beforeAll(() => {
  // The shop has to be open before anybody can log in to it.
  openTestShop();
  boss = logIn();
  clerk = logIn('13800000003');
  receiver = logIn('13800000009');
  wholesaler = logIn('13800000031');
  supplier = boss.ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 1 }).rows[0].id;
});
afterAll(closeTestShop);

const tickets = (form: Form = {}) => boss.ask(LIST, form).rows as Form[];
/**
 * Leaves album tickets out and takes the first receipt of that type. The cast hides that there may
 * be none, in which case the test fails where it reads a field.
 */
const receiptOf = (type: string) =>
  tickets({ ignoreTicketAlbum: 1 }).find((row) => row.type === type) as Form;

const daysAgo = (days: number) => dateText(new Date(Date.now() - days * DAY_MS));

// Each case has a form for the server and a condition that says the same in the test; the two must
// pick the same rows.
test.each<[string, Form, (row: Form) => boolean]>([
  ['open ones', { doneFlag: 0 }, ({ doneFlag }) => doneFlag === 0],
  ['stored ones', { doneFlag: 1 }, ({ doneFlag }) => doneFlag === 1],
  ['receipts alone', { ignoreTicketAlbum: 1 }, ({ isPhoto }) => !isPhoto],
  [
    'those of some days',
    { prodateGte: daysAgo(9), prodateLte: daysAgo(4) },
    ({ proDate }) => proDate >= daysAgo(9) && proDate <= daysAgo(4),
  ],
  [
    'a supplier, by his name',
    { searchKey: '四季青服装' },
    ({ vxCaption }) => vxCaption.suppId === '杭州四季青服装',
  ],
  ['a remark', { searchToken: '换季' }, ({ rem = '' }) => rem.includes('换季')],
])('the list gives %s, and counts them', (_case, form, isMeant) => {
  // The expected rows are sifted from the unfiltered list. A condition that meets none would prove
  // nothing, hence the check that there are some.
  const meant = tickets().filter(isMeant);
  expect(meant.length).toBeGreaterThan(0);
  // Rows found by searching are compared by id alone, the others whole; in both cases the order
  // counts too.
  expect(tickets(form)).toEqual(
    meant.map((row) =>
      form.searchKey || form.searchToken ? expect.objectContaining({ id: row.id }) : row,
    ),
  );
  expect(boss.ask('vx-rofa-ticketBrief-count', form).val).toBe(meant.length);
});

test('pages follow each other without a gap', () => {
  // Three pages of 7 must equal one page of 21, in the same order; a row skipped or shown twice at
  // a page break would show up here.
  const ids = [1, 2, 3].flatMap((pageNo) => tickets({ pageNo, pageSize: 7 }).map(({ id }) => id));
  expect(ids).toEqual(tickets({ pageSize: 21 }).map(({ id }) => id));
});

test('a receipt is told whole to its buyer, without prices to who may not see them, else to nobody', () => {
  const { billId, totalMoney } = tickets({ ignoreTicketAlbum: 1 })[0];
  const full = boss.ask(FULL, { billId });
  // An earlier bill was paid along with it, but isn't among its goods.
  expect(totalMoney).toBe(full.main.salesMoney - full.main.backMoney);
  // The whole bill also holds the total of the earlier one settled with it, so it exceeds the
  // listed amount by exactly that.
  expect(full.main.totalMoney).toBe(totalMoney + full.settled[0].totalMoney);
  // Six pieces sold and one returned leave five.
  expect(full.main).toMatchObject({ salesNum: 6, backNum: 1, totalNum: 5, compName: '木子服饰' });
  expect(full.settled).toHaveLength(1);
  // The balance goes up by what the settled bill comes to: now is before plus own.
  const { before, own, now } = full.balance;
  expect([own, now]).toEqual([full.settled[0].totalMoney, before + own]);
  // Finds a field named after money, price or balance whose value starts with neither 0 nor n, so
  // zeros and nulls don't count as figures. The boss's reply has to match first, which shows that
  // the pattern can find something.
  const prices = /"\w*(money|price|balance)\w*":[^0n]/i;
  expect(JSON.stringify(full)).toMatch(prices);
  expect(JSON.stringify(receiver.ask(FULL, { billId }))).not.toMatch(prices);
  expect(JSON.stringify(receiver.ask(LIST, {}))).not.toMatch(prices);
  // post gives the whole reply with its code, so a refusal can be looked at; ask is used where an
  // answer is expected.
  expect(wholesaler.post(FULL, { billId }).code).toBeLessThan(0);
  expect(clerk.post(FULL, { billId }).code).toBeLessThan(0);
});

test('a carrier who asks for whom the parcel is tells its way to nobody else', () => {
  // The parcel of the first receipt has no phone number to guard it, that of the second has one.
  const { billId: open } = receiptOf('3');
  const { billId: guarded } = receiptOf('1');
  expect(boss.ask(TRACE, { billId: open }).traces).toHaveLength(2);
  // No number and a wrong number get the same empty reply as a bill without a parcel would.
  expect(boss.ask(TRACE, { billId: guarded })).toEqual({});
  expect(boss.ask(TRACE, { billId: guarded, receiverPhone: '13900000000' })).toEqual({});
  // The spaces are on purpose: a number written differently is still the same number.
  const { waybillNo } = boss.ask(TRACE, { billId: guarded, receiverPhone: '138 0000 0001' });
  expect(waybillNo).toBeTruthy();
});

test('a photographed ticket is saved once, and what a form leaves out stays', () => {
  // Amounts go in as text, as a form sends them, and are expected back as numbers.
  const form = {
    docId: 'a,b',
    suppId: supplier,
    totalNum: '12',
    totalMoney: '340.5',
    flag: 2,
    rem: 'x',
  };
  const { val: id, ver } = boss.ask(SAVE, { hashKey: 'photo', ...form });
  // The same hashKey again gives the id of the first save instead of a second ticket.
  expect(boss.ask(SAVE, { hashKey: 'photo', ...form }).val).toBe(id);
  // Supplier and totals are left out here and must survive; the order of the pictures is changed
  // and must be kept as sent.
  boss.ask(SAVE, { id, ver, docId: 'b,a', rem: 'sorted', flag: 1 });
  expect(boss.ask(TICKET, { id })).toMatchObject({
    docId: 'b,a',
    rem: 'sorted',
    flag: 1,
    suppId: supplier,
    totalNum: 12,
    totalMoney: 340.5,
  });
  // ver is still that of the first save, and the second one has moved the ticket on, so this edit
  // comes too late.
  expect(boss.post(SAVE, { id, ver, rem: 'late' }).msg).toContain('已被他人修改');
  // Who doesn't see the amount doesn't change it.
  receiver.ask(SAVE, { id, totalMoney: 1 });
  expect(boss.ask(TICKET, { id }).totalMoney).toBe(340.5);
  expect(receiver.ask(TICKET, { id }).totalMoney).toBeUndefined();
});

// Each form breaks one rule: a picture is needed, the supplier must be the unit's own, and an
// amount must be a number.
test.each([
  ['without a picture', { docId: '', suppId: 0 }],
  ['of another unit’s supplier', { docId: 'a', suppId: 999_999 }],
  ['with an amount that is none', { docId: 'a', totalMoney: '12a' }],
])('a ticket %s is refused', (_case, form) => {
  expect(boss.post(SAVE, form).code).toBeLessThan(0);
});

async function photograph(docId: string, text: string, format: 'QRCode' | 'Code128') {
  // The module that draws codes is read from the installed package, so the test needs no network
  // for it.
  const { buffer } = readFileSync(require.resolve('zxing-wasm/writer/zxing_writer.wasm'));
  prepareZXingModule({ overrides: { wasmBinary: buffer as ArrayBuffer } });
  const { image } = await writeBarcode(text, { format, scale: 6 });
  // The picture is read under docId before this returns, so a caller can ask for its totals right
  // after awaiting.
  await readTicketPicture(docId, new Uint8Array(await (image as Blob).arrayBuffer()));
}

test('the code on a picture tells what its ticket comes to, but only to the buyer', async () => {
  const { billId, totalNum, totalMoney } = receiptOf('1');
  // The bill is found by the pk in the address that the code holds.
  await photograph('photo', `http://localhost/web/eTicket?pk=${billId}`, 'QRCode');
  // Three bytes are no picture; reading them must not throw, and asking for their totals later
  // gives an empty reply.
  await readTicketPicture('none', new Uint8Array([1, 2, 3]));
  const parse = (who: typeof boss, bizDocId: string) =>
    who.ask('vx-rofa-xin-parseTicketLite', { bizDocId });
  // The buyer gets both totals, a colleague without sight of costs just the number of pieces, and
  // somebody from another unit nothing.
  expect(parse(boss, 'photo')).toEqual({ totalNum, totalMoney });
  expect(parse(receiver, 'photo')).toEqual({ totalNum });
  expect(parse(wholesaler, 'photo')).toEqual({});
  expect(parse(boss, 'none')).toEqual({});
});

test('the paper of a supplier’s own till is known by its number, unless others have the same', async () => {
  const { billId } = receiptOf('1');
  // The sale belongs to the supplier's unit, so it has to be renumbered with a session of that
  // unit.
  const seller = { ...SHOP, unitId: Number(receiptOf('1').epid) };
  const number = (id: number, billNo: string) => update('sale', id, { billNo }, seller);
  // A second valid sale of this seller to the same buyer, to be given the same number later on.
  const [other] = records('sale', { compId: get('sale', billId, seller).compId }, seller).filter(
    ({ id, flag }) => id !== billId && flag === 1,
  );
  number(billId, 'XS2601010777');
  await photograph('till', 'XS2601010777', 'Code128');
  // A fresh hashKey each time, or the second request would give back the first task instead of
  // trying the picture again.
  const task = (who: typeof boss) =>
    who.ask('vx-rofa-ocrTicket-save', { docId: 'till', hashKey: randomUUID() });
  const read = (who: typeof boss) => task(who).state;
  // A refused scan has no bill in its reply, so this comes to undefined rather than throwing.
  const scanned = () => boss.post('vx-rofa-loadScanPreData', { url: 'XS2601010777' }).data?.billId;
  // Three ways to the same number: the buyer's photo is read, that of somebody from another unit
  // fails, and the typed number leads to the bill.
  expect([read(boss), read(wholesaler), scanned()]).toEqual([PHOTO.read, PHOTO.failed, billId]);
  // Now two bills carry the number, and neither the photo nor the scan may pick one of them.
  number(other.id, 'XS2601010777');
  expect([read(boss), scanned()]).toEqual([PHOTO.failed, undefined]);
  expect(task(boss).reason).toContain('多家供应商');
});

test('the goods of receipts are compared with what came in under their codes', () => {
  const goods = () => boss.ask('vx-rofa-receiptGoods-list', { searchToken: 'JX8801' }).rows[0];
  const { suppId, sentNum, storedNum } = goods();
  // The supplier has sent goods under this code and none are in stock yet, so the count below
  // starts from 0.
  expect([sentNum > 0, storedNum]).toEqual([true, 0]);
  const { rows } = boss.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 1 });
  const [{ tenantSpuId, colorId, sizeId }] = rows;
  const session = { id: '', origin: '', unitId: 1, shopId: 11, userId: 101, isBoss: true };
  // One of the shop's own styles takes the supplier's code, which is how a purchase of it gets
  // counted against the receipt.
  update('dres_style', tenantSpuId, { code: 'JX8801' }, session);
  const details = [{ tenantSpuId, colorId, sizeId, num: 4, price: 80, realPrice: 80, money: 320 }];
  // What comes into another shop isn't here.
  for (const shopId of [11, 12]) {
    // The purchase into shop 11 brings the count from 0 to 4, and the same one into shop 12 must
    // leave it at 4.
    const { code } = callAs({ ...session, shopId }, 'vx-rofa-savePurchaseBill', {
      isPend: 0,
      details,
      payways: [],
      fin: { balance: 0 },
      main: { hashKey: `came ${shopId}`, shopId, compId: suppId, totalMoney: 320 },
    });
    expect([code, goods().storedNum]).toEqual([0, 4]);
  }
  // Goods that were taken in from a receipt know whose they were, whatever their code is by now.
  const suppSpuId = value(
    "SELECT id FROM rec WHERE kind = 'dres_style' AND unitId <> 1 AND json_extract(data, '$.code') = ?",
    'JX8801',
  );
  // The code no longer matches, so the 4 pieces can be found just through suppSpuId.
  update('dres_style', tenantSpuId, { code: 'OWN1', suppSpuId }, session);
  expect(goods().storedNum).toBe(4);
});

test('another shop has its own tickets, and not the receipts of this one', () => {
  const session = { id: '', origin: '', unitId: 1, shopId: 12, userId: 101, isBoss: true };
  const there = (apiKey: string, form: Form) => callAs(session, apiKey, form);
  // Ticket and receipt are fetched as the boss in this shop first, so that the refusals below are
  // about the shop and not about an unknown id.
  const [{ id }] = boss.ask('vx-rofa-ticketAlbum-list').rows;
  const { billId } = receiptOf('1');
  expect(there(LIST, {}).data).toMatchObject({ rows: [], total: 0 });
  expect(there('vx-rofa-ticketAlbum-list', {}).data.total).toBe(0);
  // Reading, changing and opening a receipt must all say to switch shops, not that the ticket
  // doesn't exist.
  for (const reply of [
    there(TICKET, { id }),
    there(SAVE, { id, rem: 'x', hashKey: 'elsewhere' }),
    there(FULL, { billId }),
  ]) {
    // Who works in both has a message about it, and finds it there.
    expect(reply.msg).toBe('请切换到对应门店后再操作');
  }
});

test('open receipts are marked as received at once; their goods still go into stock, and only once', () => {
  const open = { ignoreTicketAlbum: 1, doneFlag: 0 };
  const { length } = tickets(open);
  // Picked before the confirming, because the list of open receipts is empty afterwards.
  const { billId } = tickets(open).find(({ type }) => type === '1') as Form;
  const preview = () => receiver.post('vx-rofa-loadScanPreData', { billId });
  // The reply counts what was confirmed, and that must be all that was open.
  expect(receiver.ask('vx-mdm-ticketBatchConfirm').val).toBe(length);
  expect(tickets(open)).toEqual([]);

  // Asks both the list and the whole receipt, as the two have to agree on who marked it.
  const markedBy = () => [
    tickets({ ignoreTicketAlbum: 1 }).find((row) => row.billId === billId)?.markedBy,
    boss.ask(FULL, { billId }).main.markedBy,
  ];
  expect(markedBy()).toEqual(['何平', '何平']);
  const { details, ...bill } = preview().data;
  // Sends coverFlag with each style, and everything else as the preview gave it.
  const covering = details.map((style: Form) => ({ ...style, coverFlag: 1 }));
  const form = { ...bill, details: covering, hashKey: randomUUID(), proDate: '' };
  receiver.ask('vx-rofa-commitScanData', form);
  // Once the goods are really in, the mark is gone from both places, and opening the bill again is
  // refused.
  expect(markedBy()).toEqual([undefined, undefined]);
  expect(preview()).toMatchObject({ subCode: -4006 });
});

test('what a supplier lets off his goods is off what they come to, in lists and on the bill', () => {
  const [link] = upstreamsOf(SHOP, 'link');
  // From here the test acts for the supplier, who sells three pieces to the shop.
  const there = asUpstream(link, SHOP);
  const [sku] = records('dres_style_detail', {}, there);
  const { main, ...form } = sendingForm([[sku, 3]], buyerAt(link, SHOP), there);
  // The supplier lets 20 off, and both the list and the goods money of the whole bill must show
  // the lowered sum.
  const sum = main.totalMoney - 20;
  const given = { ...form, main: { ...main, favorMoney: 20, totalMoney: sum } };
  const { val: billId } = callAs(there, 'vx-rofa-saveBill', given).data;
  expect(tickets().find((row) => row.billId === billId)).toMatchObject({ totalMoney: sum });
  expect(boss.ask(FULL, { billId }).main).toMatchObject({ goodsMoney: sum });
});
