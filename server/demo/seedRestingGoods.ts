/*
 * Creates four styles that came 120 days ago and have since sold unevenly between two shops. The
 * styles are made without stock, each shop buys the same sizes, and then one sells the first half
 * of them and the other the second half. Both bills come from one builder and go through the API
 * with the shop's own session. For each style the purchase has to come before the sale, which
 * takes its pieces from it.
 */
import { PayTypes } from '../../src/bill/PayTypes';
import type { SaleFormLine } from '../../src/bill/saleForm';
import { callAs } from '../call';
import type { Session } from '../core/people/session';
import { sum } from '../core/records/amounts';
import { annotate, dateText, records } from '../core/records/record';
import type { Sku } from '../stock/openGoods';
import type { Unit } from './seedUnit';

const DAY_MS = 24 * 60 * 60 * 1000;
const dayOf = (daysAgo: number) => dateText(new Date(Date.now() - daysAgo * DAY_MS));

/** It came long enough ago to have been sold by now. */
const CAME = 120;
const PIECES = 3;

const STYLES = ['亚麻系带衬衫', '灯笼袖针织衫', '高腰直筒西裤', '立领夹棉外套'];

/**
 * Of each style one shop has sold the small sizes out and the other one the large ones, while the rest
 * lies there.
 */
export function seedRestingGoods({ session, shops }: Unit) {
  // The session is a parameter because the styles are created for the unit, while the bills belong
  // to one shop each.
  const send = (of: Session, apiKey: string, form: object) => {
    const reply = callAs(of, apiKey, form);
    if (reply.code !== 0) throw new Error(`${apiKey}: ${reply.msg}`);
    return reply.data;
  };
  // An existing ordinary style serves as the pattern for class, brand, season, colour and sizes,
  // so one must be there.
  const [like] = records('dres_style', { flag: 1, servFlag: 0, special: 0 }, session);
  const { classId, brandId, season } = like;
  const suppliers = records('sc_org_supp', { flag: 1 }, session);
  // One colour and at most four sizes are taken: sizeIds "1,2,3,4,5" becomes "1,2,3,4".
  const spec = {
    colorIds: String(like.colorIds).split(',').slice(0, 1).join(),
    sizeIds: String(like.sizeIds).split(',').slice(0, 4).join(),
  };
  // Prices rise by 40 from 199 to 319, and the styles alternate between the first two suppliers,
  // so two must be in use. Stock is empty because the pieces come with the purchase bills below.
  const spus = STYLES.map((name, index) => ({
    spuCommonDto: { name, code: `T${3001 + index}`, stdprice1: 199 + index * 40, purPrice: 80 },
    spuExtraDto: {
      ...spec,
      classId,
      brandId,
      season,
      orgSuppId: suppliers[index % 2].id,
      marketDate: dayOf(CAME),
    },
    stock: [],
  }));
  const { ids } = send(session, 'vx-dres-spu-createBatch', {
    hashKey: 'demo resting goods',
    spus,
    directInv: 1,
    isPublic: 1,
  });
  const styles = String(ids)
    .split(',')
    .map((id) => {
      const createdDate = `${dayOf(CAME)} 09:30:00`;
      // The annotated record is kept, since the loop below reads its sizes, colour, supplier and
      // prices.
      return annotate('dres_style', Number(id), { createdDate }, session);
    });

  for (const [place, { id: shopId }] of shops.slice(0, 2).entries()) {
    const own = { ...session, shopId };
    const [account] = records('account', { shopId, flag: 1, name: '现金' }, session);
    // Builds a fully paid bill: the total is summed from the lines, and one payment from the
    // shop's cash account covers it, leaving a balance of 0. Anything in main is spread last, such
    // as the supplier of a purchase.
    const bill = (daysAgo: number, details: SaleFormLine[], main: object = {}) => {
      const totalMoney = sum(details.map(({ money }) => money));
      const typeId = PayTypes[account.chanId as keyof typeof PayTypes];
      const payway = { typeId, accountId: account.id, money: totalMoney };
      // Purchases of different styles share shop and day and differ by style, while purchase and
      // sale of one style differ by day. Each bill thus has a key of its own.
      const hashKey = `demo resting ${shopId} ${daysAgo} ${details[0].tenantSpuId}`;
      return {
        isPend: 0,
        details,
        payways: [{ ...payway, payFlag: 1, tallyType: 1 }],
        fin: { balance: 0 },
        main: {
          hashKey,
          shopId,
          proDate: dayOf(daysAgo),
          createdDate: `${dayOf(daysAgo)} 15:20:00`,
          totalMoney,
          totalNum: sum(details.map(({ num }) => num)),
          ...main,
        },
      };
    };
    for (const [
      index,
      { id: tenantSpuId, suppId, purPrice, stdprice1, ...style },
    ] of styles.entries()) {
      const skus = String(style.sizeIds)
        .split(',')
        .map((sizeId) => ({
          tenantSpuId,
          colorId: Number(style.colorIds),
          sizeId: Number(sizeId),
        }));
      const line = (sku: Sku, price: number) => ({
        ...sku,
        num: PIECES,
        price,
        realPrice: price,
        money: price * PIECES,
      });
      const came = skus.map((sku) => line(sku, purPrice));
      send(own, 'vx-rofa-savePurchaseBill', bill(CAME, came, { compId: suppId }));
      // With four sizes, the first shop sells sizes 1 and 2 of the list and the second shop 3 and
      // 4. Three pieces of each came and three are sold, so those sizes reach zero and six pieces
      // of the others remain. An odd count is cut down by slice: of three sizes the first shop
      // sells one, the second two.
      const half = skus.length / 2;
      const sold = place ? skus.slice(half) : skus.slice(0, half);
      send(
        own,
        'vx-rofa-saveBill',
        bill(
          3 + index * 4,
          sold.map((sku) => line(sku, stdprice1)),
        ),
      );
    }
  }
}
