import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, test } from 'vitest';
import type { Form } from '../core/people/session';
import { dateText } from '../core/records/record';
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
    buy('西门档口', 29, { id, ver });
    const [{ main }] = boss.ask('vx-rofa-getBillModifyRecord', { modelId: id }).rows;
    expect([main.totalMoney.label, main.compId.label]).toEqual(['应付金额', '供应商']);
  },
);
