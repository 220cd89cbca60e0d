/*
 * Sends a parcel of two SKUs from one shop to another, has the receiver scan it, and checks that
 * the scanned numbers and not those of the bill move the stock. It also checks that both people
 * get a message exactly when a SKU differs. The cases share one test shop, so stocks and messages
 * are compared with what they were before each case.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { total } from '../../core/records/ledger';
import { records } from '../../core/records/record';
import { skuTitle } from '../../goods/styles';
import { closeTestShop, logIn, openTestShop } from '../../testShop';

const SENDER = 11;
const RECEIVER = 12;
const SESSION = { id: '', unitId: 1, shopId: SENDER, userId: 101, isBoss: true, origin: '' };

beforeAll(() => openTestShop());
afterAll(closeTestShop);

// Each case has a name, the scanned numbers and the numbers that should arrive; the bill always
// says 10 and 5. With 9 and 6 the total is still 15, yet each SKU differs, so a message is due.
test.each([
  ['one piece short', [9, 5], [9, 5]],
  ['without one of two sizes', [10, 0], [10, 0]],
  ['one piece too full', [10, 6], [10, 6]],
  ['of other sizes than the bill says', [9, 6], [9, 6]],
  ['as the bill says', [10, 5], [10, 5]],
])(
  'a parcel that is %s brings what was counted, and its sender and who counted hear of a difference',
  (_case, counted, come) => {
    const sender = logIn();
    const receiver = logIn('13800000002');
    receiver.ask('vx-mdm-rofa-change-unit', { unitId: 1, shopId: RECEIVER });
    const skus = records('dres_style_detail', {}, SESSION)
      .filter(({ barcode }) => barcode)
      .slice(0, 2);
    const stocks = () =>
      [SENDER, RECEIVER].map((shop) =>
        skus.map((sku) => total('stock', shop, sku.tenantSpuId, sku.colorId, sku.sizeId)),
      );
    // The second works in both shops, and has counted.
    const told = () =>
      [101, 102].map((userId) =>
        records('message', { userId, title: '调拨实收数量不符' }, SESSION).map((one) => [
          one.content,
          one.body.billId,
        ]),
      );
    // Has to be read before the transfer is saved, as the messages of earlier cases are still
    // there.
    const [before, news] = [stocks(), told()];
    const billDetails = skus.map(({ tenantSpuId, colorId, sizeId }, index) => ({
      tenantSpuId,
      colorId,
      sizeId,
      commitNum: [10, 5][index],
    }));
    const { val: id } = sender.ask('vx-rofa-saveTransfersBill', {
      otherShopId: RECEIVER,
      billDetails,
    });
    const bill = { billId: id, billType: 'transfers' };
    const counts = skus.map(({ barcode }, index) => ({
      ...bill,
      barcode,
      scanNum: counted[index],
    }));
    receiver.ask('vx-dres-saveVerifyGoods', { list: counts });
    expect(receiver.ask('vx-dres-getVerifyGoods', bill).takesCounts).toBe(true);
    receiver.ask('vx-inv-move-in-bill-receive', { id, byCount: 1 });

    const moved = stocks().map((shop, place) => shop.map((num, sku) => num - before[place][sku]));
    // The sender loses what the receiver gains. Negating 0 gives -0, which toEqual tells apart
    // from 0, hence the fallback.
    expect(moved).toEqual([come.map((num) => -num || 0), come]);
    const num = come[0] + come[1];
    // Builds the part of the message that names the differences: 9 for 10 gives -1, and 6 for 5
    // gives +1 with its sign. An empty string is falsy nowhere here, as equal SKUs return an empty
    // list and flatMap drops them.
    const differing = skus.flatMap((sku, index) => {
      const more = come[index] - [10, 5][index];
      return more ? `${skuTitle(sku as never, SESSION)} ${more > 0 ? '+' : ''}${more}` : [];
    });
    const content = `人民路店 → 万象城店：${num}件，原为15件（${differing.join('、')}）`;
    const more = differing.length ? [[content, id]] : [];
    expect(told()).toEqual(news.map((before) => [...before, ...more]));
  },
);
