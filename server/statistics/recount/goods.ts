/*
 * Counts again, from single sold parts and moved pieces, what the pages about goods report, and
 * sets both side by side. Each exported function asks for reports, groups its own data by the key
 * that the report's rows carry, and merges the pairs into one result. The rankings and the
 * analysis start from what was sold on the day; stock figures start from all pieces that ever
 * moved, with open orders and transfers on the way added.
 */
import { plus } from '../../../src/core/numbers/DecimalMath';
import type { Bill, BillKind } from '../../core/billKinds';
import type { Form } from '../../core/people/session';
import type { Sku } from '../../stock/openGoods';
import { type Asked, report } from './asked';
import type { Part } from './sold';
import { grouped, shared, sumOf, type Told, told, toldByRow } from './sums';
import { profitOf } from './trade';

/**
 * The bill goes along with each part because shop, customer and sellers are read from it.
 */
type SoldPart = Part & { bill: Bill };

const partsOf = ({ sold }: Asked): SoldPart[] =>
  sold.flatMap(({ bill, parts }) => parts.map((part) => ({ ...part, bill })));

/**
 * Nothing is multiplied by num here, so money, cost and discount of a part must already stand for
 * all its pieces.
 */
const sumsOf = (parts: readonly Part[]) => ({
  money: sumOf(parts, ({ money }) => money),
  costMoney: sumOf(parts, ({ cost }) => cost),
  num: sumOf(parts, ({ num }) => num),
  totalFavorMoney: sumOf(parts, ({ discount }) => discount),
});

/**
 * Profit is worked out once from the sums of a group, not added up from the profits of its parts.
 */
const figuresOf = (parts: readonly Part[]) => {
  const sums = sumsOf(parts);
  return { ...sums, ...profitOf(sums.money, sums.costMoney) };
};

/**
 * A bill without any seller gets the key '0' and so still forms a group. The order counts: '7,9'
 * and '9,7' are two groups.
 */
export const ownersOf = ({ ownerIds, ownerId }: Bill) => String(ownerIds || ownerId || 0);

/** What several people sold together, shared to the cent. */
const partsOfSellers = (parts: SoldPart[]) =>
  [...grouped(parts, ({ bill }) => ownersOf(bill))].flatMap(([owners, own]) => {
    const people = owners.split(',').map(Number);
    const { money, costMoney, num, totalFavorMoney } = sumsOf(own);
    // The sums of the group are split with equal weights, not each part by itself, so rounding
    // happens once per group. The shares stand in the order of people.
    const [moneys, costs, nums, discounts] = [money, costMoney, num, totalFavorMoney].map((sum) =>
      shared(
        sum,
        people.map(() => 1),
      ),
    );
    // The first part only lends the remaining fields. Its bill and goods don't speak for the whole
    // group, so these parts are fit for grouping by seller and nothing else.
    return people.map((seller, place) => ({
      ...own[0],
      seller,
      money: moneys[place],
      cost: costs[place],
      num: nums[place],
      discount: discounts[place],
    }));
  });

/** Tells a property of the goods that were sold. */
function readingStyles({ papers }: Asked) {
  // Built once for each call of readingStyles, so looking up a part costs no new search. Goods
  // without a style give undefined as their key.
  const styles = new Map(papers.every('dres_style').map((style) => [style.id, style]));
  return (field: 'brandId' | 'classId' | 'suppId') => (part: Part) =>
    styles.get(part.tenantSpuId)?.[field];
}

/** The rankings by profit, each with all that was sold. */
export function rankings(asked: Asked): Told {
  const parts = partsOf(asked);
  const ofStyle = readingStyles(asked);
  // `name` completes the method, so 'ProfitBySku' asks vx-rofa-fetchProfitBySku. `field` is the
  // property of its rows that has to match what keyOf gives for a part.
  const by = <One extends Part>(
    name: string,
    field: string,
    all: One[],
    keyOf: (part: One) => unknown,
  ) => toldByRow(report(asked, `fetch${name}`).rows, field, all, keyOf, figuresOf);
  return {
    ...by('ProfitBySku', 'id', parts, ({ tenantSpuId }) => tenantSpuId),
    ...by('ShopProfitData', 'shopId', parts, ({ bill }) => bill.shopId),
    ...by('ProfitBySupp', 'suppId', parts, ofStyle('suppId')),
    ...by('ProfitByBrand', 'brandId', parts, ofStyle('brandId')),
    ...by('ProfitByBill', 'billId', parts, ({ bill }) => bill.id),
    ...by('ProfitByCust', 'compId', parts, ({ bill }) => bill.compId),
    ...by('ProfitBySeller', 'ownerId', partsOfSellers(parts), ({ seller }) => seller),
  };
}

/**
 * Rows can be nested to any depth; flattening them lets a class below another be matched like one
 * at the top.
 */
const withBranches = (rows: Form[]): Form[] =>
  rows.flatMap((row) => [row, ...withBranches(row.subRows ?? [])]);

/** What was sold of each goods, colour, size, brand, class and supplier. */
export function goodsAnalysis(asked: Asked): Told {
  const parts = partsOf(asked);
  const ofStyle = readingStyles(asked);
  // Stock comes from all movements up to now, not from those of the day. Goods that never moved
  // have 0.
  const lyingByStyle = grouped(asked.pieces, ({ tenantSpuId }) => tenantSpuId);
  const lying = (id: number) => sumOf(lyingByStyle.get(id) ?? [], ({ num }) => num);
  const salesOf = (own: readonly Part[]) => ({
    actualSalesMoney: sumOf(own, ({ money }) => money),
    actualSalesNum: sumOf(own, ({ num }) => num),
  });
  // typeId chooses what the report splits sales by, so it must fit the field and key passed with
  // it, as 1 does with colorId.
  const share = (typeId: number, field: string, keyOf: (part: Part) => unknown) => {
    const { rows } = report(asked, 'fetchMatPercentData', { typeId });
    return toldByRow(withBranches(rows), field, parts, keyOf, salesOf);
  };
  const table = report(asked, 'fetchMatStatisticsSalesData');
  const analysis = report(asked, 'fetchStatSpuStates');
  const skus = (analysis.rows as { skus: Sku[] }[]).flatMap((row) => row.skus);
  // Packs three ids into one number, as rows are matched by a single field: 12, 3 and 4 become
  // 120000300004. Keys stay distinct while colour and size ids are below 100,000, and exact while
  // goods ids are below about 900,000.
  const skuOf = ({ tenantSpuId, colorId, sizeId }: Sku) =>
    [tenantSpuId, colorId, sizeId].reduce((all, id) => all * 100_000 + id, 0);
  const { actualSalesMoney, actualSalesNum } = salesOf(parts);
  return {
    ...share(1, 'colorId', ({ colorId }) => colorId),
    ...share(2, 'sizeId', ({ sizeId }) => sizeId),
    ...share(3, 'brandId', ofStyle('brandId')),
    ...share(4, 'classId', ofStyle('classId')),
    ...share(5, 'suppId', ofStyle('suppId')),
    ...toldByRow(
      analysis.rows,
      'id',
      parts,
      ({ tenantSpuId }) => tenantSpuId,
      (own, id) => ({ ...salesOf(own), stockNum: lying(id) }),
    ),
    ...toldByRow(
      skus.map((sku) => ({ ...sku, sku: skuOf(sku) })),
      'sku',
      parts,
      skuOf,
      salesOf,
    ),
    ...told(analysis.sum, { actualSalesMoney, actualSalesNum }),
    ...toldByRow(
      table.rows,
      'id',
      parts,
      ({ tenantSpuId }) => tenantSpuId,
      (own, id) => {
        // This table has the same figures under other names, and the names must match its rows.
        const { actualSalesMoney: totalMoney, actualSalesNum: totalNum } = salesOf(own);
        return { totalMoney, totalNum, invNum: lying(id) };
      },
    ),
    ...told(table.sum, { totalMoney: actualSalesMoney, totalNum: actualSalesNum }),
  };
}

/** What lies in the shops of each goods, what is to come and to go, and what moved on the day. */
export function stock(asked: Asked): Told {
  const { at, shops, papers, pieces } = asked;
  const { day } = papers;
  // What is still open of orders: 10 ordered with 4 followed up leaves 6. The absolute value makes
  // followers count alike whichever sign they carry, and lines with nothing left drop out. A
  // missing doneFlag counts as 0.
  const left = (kind: BillKind) =>
    papers
      .inForce(kind)
      .filter(({ shopId, doneFlag }) => shops.includes(shopId) && [0, 1].includes(doneFlag ?? 0))
      .flatMap((order) => papers.linesOf(order))
      .map((line) => ({
        ...line,
        num: plus(line.num, -Math.abs(sumOf(papers.followersOf(line), ({ num }) => num))),
      }))
      .filter(({ num }) => num > 0);
  // Counted for the shop that is to receive the goods. Between businesses only the receiving
  // side's record is taken, so a transfer isn't counted twice.
  const onTheWay = papers
    .inForce('transfer')
    .filter(({ otherShopId }) => shops.includes(otherShopId))
    .concat(
      papers
        .inForce('chainTransfer')
        .filter(
          ({ side, inOutFlag, inShopId, receivedDate }) =>
            side === 'in' && inOutFlag === 1 && !receivedDate && shops.includes(inShopId),
        ),
    )
    .flatMap(({ billDetails }) => billDetails as (Sku & { commitNum: number })[])
    .map((line) => ({ ...line, num: line.commitNum }));
  const figures = {
    stockNum: pieces,
    puringNum: left('purchaseOrder'),
    orderNum: left('order'),
    movingNum: onTheWay,
  };
  // One flat list lets goods that are merely on order form a group too; `figure` remembers which
  // list a line came from.
  const all = Object.entries(figures).flatMap(([figure, lines]) =>
    lines.map(({ tenantSpuId, num }) => ({ tenantSpuId: Number(tenantSpuId), num, figure })),
  );
  // Goes through all four names, so a figure without lines is told as 0 instead of being left out.
  const sums = (own: typeof all) =>
    Object.fromEntries(
      Object.keys(figures).map((name) => [
        name,
        sumOf(
          own.filter(({ figure }) => figure === name),
          ({ num }) => num,
        ),
      ]),
    );
  // Both stock reports take a single shopId, so the recount fits them only when asked about one
  // shop.
  const list = at.ask('vx-inv-stat-spuInvNumList', { shopId: shops[0], flags: '0,1', pageSize: 0 });
  // Each movement counts by its own sign: 5 in and 3 out make inNum 5 and outNum 3, not a net 2.
  const moved = pieces.filter((one) => one.day === day);
  const form = { proDateGte: day, proDateLte: day, shopId: shops[0], pageSize: 0 };
  const flow = at.ask('vx-inv-stat-flowList', undefined, form);
  return {
    ...toldByRow(list.rows, 'id', all, ({ tenantSpuId }) => tenantSpuId, sums),
    ...told(list.sum, sums(all)),
    ...told(flow.sum, {
      inNum: sumOf(moved, ({ num }) => Math.max(0, num)),
      outNum: -sumOf(moved, ({ num }) => Math.min(0, num)),
    }),
  };
}
