import { Features } from '../../src/core/rights/Features';
import {
  type GoodsDetail,
  PRICE_FIELDS,
  type Prices,
  type SkuStock,
} from '../../src/goods/editor/GoodsDetail';
import { CHOSEN, COMMON, SWITCHES, TYPED } from '../../src/goods/editor/goodsProperties';
import { GoodsEditItemPermissionObj } from '../../src/goods/editor/goodsRights';
import { areSaleDays } from '../../src/goods/saleDays';
import type { Common, Fields } from '../core/forms/form';
import { toPrice } from '../core/params';
import { may, need } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { type PriceSource, pricesAfter } from './goodsPrices';
import { fieldOf, maySeeRow } from './styleDetail';
import type { Style, StyleFields } from './styleFilter';

type Read = (given: unknown, session: Session) => unknown;

const text: Read = (given) => String(given ?? '').trim();
const code: Read = (given) => Math.max(0, Number(given) || 0);
const number: Read = (given) => amount(given || 0);
/** No colour or size twice. */
const codeList: Read = (given) =>
  [
    ...new Set(
      String(given ?? '')
        .trim()
        .split(','),
    ),
  ].join();
const onOrOff: Read = (given) => (given === true || Number(given) === 1 ? 1 : 0);
/** The share of the price that remains. Who empties it wants the whole price, not none. */
const share: Read = (given) => {
  const read = given === '' || given == null ? 1 : amount(given);
  return read < 0 || read > 1 ? refuse('折扣不正确') : read;
};
const saleDays: Read = (given) => {
  const read = amount(given || 0);
  return areSaleDays(read) ? read : refuse('销售天数须在0到365之间');
};
const day: Read = (given) => String(given ?? '').slice(0, 10);

const price: Read = (given, session) => {
  const read = toPrice(amount(given || 0), session);
  return read < 0 ? refuse('价格不能小于0') : read;
};

const entries = (names: readonly string[], read: Read) => names.map((name) => [name, read]);

/** Whatever a form may say about a style, and how it is read. */
const FIELDS: Record<string, Read> = {
  ...Object.fromEntries(entries([...COMMON, ...TYPED], text)),
  ...Object.fromEntries(entries(CHOSEN, code)),
  ...Object.fromEntries(entries([...PRICE_FIELDS, 'tagPrice'], price)),
  ...Object.fromEntries(entries(SWITCHES, onOrOff)),
  ...Object.fromEntries(entries(['invWarnMin', 'invWarnMax'], number)),
  saleCycle: saleDays,
  discount: share,
  ...Object.fromEntries(entries(['marketDate', 'arrivalTime'], day)),
  ...Object.fromEntries(entries(['servFlag', 'servClass', 'spuGroups'], code)),
  ...Object.fromEntries(entries(['colorIds', 'sizeIds'], codeList)),
  docId: text,
  ...Object.fromEntries(entries(['videoId', 'videoUrl', 'coverUrl'], text)),
};
// It follows from two others.
delete FIELDS.saleEndDate;

/** A value as the style keeps it, or a refusal. */
export const readField = (name: string, given: unknown, session: Session) =>
  (FIELDS[name] ?? refuse('不能修改此属性'))(given, session);

const ROWS: Record<string, string> = {
  sizeIds: 'colorIds',
  videoId: 'video',
  videoUrl: 'video',
  coverUrl: 'video',
};

const isBlank = (given: unknown) => !given || given === '0';

const isSame = (a: unknown, b: unknown) => (isBlank(a) && isBlank(b)) || String(a) === String(b);

/** Refuses a change that the person may not make; new goods are entered with all that one sees. */
export function checkChange(row: string, isNew: boolean, session: Session) {
  if (!maySeeRow(row, session)) refuse('您当前暂无该权限');
  const right = GoodsEditItemPermissionObj[row];
  if (right && !isNew) need(right, session);
}

/**
 * Prices that the person may not type follow all the same from those that he changes, and from the supplier,
 * the brand or the class.
 */
export function ruledPrices(changed: PriceSource, old: PriceSource, session: Session): Prices {
  const mayType = (field: string) =>
    maySeeRow(field, session) && may(GoodsEditItemPermissionObj[field], session);
  return Object.fromEntries(
    Object.entries(pricesAfter(changed, old, session)).filter(([field]) => !mayType(field)),
  );
}

/** A style as the editor of goods sends it, or a part of it. */
export type StyleForm = Partial<Omit<GoodsDetail, 'spuCommonDto' | 'spuExtraDto'>> & {
  spuCommonDto?: Partial<GoodsDetail['spuCommonDto']>;
  spuExtraDto?: Partial<GoodsDetail['spuExtraDto']>;
  stock?: SkuStock[];
  confirmDeleteHasStockSpec?: boolean;
  /** The cost is that of a newer delivery: what was sold before it keeps its own. */
  isDeliveryCost?: boolean;
} & Fields<'id' | 'directInv'> &
  Common;

/** The fields of the form that differ from what is known of the style. */
export function changedFields(
  form: StyleForm,
  old: Style | undefined,
  isNew: boolean,
  session: Session,
): StyleFields {
  const [purchase] = form.purprices ?? [];
  const given: Record<string, unknown> = {
    ...form.spuExtraDto,
    ...(purchase && { purPrice: purchase.purPrice }),
    ...form.spuCommonDto,
  };
  const changed: StyleFields = {};
  for (const [name, read] of Object.entries(FIELDS)) {
    const known = old?.[fieldOf(name)];
    // What is there already stays, whatever may be entered by now.
    if (!(name in given) || (old && String(given[name]) === String(known))) continue;
    const value = read(given[name], session);
    if (isSame(value, known)) continue;
    checkChange(ROWS[name] ?? name, isNew, session);
    // Purchases that find their suppliers by the goods would be owed to another one.
    if (name === 'orgSuppId' && old?.suppId && !isNew) need(Features.provider.update, session);
    changed[fieldOf(name)] = value;
  }
  return old && !isNew ? { ...changed, ...ruledPrices(changed, old, session) } : changed;
}
