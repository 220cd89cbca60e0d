import { Features } from '../../../src/core/rights/Features';
import { PRICE_FIELDS } from '../../../src/goods/editor/GoodsDetail';
import type { Fields, Paged } from '../../core/forms/form';
import type { HandlerOf, Handlers } from '../../core/forms/handlers';
import { allow, anyOf } from '../../core/people/rights';
import { type Handler, refuse, type Session } from '../../core/people/session';
import { caption, withCaptions } from '../../core/records/captions';
import { once } from '../../core/records/once';
import {
  type Condition,
  get,
  idsIn,
  listRecords,
  pageOf,
  type Rec,
} from '../../core/records/record';
import { say } from '../../core/texts/say';
import { type AdjustedStyle, adjustedStyles, goodsOfBatch, revokeAdjustment } from '../goodsAdjust';
import { adjustPrices, countOtherPrices, wayCaption, withoutRates } from '../goodsBatchPrices';
import { adjustProperty } from '../goodsBatchProps';
import { type GoodsState, setGoodsState } from '../goodsBatchState';
import { namedStyles } from '../namedStyles';
import { maySeeRow, rowOf } from '../styleDetail';
import { allStyles } from '../styleFilter';
import { isKnownIn } from '../styleShops';
import { styleOf } from '../styles';

const { batchEnable, batchDel, batchOperate, batchAdjustPrice } = Features.goods;

/** What was done is shown to those who may do such things. */
export const anyBatch = anyOf([batchEnable, batchDel, batchOperate, batchAdjustPrice]);

const setState = (state: GoodsState): Handler =>
  once(({ spuRange }, session) => setGoodsState(goodsOfBatch(spuRange, session), state, session));

/** Brings back goods that a batch stopped or deleted. */
const restore: HandlerOf<'vx-dres-spu-restoreInBatch'> = once((form, session) => {
  const ids = new Set(idsIn({ ids: form.tenantSpuIds }));
  const styles = [...allStyles(session).values()].filter(
    (style) => ids.has(style.id) && isKnownIn(style, session.shopId),
  );
  return styles.length ? setGoodsState(styles, 1, session) : refuse('请选择需要恢复的货品');
});

const restoreRight = anyOf([batchDel, batchEnable]);

/** Batches that concerned one of the styles. */
const concerning = (spuIds: unknown, { unitId }: Session): Condition[] =>
  spuIds
    ? [
        [
          `json_extract(data, '$.rowsId') IN (
             SELECT done.id FROM rec done, json_each(done.data, '$.rows') style
             WHERE done.kind = 'goodsAdjustRows' AND done.unitId = ?
             AND json_extract(style.value, '$.tenantSpuId') IN (SELECT value FROM json_each(?)))`,
          unitId,
          JSON.stringify(idsIn({ ids: spuIds })),
        ],
      ]
    : [];

const listAdjustments =
  (only: Partial<Rec<'goodsAdjust'>> = {}): Handler =>
  (form, session) =>
    listRecords('goodsAdjust', { ...form, shopId: session.shopId }, session, {
      ignore: ['propNames', 'createdDateStart', 'createdDateEnd', 'spuIds', 'type'],
      optional: ['propName', 'val', 'propNameIn'],
      where: ({ propNames, createdDateStart, createdDateEnd, flag = 1 }) => ({
        flag,
        ...(propNames ? { propNameIn: propNames } : {}),
        createdDateGte: createdDateStart,
        createdDateLte: createdDateEnd,
        ...only,
      }),
      conditions: () => concerning(form.spuIds, session),
      each: withoutRates,
    });

const revoke = (isOf: (propName: string) => boolean): Handler =>
  once(({ id }, session) => {
    const adjustment = get('goodsAdjust', id, session);
    if (!isOf(adjustment.propName)) refuse('该记录不能撤销');
    if (adjustment.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
    return { val: adjustment.id, ...revokeAdjustment(adjustment, session) };
  });

/** What the shop calls a price. */
const priceName = (field: string, session: Session) =>
  field === 'purPrice' ? '采购价' : caption('priceType', field.replace('stdprice', ''), session);

/** What the prices of a style were and are; only those that the person may see. */
function changedPrices({ changes }: Pick<AdjustedStyle, 'changes'>, session: Session) {
  const [style] = changes.slice(-1);
  if (!style) return [];
  return PRICE_FIELDS.filter((field) => field in style.after && maySeeRow(field, session)).map(
    (field) => ({
      label: priceName(field, session),
      ov: style.before[field],
      nv: style.after[field],
    }),
  );
}

/** The goods of a batch, each with what was done to it. */
const details =
  (isPrice: boolean): Handler<Fields<'id' | 'shopId' | 'execFlag' | 'searchToken'> & Paged> =>
  (form, session) => {
    const adjustment = get('goodsAdjust', form.id, session);
    if ((adjustment.propName === 'price') !== isPrice) refuse('数据不存在或已被删除');
    if (adjustment.shopId !== session.shopId) refuse('请切换到对应门店后再操作');
    // Old and new values are names, such as those of suppliers.
    if (!maySeeRow(rowOf(adjustment.propName), session)) refuse('您当前暂无该权限');
    const wantedShop = Number(form.shopId) || 0;
    // A price is the same in all shops that have the goods.
    const isInShop = (id: number) =>
      !(wantedShop > 0) || isKnownIn(styleOf(id, session) ?? {}, wantedShop);
    const wantedFlag = Number(form.execFlag) || 0;
    const { nameOf, isFound } = namedStyles(form, session);
    const found = adjustedStyles(adjustment, session).filter(
      ({ tenantSpuId, execFlag }) =>
        isInShop(tenantSpuId) && (!wantedFlag || execFlag === wantedFlag) && isFound(tenantSpuId),
    );
    const rows = pageOf(found, form).map(({ changes, ...row }) => ({
      ...row,
      ...nameOf(row.tenantSpuId),
      execFailedCause: say(row.execFailedCause),
      id: row.tenantSpuId,
      shopId: adjustment.shopId,
      ...(isPrice && { changedDataProps: changedPrices({ changes }, session) }),
    }));
    const [{ vxCaption }] = withCaptions([adjustment], session);
    const { rowsId, propName, ...head } = withoutRates(adjustment, session);
    const own = isPrice
      ? Object.fromEntries(Object.entries(head).filter(([name]) => maySeeRow(name, session)))
      : head;
    return {
      ...own,
      vxCaption: { ...vxCaption, ...(isPrice && { typeid: wayCaption(adjustment.typeid) }) },
      details: withCaptions(rows, session),
      sum: { total: found.length },
    };
  };

export default {
  'vx-dres-spu-enableByWhere': allow(batchEnable, setState(1)),
  'vx-dres-spu-disableByWhere': allow(batchEnable, setState(0)),
  'vx-dres-spu-deleteInBatch': allow(batchDel, setState(-1)),
  'vx-dres-spu-restoreInBatch': allow(restoreRight, restore),
  'vx-dres-branchSpu-updatePropByWhere': allow(batchOperate, once(adjustProperty)),
  'vx-dres-spu-adjustPriceInBatch-saveByWhere': allow(batchAdjustPrice, once(adjustPrices)),
  'vx-dres-spu-adjustPriceInBatch-countOthers': countOtherPrices,
  'vx-dres-spu-propAdjust-list': allow(anyBatch, listAdjustments()),
  'vx-dres-spu-propAdjust-revoke': allow(
    batchOperate,
    revoke((propName) => !['price', 'flag'].includes(propName)),
  ),
  'vx-dres-spu-adjustPriceInBatch-list2': allow(anyBatch, listAdjustments({ propName: 'price' })),
  'vx-dres-spu-adjustPriceInBatch-revoke': allow(
    batchAdjustPrice,
    revoke((propName) => propName === 'price'),
  ),
  'vx-dres-goodsPriceBatchModifyDetails': allow(anyBatch, details(true)),
  'vx-dres-goodsPropAdjustBatchModifyDetails': allow(anyBatch, details(false)),
} satisfies Handlers;
