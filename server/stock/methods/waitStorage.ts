/*
 * Answers which purchase order lines of the session's shop are still open, grouped by supplier,
 * then style, then colour and size. One query yields the open sums, and the search, sorting,
 * grouping and paging all happen in memory on its rows. The same rows feed the page, the count of
 * groups and the grand total, so these agree with each other. Whoever may not see suppliers gets a
 * single group without a name.
 */
import { Features } from '../../../src/core/rights/Features';
import { Generals } from '../../../src/core/rights/Generals';
import { searchFor } from '../../../src/core/texts/searchable';
import type { Fields, Paged } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { maySee, need } from '../../core/people/rights';
import type { Handler } from '../../core/people/session';
import { caption, withCaptions } from '../../core/records/captions';
import { rows } from '../../core/records/db';
import { pageOf, roundMoney } from '../../core/records/record';
import { styleOf } from '../../goods/styles';
import { ORDER } from '../../orders/deliveries';
import type { Sku } from '../openGoods';

/**
 * One row for each supplier, style, colour and size. Lines that have come in full are left out of
 * both sums: of an order line for 10 with 4 come and one for 5 with 5 come, totalNum is 10 and
 * unDeliverNum 6.
 */
interface Ordered extends Sku {
  compId: number;
  totalNum: number;
  unDeliverNum: number;
}

/** The shop's orders that somebody still waits for, less what has come of them. */
const ORDERED = `
  SELECT compId, tenantSpuId, colorId, sizeId, sum(num) totalNum, sum(num - done) unDeliverNum
  FROM (
    SELECT line.*, min(line.num, abs(ifnull((SELECT sum(num) FROM line came
      WHERE came.relId = line.id AND came.relId > 0 AND came.flag = 1), 0))) done
    FROM line JOIN rec ON rec.id = line.bill
    WHERE line.kind = 'purchaseOrder' AND line.flag = 1 AND line.unitId = ? AND line.shopId = ?
    AND rec.flag = 1 AND ifnull(json_extract(rec.data, '$.doneFlag'), 0) < ?
  ) WHERE done < num GROUP BY compId, tenantSpuId, colorId, sizeId`;

const sumOf = (lines: Ordered[], field: 'totalNum' | 'unDeliverNum') =>
  roundMoney(lines.reduce((sum, line) => sum + line[field], 0));

const sums = (lines: Ordered[]) => ({
  totalNum: sumOf(lines, 'totalNum'),
  unDeliverNum: sumOf(lines, 'unDeliverNum'),
});

/**
 * Groups stand in the order in which their keys first appear, and none is empty, so the caller may
 * read lines[0].
 */
function groupBy<Key>(lines: Ordered[], keyOf: (line: Ordered) => Key) {
  const groups = new Map<Key, Ordered[]>();
  for (const line of lines) {
    const known = groups.get(keyOf(line));
    if (known) known.push(line);
    else groups.set(keyOf(line), [line]);
  }
  return [...groups];
}

/** What was ordered and hasn't come, by supplier and style. */
const waitingGoods: Handler<Fields<'searchToken' | 'orderBy'> & Paged> = (form, session) => {
  need(Features.purchase.query, session);
  const seesSuppliers = maySee(Generals.provider, session);
  // Search uses this caption too, so without the right a supplier's name neither shows nor finds
  // anything.
  const supplierOf = ({ compId }: Ordered) =>
    seesSuppliers ? caption('suppId', compId, session) : '';
  const says = searchFor(form.searchToken);
  const isFound = (line: Ordered) => {
    const { code = '', name = '' } = styleOf(line.tenantSpuId, session) ?? {};
    return says(supplierOf(line), code, name);
  };
  const found = rows<Ordered>(ORDERED, session.unitId, session.shopId, ORDER.complete).filter(
    isFound,
  );
  // The text is split into field and direction, as in "totalNum asc". An unknown field falls back
  // to unDeliverNum, and whatever isn't "asc" sorts downwards.
  const [field, direction] = String(form.orderBy || 'unDeliverNum desc').split(' ');
  const by = field === 'totalNum' ? 'totalNum' : 'unDeliverNum';
  const sign = direction === 'asc' ? 1 : -1;
  const sorted = <Row extends Record<typeof by, number>>(list: Row[]) =>
    list.sort((a, b) => sign * (a[by] - b[by]));
  // Without the supplier right all lines share the key 0, so not even the number of suppliers
  // shows.
  const groups = sorted(
    groupBy(found, (line) => (seesSuppliers ? line.compId : 0)).map(([id, lines]) => ({
      id,
      provider: supplierOf(lines[0]),
      ...sums(lines),
      lines,
    })),
  );
  // A page counts groups, not goods, and details are built just for the groups on it.
  return {
    rows: pageOf(groups, form).map(({ lines, ...group }) => ({
      ...group,
      details: sorted(
        groupBy(lines, ({ tenantSpuId }) => tenantSpuId).map(([tenantSpuId, own]) => {
          const { code = '', name = '', docId = '' } = styleOf(tenantSpuId, session) ?? {};
          // The fields are picked one by one because nums still holds compId, which would
          // otherwise go out with the answer.
          const skus = withCaptions(
            own.map(({ colorId, sizeId, ...nums }) => ({
              colorId,
              sizeId,
              totalNum: nums.totalNum,
              unDeliverNum: nums.unDeliverNum,
            })),
            session,
          );
          return { tenantSpuId, code, name, docId, ...sums(own), skus };
        }),
      ),
    })),
    total: groups.length,
    sum: sums(found),
  };
};

export default {
  'vx-rofa-waitStorageGoods': waitingGoods,
} satisfies Handlers;
