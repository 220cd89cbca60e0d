/*
 * Saves bills through the methods a logged-in user asks for, edits them, and checks what the edits
 * leave behind. One test reads back the change record of a purchase and looks at its labels, the
 * other reads the messages that sellers get. Both work in one shop that is opened once before all
 * cases, so what one case saves can still be there in the next.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { saveParam } from '../core/params';
import type { Form } from '../core/people/session';
import { dateText, get, records } from '../core/records/record';
import { closeTestShop, logIn, openTestShop } from '../testShop';

beforeAll(() => openTestShop());
afterAll(closeTestShop);

test.each(['vx-rofa-savePurchaseBill', 'vx-rofa-savePurchaseOrder'])(
  'what is changed of a purchase names the supplier and what the shop owes him: %s',
  (save) => {
    const boss = logIn();
    const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
    const { tenantSpuId, colorId, sizeId } = sku;
    const buy = (name: string, money: number, saved: Form = {}) =>
      boss.ask(save, {
        isPend: 0,
        main: {
          hashKey: randomUUID(),
          shopId: 11,
          proDate: dateText(),
          compId: boss.ask('vx-mdm-saveSupplier', { name }).val,
          totalMoney: money,
          ...saved,
        },
        details: [{ tenantSpuId, colorId, sizeId, num: 1, price: money, realPrice: money, money }],
        payways: [],
        fin: { balance: 0 },
      });
    const { val: id, ver } = buy('东门档口', 92);
    // The id and version of the first save make this an edit of the same bill. Supplier and total
    // (92 to 29) both differ, so both fields turn up in the change record.
    buy('西门档口', 29, { id, ver });
    const [{ main }] = boss.ask('vx-rofa-getBillModifyRecord', { modelId: id }).rows;
    expect([main.totalMoney.label, main.compId.label]).toEqual(['应付金额', '供应商']);
  },
);

const OWNER = { id: '', unitId: 1, shopId: 11, userId: 101, isBoss: true, origin: '' };
const [SELLER, HELPER] = [103, 106];

// The last column lists who must be told. The seller hears of it even where she keeps a share, as
// in `103,106`, and nobody does when the sellers stay the same.
test.each([
  ['the sale is given to her', 'vx-rofa-salesbill-changeSellers', `${HELPER}`, [SELLER]],
  ['she has a part of it', 'vx-rofa-salesbill-changeSellers', `${SELLER},${HELPER}`, [SELLER]],
  ['she enters herself in the till', 'vx-rofa-saveBill', `${HELPER}`, [SELLER]],
  ['it stays as it is', 'vx-rofa-saveBill', `${SELLER}`, []],
])('who had sold something hears what a colleague makes hers: %s', (_, method, ownerIds, told) => {
  saveParam('shop', 11, 'achie_avg_model', '1', OWNER);
  const boss = logIn();
  const [sku] = boss.ask('vx-syncdata', { table: 'dres_style_detail' }).rows;
  const { tenantSpuId, colorId, sizeId } = sku;
  const saleOf = (sellers: string, saved: Form = {}) => ({
    isPend: 0,
    main: {
      hashKey: randomUUID(),
      shopId: 11,
      proDate: dateText(),
      compId: boss.ask('vx-syncdata', { table: 'sc_user_cust' }).rows[0].id,
      totalMoney: 90,
      ownerId: sellers.split(',')[0],
      ownerIds: sellers,
      ...saved,
    },
    details: [{ tenantSpuId, colorId, sizeId, num: 1, price: 90, realPrice: 90, money: 90 }],
    payways: [],
    fin: { balance: -90 },
  });
  const { val: id, ver } = boss.ask('vx-rofa-saveBill', saleOf(`${SELLER}`));
  const isEdit = method === 'vx-rofa-saveBill';
  // Saving needs the whole form again, with id and version added, while the other method takes
  // just the new sellers.
  boss.ask(method, isEdit ? saleOf(ownerIds, { id, ver }) : { id, ver, ownerIds });
  const { billNo } = get('sale', id, OWNER);
  // Number and amount together pick out the messages about this sale, since other cases sell for
  // 90 as well.
  const messages = records('message', { tagOne: 'sellerChanged' }, OWNER).filter(({ content }) =>
    content.includes(`${billNo}（90元）`),
  );
  expect(messages.map(({ userId }) => userId)).toEqual(told);
});
