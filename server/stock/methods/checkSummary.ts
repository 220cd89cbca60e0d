/*
 * Answers what a plan's counts come to against the stock, as a paged summary by style with its
 * SKUs or as a table to download. Both ways find the plan with seenPlan, choose which goods to
 * show, and shape each SKU with skuRow. Whether the session may see stock is asked once per
 * request and then decides on all columns and sums that would reveal it.
 */
import { Generals } from '../../../src/core/rights/Generals';
import { saveTable } from '../../core/documents/files';
import type { Fields } from '../../core/forms/form';
import type { Handlers } from '../../core/forms/handlers';
import { allow, maySee } from '../../core/people/rights';
import { type Handler, refuse } from '../../core/people/session';
import { caption, withCaptions } from '../../core/records/captions';
import { roundMoney } from '../../core/records/record';
import { say } from '../../core/texts/say';
import {
  type CheckedSku,
  checkedSkus,
  checkedStyles,
  hidesStock,
  isShown,
  PLAN,
  type Shown,
} from '../checks';
import { describeStyle, reading, seenPlan } from '../seenPlans';

/**
 * The stock is worked back from the difference: 8 counted with a diffNum of -2 gives 10.
 */
const skuRow = ({ num, diffNum, ...sku }: CheckedSku, isHidden: boolean) => ({
  colorId: sku.colorId,
  sizeId: sku.sizeId,
  isCounted: sku.isCounted,
  commitNum: num,
  ...(!isHidden && { stockNum: roundMoney(num - diffNum), diffNum }),
});

/**
 * With only given, the view is fixed and the form's loadType is ignored. Otherwise an unknown
 * loadType falls back to all goods.
 */
const summary =
  (only?: Shown): Handler =>
  (form, session) => {
    const plan = seenPlan(form, session);
    const shown = only ?? (isShown(form.loadType) ? form.loadType : 'all');
    const isHidden = hidesStock(session);
    if (isHidden && shown === 'diff') refuse('您当前暂无该权限');
    const found = checkedStyles(plan, form, shown, session);
    const { totalNum, profitNum, lossNum, unCheckNum } = found.sum;
    // Without the right to purchase prices worth() isn't called, and no sum of money gets into the
    // answer.
    const { unCheckMoney, ...worth } = maySee(Generals.purprice, session) ? found.worth() : {};
    // What is still uncounted matters only while the plan is open. A count of 0 is falsy and
    // leaves both fields out.
    const isAwaited = plan.flag === PLAN.open && unCheckNum;
    const list = found.rows.map(({ tenantSpuId, num, diffNum, skus }) => ({
      ...describeStyle(tenantSpuId, session),
      commitNum: roundMoney(num),
      ...(!isHidden && { stockNum: roundMoney(num - diffNum), diffNum: roundMoney(diffNum) }),
      details: withCaptions(
        skus.map((sku) => skuRow(sku, isHidden)),
        session,
      ),
    }));
    return {
      rows: withCaptions(list, session),
      total: found.total,
      sum: {
        totalNum,
        ...(!isHidden && {
          profitNum,
          lossNum,
          ...worth,
          ...(isAwaited && { unCheckNum, unCheckMoney }),
        }),
      },
    };
  };

const STOCK_COLUMNS = [
  { field: 'stockNum', title: '库存' },
  { field: 'diffNum', title: '盈亏' },
];

const exportSummary: Handler<Fields<'planId' | 'id' | 'loadType'>> = (form, session) => {
  const plan = seenPlan(form, session);
  const isHidden = hidesStock(session);
  // Who may not see stock gets the full table here, where the summary refuses the view of
  // differences.
  const shown = isShown(form.loadType) && !isHidden ? form.loadType : 'all';
  // In the rows commitNum has to follow the spread of skuRow, whose number it overrides, so that
  // goods nobody counted carry a word instead of a number.
  const table = {
    title: `盘点汇总${plan.billNo}`,
    columns: [
      { field: 'dresCode', title: '款号' },
      { field: 'dresName', title: '品名' },
      { field: 'color', title: '颜色' },
      { field: 'size', title: '尺码' },
      { field: 'commitNum', title: '盘点数' },
      ...(isHidden ? [] : STOCK_COLUMNS),
    ],
    rows: checkedSkus(plan, shown, session).map((sku) => ({
      ...describeStyle(sku.tenantSpuId, session),
      ...skuRow(sku, isHidden),
      color: caption('colorId', sku.colorId, session),
      size: caption('sizeId', sku.sizeId, session),
      commitNum: sku.isCounted ? sku.num : say('未盘'),
    })),
  };
  return { val: saveTable(table, session) };
};

export default {
  'vx-rofa-fetchCheckPlanPL': allow(reading, summary()),
  'vx-rofa-fetchUnCheckGoods': allow(reading, summary('unCheck')),
  'vx-rofa-exportBillForSkuListByPlanId': allow(reading, exportSummary),
} satisfies Handlers;
