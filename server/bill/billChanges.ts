/*
 * Compares a bill, or a count of goods, before and after a change and stores the differences as
 * one `billChange` record. Single fields go through `changesOf`, which pairs old and new values
 * under a label; pay ways and lines go through `compare`, which matches entries by key and sorts
 * them into added, removed and updated. An edit that changes none of the labelled fields stores
 * nothing. Callers hand over the old state themselves, so they must take it before it is
 * overwritten.
 */
import type { SaleFormLine, SaleFormPayWay } from '../../src/bill/saleForm';
import { type Bill, type BillKind, KINDS, type Line } from '../core/billKinds';
import type { Fields } from '../core/forms/form';
import type { Session } from '../core/people/session';
import { caption } from '../core/records/captions';
import { insert } from '../core/records/record';
import { tellSellers } from './tellSellers';

/** What lists of changes call the kinds of bills. */
const MODELS: Partial<Record<BillKind, string>> = {
  sale: 'sales_bill',
  purchase: 'pur_bill',
  order: 'sales_order_bill',
  purchaseOrder: 'pur_order_bill',
  recharge: 'recharge_bill',
};

export const CHANGE = { edit: 2, invalidate: 3 } as const;

/**
 * The keys decide what is compared: a field that is not listed, such as `expectDate`, leaves no
 * record when it alone changes.
 */
const HEAD = {
  proDate: '营业日期',
  totalMoney: '应收金额',
  favorMoney: '优惠金额',
  otherCost: '其他费用',
  totalNum: '数量',
  ownerId: '经手人',
  ownerIds: '店员',
  compId: '客户',
  priceType: '价格类型',
  rechargeMoney: '充值金额',
  giftsMoney: '赠送金',
  giftsScore: '赠送积分',
  rem: '备注',
};
const BOUGHT_HEAD = { ...HEAD, totalMoney: '应付金额', compId: '供应商' };
const GOODS = { tenantSpuId: '货品', colorId: '颜色', sizeId: '尺码' };
const LINE = { num: '数量', realPrice: '单价', money: '金额', rem: '备注' };
const PAYWAY = { accountId: '账户', money: '金额' };

/**
 * Empty, null, undefined and 0 count as the same, and so do 92 and '92', because forms and stored
 * records may differ in such details.
 */
const isSame = (a: unknown, b: unknown) => String(a || '') === String(b || '');

/** What a field held before or after a change, and how people read it. */
export interface Shown {
  val: unknown;
  caption: string;
}

export type Changes = Record<string, { label: string; ov?: Shown; nv?: Shown }>;

/**
 * Null and undefined become an empty string on both sides, and a value without a caption of its
 * own is shown as plain text, so 92 reads '92'.
 */
function shown(field: string, val: unknown, session: Session): Shown {
  // A bare 0 would not be read.
  const text = val === undefined || val === null ? '' : String(val);
  return { val: val ?? '', caption: caption(field, val, session) || text };
}

/** Old and new values of fields; a side that is missing means that the whole entry came or went. */
function changesOf<Field extends string>(
  labels: Record<Field, string>,
  old: Fields<NoInfer<Field>> | undefined,
  now: Fields<NoInfer<Field>> | undefined,
  session: Session,
): Changes {
  const fields = (Object.entries(labels) as [Field, string][]).filter(
    ([name]) => !old || !now || !isSame(old[name], now[name]),
  );
  // This filter matters when one side is missing: all fields got through the first one, and those
  // that are empty or 0 are dropped here.
  return Object.fromEntries(
    fields
      .filter(([name]) => old?.[name] || now?.[name])
      .map(([name, label]) => [
        name,
        {
          label,
          ...(old && { ov: shown(name, old[name], session) }),
          ...(now && { nv: shown(name, now[name], session) }),
        },
      ]),
  );
}

/**
 * Entries match by `keyOf` alone, so one whose key changes is listed as removed and added. Where
 * several share a key, the map holds the last of them. `labels` are the fields that may change,
 * `names` those that tell which entry it is.
 */
function compare<Field extends string, Name extends string, Entry extends Fields<Field | Name>>(
  old: Entry[],
  now: Entry[],
  keyOf: (entry: Entry) => unknown,
  labels: Record<Field, string>,
  names: Record<Name, string>,
  session: Session,
) {
  const former = new Map(old.map((entry) => [keyOf(entry), entry]));
  const current = new Map(now.map((entry) => [keyOf(entry), entry]));
  const all: Record<Field | Name, string> = { ...names, ...labels };
  return {
    adds: now
      .filter((entry) => !former.has(keyOf(entry)))
      .map((entry) => changesOf(all, undefined, entry, session)),
    dels: old
      .filter((entry) => !current.has(keyOf(entry)))
      .map((entry) => changesOf(all, entry, undefined, session)),
    updates: now.flatMap((entry) => {
      const before = former.get(keyOf(entry));
      const changes = before && changesOf(all, before, entry, session);
      // The changes are spread last, so a name that itself changed keeps its old value, while an
      // unchanged name has the new side only.
      if (!changes || !Object.keys(changes).length) return [];
      // Which line it is that changed.
      return [{ ...changesOf(names, undefined, entry, session), ...changes }];
    }),
  };
}

/**
 * The account falls back to the name and then to the type, so that the entry can be matched and
 * named without an account.
 */
const paywayNames = (payways: SaleFormPayWay[]) =>
  payways.map((way) => ({ ...way, accountId: way.accountId || way.name || way.typeId }));

interface State {
  bill: Bill;
  lines: Line[];
}

/** Notes who changed what of a bill. */
export function noteEdit(kind: BillKind, old: State, now: State, session: Session) {
  const model = MODELS[kind];
  // Kinds without a model, such as `income`, leave no record, and no seller is told either.
  if (!model) return;
  const isBought = KINDS[kind].party === 'sc_org_supp';
  const main = changesOf(isBought ? BOUGHT_HEAD : HEAD, old.bill, now.bill, session);
  const payways = compare(
    paywayNames(old.bill.form.payways),
    paywayNames(now.bill.form.payways),
    ({ typeId, accountId }) => `${typeId} ${accountId}`,
    { money: PAYWAY.money },
    { accountId: PAYWAY.accountId },
    session,
  );
  // Lines match by id, so other goods on the same line show as an update with old and new goods,
  // not as a line removed and another added.
  const details = compare(old.lines, now.lines, ({ id }) => id, LINE, GOODS, session);
  const lists = [payways, details].flatMap((part) => Object.values(part));
  if (!Object.keys(main).length && !lists.some(({ length }) => length)) return;
  const change = { model, modelId: now.bill.id, typeId: CHANGE.edit, main, payways, details };
  insert('billChange', change, session);
  if (kind === 'sale') tellSellers(old.bill, now.bill, session);
}

type Counted = Pick<SaleFormLine, 'tenantSpuId' | 'colorId' | 'sizeId' | 'num' | 'rem'>;

interface Count {
  deliver?: number;
  rem?: string;
  lines: Counted[];
}

/** Notes who changed what somebody had counted, and tells whether anything is another than before. */
export function noteCount(id: number, old: Count, now: Count, session: Session) {
  // Whoever counted goes under `ownerId`, to get the same label and caption as in bills.
  const head = ({ deliver, rem }: Count) => ({ ownerId: deliver, rem });
  const main = changesOf({ ownerId: HEAD.ownerId, rem: HEAD.rem }, head(old), head(now), session);
  // Counted lines are matched by goods, colour and size, as their type has no id.
  const keyOf = ({ tenantSpuId, colorId, sizeId }: Counted) =>
    [tenantSpuId, colorId, sizeId].join();
  const details = compare(
    old.lines,
    now.lines,
    keyOf,
    { num: LINE.num, rem: LINE.rem },
    GOODS,
    session,
  );
  // He counts on.
  if (old.deliver === session.userId) details.adds = [];
  // This comes after the additions were emptied, so a person who merely adds goods to his own
  // count gets false and no record. Changed or removed lines are still noted.
  if (![Object.keys(main), ...Object.values(details)].some(({ length }) => length)) return false;
  const change = { model: 'check_bill', modelId: id, typeId: CHANGE.edit, main, details };
  insert('billChange', change, session);
  return true;
}

/** Notes who took a bill out of force. */
export function noteCancellation(kind: BillKind, bill: Bill, session: Session) {
  const model = MODELS[kind];
  if (!model) return;
  // Shaped like the result of `changesOf`, but written by hand, since the step from 1 to -1 is the
  // same for each bill.
  const flag = {
    label: '状态',
    ov: { val: 1, caption: '有效' },
    nv: { val: -1, caption: '已作废' },
  };
  const change = { model, modelId: bill.id, typeId: CHANGE.invalidate, main: { flag } };
  insert('billChange', change, session);
}
