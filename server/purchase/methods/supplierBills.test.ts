/*
 * Follows a wholesaler's bill on its way into the shop: a preview is loaded, turned into a form,
 * stored as a purchase, and then checked by stock, styles and totals. The tests share one shop and
 * use up its waiting receipts as they go, so each asks for them afresh and some count on goods
 * that are already known. Other tests cover colours and sizes that are stored later by background
 * work, and photographed tickets that take a similar way through a preview. Requests go through
 * logged-in users, while records are touched directly where a test has to prepare or inspect
 * something.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Features } from '../../../src/core/rights/Features';
import { DictType } from '../../../src/db/DictType';
import { REMOVED_GOODS } from '../../../src/purchase/PurchaseEditorStore';
import { doLongWork } from '../../core/background/longWork';
import type { Form } from '../../core/people/session';
import { transaction, value } from '../../core/records/db';
import { find, insert, records, update } from '../../core/records/record';
import { withCheckDigit } from '../../goods/withCheckDigit';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const PREVIEW = 'vx-rofa-loadScanPreData';
const STORE = 'vx-rofa-commitScanData';
const RECEIPTS = { ignoreTicketAlbum: 1, doneFlag: 0 };

/**
 * The session for reading and writing records directly, in the shop where the boss and the
 * receiver work.
 */
const owner = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };

let boss: ReturnType<typeof logIn>;
/** Takes goods in without seeing what they cost. */
let receiver: ReturnType<typeof logIn>;

beforeAll(() => {
  openTestShop();
  boss = logIn();
  receiver = logIn('13800000009');
});
afterAll(closeTestShop);

/** Receipts that wait, plain sales alone. */
const waiting = () =>
  (boss.ask('vx-rofa-ticketBrief-list', RECEIPTS).rows as Form[]).filter(
    ({ type, totalNum }) => type === '1' && totalNum > 5,
  );

/**
 * Often only billId is given; sn and epid are then undefined, and the bill has to be found without
 * them.
 */
const previewOf = ({ billId, sn, epid }: Form, who = boss) =>
  who.ask(PREVIEW, { billId, sn, targetUnitId: epid });

/** The form of a preview that nobody touched, but for what is said here. */
function formOf(preview: Form, change: Form = {}): Form {
  const details = (change.details ?? preview.details) as Form[];
  // Specials have their worth in num and price, ordinary styles in money. The default of 0 is for
  // previews without prices, where the sum would otherwise become NaN.
  const goods = details.reduce((sum, { money = 0, num, price, specialFlag }) => {
    return sum + (specialFlag ? num * price : money);
  }, 0);
  // The discount lowers the sum and other costs raise it: goods of 100 with 5 off and costs of 2
  // make 97.
  const totalMoney = goods - (preview.favorMoney ?? 0) + (preview.otherCost ?? 0);
  // The order of spreading matters: the change may replace the computed total, but details come
  // last, as the total was worked out from them. The new key makes each call a separate attempt;
  // to repeat a request, a test must send the same form again.
  return { hashKey: randomUUID(), proDate: '', ...preview, totalMoney, ...change, details };
}

/**
 * The large page is there to get all styles at once. Styles with a flag below 0 are left out, so
 * the number found can show whether a code was doubled.
 */
const stylesWith = (code: string) => {
  const { rows } = boss.ask('vx-syncdata', { table: 'dres_style', pageSize: 9999 });
  return (rows as Form[]).filter((style) => style.code === code && style.flag >= 0);
};
/**
 * Adds up all rows of the style's stock, whatever their colour or size.
 */
const stockOf = (id: number) =>
  (boss.ask('vx-dres-fetchGoodsDetails', { id }).spuStockNum as Form[]).reduce(
    (sum, { stockNum }) => sum + stockNum,
    0,
  );

test('a bill comes in once, with new goods; the next one only adds pieces to them', () => {
  // Both bills must be picked before either is stored, because storing the first makes some goods
  // of the second known.
  const [first, second] = waiting().filter(({ billId }) => {
    const { details } = previewOf({ billId });
    return details.every(({ isStrictMatch }: Form) => !isStrictMatch);
  });
  const preview = previewOf(first);
  const [{ providerStyleCode: code, num }] = preview.details;
  const form = formOf(preview);
  const { val, billNo } = boss.ask(STORE, form);
  // The same form with the same key gives the same purchase instead of a second one. The stock
  // check below would show twice the pieces otherwise.
  expect(boss.ask(STORE, form).val).toBe(val);
  const [style] = stylesWith(code);
  expect(stockOf(style.id)).toBe(num);
  expect(boss.ask('vx-rofa-loadOrderDetail', { id: val }).main).toMatchObject({
    billNo,
    compId: preview.compId,
    totalMoney: form.totalMoney,
  });

  // Another key, another device: the answer leads to the purchase.
  const again = boss.post(STORE, formOf(preview));
  // The refusal carries the id of the purchase, so that a client can open it.
  expect(again).toMatchObject({ subCode: -4006, data: { val } });
  expect(boss.post(PREVIEW, { billId: first.billId })).toMatchObject({ subCode: -4006 });

  // Previewed again, since only now do some of its styles match those that came with the first
  // bill.
  const repeated = previewOf(second);
  const known = repeated.details.filter(({ isStrictMatch }: Form) => isStrictMatch);
  expect(known.length).toBeGreaterThan(0);
  const before = stockOf(known[0].localTenantSpuId);
  boss.ask(STORE, formOf(repeated));
  // One style with the code and just the new pieces on top: matched goods are neither doubled nor
  // reset.
  expect(stylesWith(known[0].providerStyleCode)).toHaveLength(1);
  expect(stockOf(known[0].localTenantSpuId)).toBe(before + known[0].num);

  // Cancelled, it waits again.
  boss.ask('vx-rofa-cancelPurchaseBill', { id: val });
  // Cancelling the purchase frees the bill, so the preview works again and has as many styles as
  // at first.
  expect(previewOf(first).details).toHaveLength(preview.details.length);
});

test('what is taken off the list is not in stock, but stays in the sum', () => {
  const previews = waiting().map((receipt) => previewOf(receipt));
  // At least two styles are needed: one to take off and one that stays.
  const preview = previews.find(({ details }) => details.length > 1) as Form;
  const [removed, ...kept] = preview.details as Form[];
  // The special stands for the removed style with its whole money as the price of a single piece,
  // so the total of the form does not change.
  const special = { specialFlag: 1, num: 1, price: removed.money };
  const form = formOf(preview, { details: [...kept, special] });
  const { val } = boss.ask(STORE, form);
  const saved = boss.ask('vx-rofa-loadOrderDetail', { id: val });
  expect(saved.specials).toMatchObject([{ matCode: REMOVED_GOODS, money: removed.money }]);
  expect(saved.main.totalMoney).toBe(form.totalMoney);
  // The money of the removed goods is kept, but their pieces are not counted.
  expect(saved.main.totalNum).toBe(kept.reduce((sum, { num }) => sum + num, 0));
});

test('who sees no prices takes the goods in at those of the supplier', () => {
  const [receipt] = waiting();
  const { totalMoney } = receipt;
  const preview = previewOf(receipt, receiver);
  // Looks at the text of the whole reply, so a price hidden deep in the colours and sizes would be
  // found as well.
  expect(JSON.stringify(preview.details)).not.toMatch(/"(price|money)":/);
  const [{ id: accountId }] = records('account', { shopId: 11, name: '现金' }, owner);
  // A payment that the receiver's form should not get through: the saved purchase has the
  // supplier's total in place of the 0 sent, and no money paid.
  const payways = [{ typeId: 1, accountId, money: 7, payFlag: 1, tallyType: 1 }];
  const { val } = receiver.ask(STORE, formOf(preview, { totalMoney: 0, payways }));
  const { main } = boss.ask('vx-rofa-loadOrderDetail', { id: val });
  expect(main).toMatchObject({ totalMoney, payMoney: 0 });
});

// Each case gives a name, what the user decided about the clashing style, and the problem
// expected. Undefined means that the goods are taken in.
test.each<[string, Form, string | undefined]>([
  ['a code of other goods is refused, by the style that has it', {}, 'DRES_CODE_REPEAT'],
  ['a covered one is not', { coverFlag: 1 }, undefined],
  ['nor one with a new code', { dresCode: 'NEW-0101' }, undefined],
])('%s', (_case, decision, type) => {
  const preview = previewOf(waiting()[0]);
  const [{ code }] = boss.ask('vx-syncdata', { table: 'dres_style', pageSize: 1 }).rows;
  const [style] = stylesWith(code);
  const [first] = preview.details as Form[];
  // Poses as goods the shop does not know, with a code that one of its own styles already has. The
  // decision is spread last so that it can override these fields.
  const clashing = {
    ...first,
    spuOrigId: -1,
    isStrictMatch: 0,
    providerStyleCode: style.code,
    dresName: '换了名字',
    ...decision,
  };
  const details = [clashing];
  // The check beforehand and the storing itself are both asked, as they must agree on the problem
  // and name it under the same code.
  const found = boss.ask('vx-rofa-storagePreCheck', { details });
  const reply = boss.post(STORE, formOf(preview, { details, favorMoney: 0, otherCost: 0 }));
  if (type) {
    expect(found[style.code]).toMatchObject([{ type }]);
    expect(reply.data[style.code]).toMatchObject([{ type }]);
    // The refused bill must not have renamed the style whose code it shares.
    expect(stylesWith(style.code)[0].name).toBe(style.name);
  } else {
    expect(found).toEqual({});
    expect(reply.msg).toBeFalsy();
  }
});

test('nobody else takes in what was sold to the shop', () => {
  const [{ billId }] = waiting();
  // The first user is the wholesaler's and is simply refused; the second must also be told that a
  // right is missing.
  expect(logIn('13800000031').post(PREVIEW, { billId }).code).toBeLessThan(0);
  expect(logIn('13800000003').post(PREVIEW, { billId }).msg).toContain('权限');
});

/** A wholesaler sends 24 new styles in all his colours and sizes, and the boss takes them in. */
function takeInMany(name: string, barcodeOf: (index: number, place: number) => string) {
  const wholesaler = logIn('13800000031');
  // The wholesaler's records are inserted directly, so a session is built from his login to make
  // them belong to his unit.
  const { unitId, shopId, userId } = wholesaler.record;
  const seller = { id: '', unitId, shopId, userId, isBoss: true, origin: '' };
  // This first customer has to be the boss's shop, or the boss could not take the bill in at the
  // end.
  const { id: compId } = records('sc_user_cust', {}, seller)[0];
  const codes = (typeId: number) =>
    records('sc_dict', { typeId, flag: 1 }, seller).map(({ codeValue }) => codeValue as number);
  const [colors, sizes] = [codes(DictType.color), codes(DictType.size)];
  // Every colour with every size. The position in this list is the place that barcodeOf gets, and
  // callers work out the expected barcodes from the same position.
  const specs = colors.flatMap((colorId) => sizes.map((sizeId) => ({ colorId, sizeId })));
  // One transaction for all the inserts, which keeps thousands of them from being committed one by
  // one.
  const details = transaction(() =>
    Array.from({ length: 24 }, (_style, index) => {
      const style = { code: `${name}${index}`, name: '新到货', colorIds: colors.join() };
      const fields = { ...style, sizeIds: sizes.join(), purPrice: 5 };
      const { id: tenantSpuId } = insert('dres_style', fields, seller);
      return specs.map((sku, place) => {
        const barcode = barcodeOf(index, place);
        insert('dres_style_detail', { tenantSpuId, ...sku, barcode }, seller);
        // One piece of each at 10, so the stock of a style equals the number of its colours and
        // sizes, and the bill comes to 10 times its lines.
        return { tenantSpuId, ...sku, num: 1, price: 10, realPrice: 10, money: 10 };
      });
    }).flat(),
  );
  const main = { hashKey: randomUUID(), compId, totalMoney: 10 * details.length };
  const sale = { isPend: 0, main, details, payways: [], fin: { balance: -main.totalMoney } };
  const { val: billId } = wholesaler.ask('vx-rofa-saveBill', sale);
  boss.ask(STORE, formOf(previewOf({ billId })));
  return specs;
}

/**
 * Reads the stored records directly, without opening the goods by a request, since opening them
 * may itself bring out barcodes that still wait.
 */
const barcodesOf = (code: string) => {
  const [{ id: tenantSpuId }] = stylesWith(code);
  return records('dres_style_detail', { tenantSpuId, flag: 1 }, owner).map(
    ({ barcode }) => barcode as string,
  );
};

test('thousands of new colours and sizes follow after the bill, each with its barcode', async () => {
  // Style 7 at place 5 gets 100 × 7 + 5 = 705, hence the barcode 77705 used below.
  const specs = takeInMany('MANY', (index, place) => `77${100 * index + place}`);
  // The style is there right after the bill, but its colours and sizes are not stored yet.
  expect(barcodesOf('MANY7')).toEqual([]);

  // Meanwhile somebody else sticks one of the codes on other goods.
  const [other] = records('dres_style_detail', { flag: 1 }, owner);
  // Has to happen between storing the bill and the background work, so that the code is free at
  // first and taken when its turn comes.
  update('dres_style_detail', other.id, { barcode: '77705' }, owner);
  await doLongWork();
  expect(stockOf(stylesWith('MANY7')[0].id)).toBe(specs.length);
  const barcodes = barcodesOf('MANY7');
  const theirs = specs.map((_sku, place) => `77${700 + place}`);
  // Just the one that clashed got another barcode; the rest kept the wholesaler's, and no two are
  // alike.
  expect(barcodes.filter((barcode) => !theirs.includes(barcode))).toHaveLength(1);
  expect(new Set(barcodes).size).toBe(specs.length);
  expect(barcodes).not.toContain('77705');
});

test('whoever opens new goods at once finds their barcodes', async () => {
  const specs = takeInMany('EARLY', (index, place) => `88${100 * index + place}`);
  const [{ id }] = stylesWith('EARLY3');
  // Asked before any background work has run, so the answer cannot depend on it.
  const { spuBarcodes } = boss.ask('vx-dres-fetchGoodsDetails', { id });
  expect(spuBarcodes.map(({ barcode }: Form) => barcode)).toEqual(
    specs.map((_sku, place) => `88${300 + place}`),
  );
  await doLongWork();
  // The work that runs afterwards must not add the same colours and sizes a second time.
  expect(barcodesOf('EARLY3')).toHaveLength(specs.length);
});

test('barcodes that wholesalers number as the shop does stay on their goods', async () => {
  // The last number the shop has given out itself, or 0 if there is none yet.
  const last = value<number>("SELECT num FROM counter WHERE name = '1 barcode'") ?? 0;
  // Style 1 at place 0 gets last + 100 - 99 = last + 1, just the number the shop would give next.
  // With last at 40 that is 41, padded to 11 digits behind the 2.
  const numbered = (index: number, place: number) =>
    withCheckDigit(`2${String(last + 100 * index + place - 99).padStart(11, '0')}`);
  // The first style has none, and gets the shop's own.
  const specs = takeInMany('SAME', (index, place) => (index ? numbered(index, place) : ''));
  await doLongWork();
  // The shop numbers the first style from the same range, yet the second keeps every barcode it
  // came with.
  expect(barcodesOf('SAME1')).toEqual(specs.map((_sku, place) => numbered(1, place)));
  expect(new Set(barcodesOf('SAME0')).size).toBe(specs.length);
});

test('goods that go back lower stock and debt, whatever sign the discount has', () => {
  const wholesaler = logIn('13800000031');
  // Needs goods that the shop already has from the wholesaler, as only those have stock that can
  // go down.
  const known = waiting()
    .map((receipt) => previewOf(receipt))
    .flatMap(({ details }) => details as Form[])
    .find(({ isStrictMatch }) => isStrictMatch) as Form;
  // The same style under two ids: the first is the wholesaler's and goes on his bill, the second
  // is the shop's and tells its stock.
  const { spuOrigId: tenantSpuId, localTenantSpuId } = known;
  const customer = wholesaler.ask('vx-syncdata', { table: 'sc_user_cust', pageSize: 1 }).rows[0];
  const skus = wholesaler.ask('vx-syncdata', { table: 'dres_style_detail', pageSize: 999 }).rows;
  const { colorId, sizeId } = skus.find((sku: Form) => sku.tenantSpuId === tenantSpuId);
  const line = { tenantSpuId, colorId, sizeId, num: -2, price: 50, realPrice: 50, money: -100 };
  // Two pieces at 50 go back for -100, and the 5 brings that to -95.
  const main = { hashKey: randomUUID(), compId: customer.id, totalMoney: -95, favorMoney: 5 };
  const form = { isPend: 0, main, details: [line], payways: [], fin: { balance: 95 } };
  const { val: billId } = wholesaler.ask('vx-rofa-saveBill', form);
  const preview = previewOf({ billId });
  expect(preview).toMatchObject({ favorMoney: 5, details: [{ num: -2, money: -100 }] });
  const before = stockOf(localTenantSpuId);
  // The preview gives the discount as 5, but the form sends -5, for -100 - (-5) = -95. The total
  // must come out the same with either sign.
  const { val } = boss.ask(STORE, formOf(preview, { totalMoney: -95, favorMoney: -5 }));
  expect(boss.ask('vx-rofa-loadOrderDetail', { id: val }).main.totalMoney).toBe(-95);
  expect(stockOf(localTenantSpuId)).toBe(before - 2);
});

test('two styles that cover the same goods both keep their colours there', () => {
  // Two styles are needed, since each of the two colours below takes one of them.
  const preview = waiting()
    .map((receipt) => previewOf(receipt))
    .find(({ details }) => details.length > 1) as Form;
  const [{ code }] = boss.ask('vx-syncdata', { table: 'dres_style', pageSize: 1 }).rows;
  const colors = boss
    .ask('vx-syncdata', { table: 'sc_dict', pageSize: 9999 })
    .rows.filter(({ typeId, flag }: Form) => typeId === 630 && flag === 1)
    .slice(-2) as Form[];
  const details = colors.map(({ codeValue: colorId }, index) => {
    const [sku] = preview.details[index].colorSizeDetails;
    const own = { ...sku, colorId, num: 1, money: sku.price, barcode: '' };
    // Both cover the same code, but with ids -7 and -8, so they count as two different styles of
    // the supplier.
    const covering = { isStrictMatch: 0, coverFlag: 1, dresCode: code, spuOrigId: -7 - index };
    return { ...preview.details[index], ...covering, money: sku.price, colorSizeDetails: [own] };
  });
  boss.ask(STORE, formOf(preview, { details, favorMoney: 0, otherCost: 0 }));
  const own = String(stylesWith(code)[0].colorIds).split(',').map(Number);
  // Other colours may be there too. What matters is that the second covering did not overwrite the
  // colour added by the first.
  expect(own).toEqual(expect.arrayContaining(colors.map(({ codeValue }) => codeValue)));
});

test('covering goods renames them only for who may do that', () => {
  const preview = previewOf(waiting()[0], receiver);
  const [{ code }] = boss.ask('vx-syncdata', { table: 'dres_style', pageSize: 1 }).rows;
  const [{ name }] = stylesWith(code);
  const [style] = preview.details as Form[];
  const covering = { isStrictMatch: 0, coverFlag: 1, dresCode: code, dresName: '换了名字' };
  const details = [{ ...style, ...covering, spuOrigId: -9 }];
  // The goods themselves must be taken in, as ask is used here and not post; only the new name is
  // left aside.
  receiver.ask(STORE, formOf(preview, { details, totalMoney: 0 }));
  expect(stylesWith(code)[0].name).toBe(name);
});

test.each([
  ['purchase', 0, 'vx-rofa-cancelPurchaseBill'],
  ['order', 1, 'vx-rofa-purchaseOrderCancellation'],
])('a photographed ticket waits again when its %s is cancelled', (_kind, isOrder, cancel) => {
  // The link leads to a receipt that waits, so the ticket can be read without a real photograph.
  const link = `http://127.0.0.1/eTicket?pk=${waiting()[0].billId}`;
  const { val: id } = boss.ask('vx-rofa-ocrTicket-save', { hashKey: randomUUID(), link });
  // Reads the ticket from the list each time, because its state is compared before and after the
  // cancelling.
  const task = () =>
    (boss.ask('vx-rofa-ocrTicket-list', {}).rows as Form[]).find((one) => one.id === id);
  const preview = boss.ask('vx-rofa-loadAItoragePreData', { id });
  // All styles are made new under codes that differ between the two cases, so the second run does
  // not clash with goods from the first. Sizes below 0 are raised to 0.
  const details = (preview.details as Form[]).map((style, index) => ({
    ...style,
    dresCode: `PHOTO-${isOrder}-${index}`,
    isStrictMatch: 0,
    colorSizeDetails: style.colorSizeDetails.map((sku: Form) => ({
      ...sku,
      barcode: '',
      sizeId: Math.max(0, sku.sizeId),
    })),
  }));
  const [{ id: compId }] = boss.ask('vx-syncdata', { table: 'sc_org_supp', pageSize: 1 }).rows;
  const form = formOf(preview, { details, convertToOrder: isOrder });
  // A preview that found no supplier gets the first one of the shop's books.
  const known = { ocrTicketId: id, compId: preview.compId || compId };
  const { val } = boss.ask('vx-rofa-commitOrcStorageData', { ...form, ...known });
  expect(task()).toMatchObject({ state: 3, purBillId: val, isOrder });
  boss.ask(cancel, { id: val, hashKey: randomUUID() });
  // Back to state 2 and without a bill, so the ticket can be stored once more.
  expect(task()).toMatchObject({ state: 2, purBillId: 0 });
});

test('what somebody takes off the list who sees no prices stays in the sum, too', () => {
  // The first style must have more than one colour or size, so that some of it is left when one is
  // taken off.
  const find = ({ details }: Form) => details[0].colorSizeDetails.length > 1;
  const receipt = waiting().find((one) => find(previewOf(one))) as Form;
  const { details, ...preview } = previewOf(receipt, receiver);
  const [{ colorSizeDetails, ...style }, ...others] = details as Form[];
  const [{ colorId, sizeId }, ...kept] = colorSizeDetails;
  // The receiver has no prices to make a special from, so he names the removed row by style,
  // colour and size and leaves its worth to be found by the server.
  const { val } = receiver.ask(STORE, {
    ...formOf({ ...preview, details: [{ ...style, colorSizeDetails: kept }, ...others] }),
    removedRows: [{ spuOrigId: style.spuOrigId, colorId, sizeId }],
  });
  const { main } = boss.ask('vx-rofa-loadOrderDetail', { id: val });
  expect(main.totalMoney).toBe(receipt.totalMoney);
});

test('who adds goods takes photographed labels off the list, but no supplier’s ticket', () => {
  const link = `http://127.0.0.1/eTicket?pk=${waiting()[0].billId}`;
  // The same link is saved twice, once as a label and once as a ticket, so isLabel alone makes the
  // difference.
  const [label, ticket] = [1, 0].map(
    (isLabel) => boss.ask('vx-rofa-ocrTicket-save', { link, isLabel, hashKey: randomUUID() }).val,
  );
  const roleId = Number(find('hr_staff', 109, owner)?.roleIds);
  // The role's rights are replaced by this single one. It stays so for the shared shop, which is
  // why a test that needs the receiver's former rights has to run before this.
  update('role', roleId, { funcs: [{ id: Features.goods.add }] }, owner);
  const remove = (id: number) => receiver.post('vx-rofa-ocrTicket-delete', { id }).code;
  expect(remove(label)).toBe(0);
  expect(remove(ticket)).toBeLessThan(0);
});
