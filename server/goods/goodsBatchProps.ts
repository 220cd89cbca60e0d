import { Features } from '../../src/core/rights/Features';
import { MATERIALS } from '../../src/goods/editor/goodsProperties';
import type { Fields } from '../core/forms/form';
import { need } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { amount } from '../core/records/amounts';
import { caption } from '../core/records/captions';
import { adjustGoods, change, type GoodsFields, goodsOfBatch, type Outcome } from './goodsAdjust';
import { changeWithPrices } from './goodsBatchPrices';
import { followingFields, mergedProps } from './saveStyle';
import { fieldOf, maySeeRow, rowOf, skuRecords } from './styleDetail';
import type { Style, StyleFields, StyleProp } from './styleFilter';
import { readField } from './styleForm';

const CHOSEN = [
  'suppId',
  'season',
  'execStdId',
  'safetyCatId',
  'gradeId',
  'inspecterId',
  'originId',
];
const TYPED = ['special', 'saleCycle', 'discount'];
const WARNINGS = ['spuInvWarning', 'skuInvWarning'];

const LARGEST_WARNING = 999_999.99;

/** "5,10": the bounds as they shall be; what isn't written stays, and 0 clears. */
function warningBounds(val: unknown) {
  const [lower = '', upper = ''] = String(val ?? '').split(',');
  const bounds = { lower: lower.trim(), upper: upper.trim() };
  if (!bounds.lower && !bounds.upper) refuse('请输入或清空库存预警');
  for (const bound of Object.values(bounds)) {
    if (bound && (amount(bound) < 0 || amount(bound) > LARGEST_WARNING)) refuse('库存预警不正确');
  }
  return bounds;
}

/** The new bounds of a record, or the reason why they don't fit to what it has. */
function boundsFor(
  record: GoodsFields,
  [lowerField, upperField]: readonly (keyof GoodsFields)[],
  { lower, upper }: ReturnType<typeof warningBounds>,
): GoodsFields | undefined {
  const after: GoodsFields = {};
  if (lower) after[lowerField] = amount(lower);
  if (upper) after[upperField] = amount(upper);
  const { [lowerField]: min, [upperField]: max } = { ...record, ...after };
  return Number(min) && Number(max) && Number(min) >= Number(max) ? undefined : after;
}

function adjustWarning(propName: string, val: unknown, session: Session) {
  const bounds = warningBounds(val);
  return (style: Style): Outcome => {
    const isBySku = propName === 'skuInvWarning';
    const kind = isBySku ? 'dres_style_detail' : 'dres_style';
    const fields = isBySku
      ? (['invWarningLower', 'invWarningUpper'] as const)
      : (['invWarnMin', 'invWarnMax'] as const);
    const records = isBySku
      ? skuRecords('dres_style_detail', style.id).filter(({ flag }) => flag === 1)
      : [style];
    const wanted = records.map((record) => boundsFor(record, fields, bounds));
    if (wanted.includes(undefined)) return { cause: '预警下限必须小于上限' };
    const changes = records.map((record, at) =>
      change(kind, record, wanted[at] as GoodsFields, session),
    );
    return { changes, originValue: String(val) };
  };
}

/** What a style has of a property, in words. */
function wordsOf(propName: string, style: Style, session: Session) {
  const typeId = MATERIALS[propName];
  if (typeId) {
    const props: StyleProp[] = style.spuProps ?? [];
    const codes = props.filter((prop) => Number(prop.propTypeId) === typeId);
    return caption(propName, codes.map(({ propId }) => propId).join(), session);
  }
  if (propName === 'special') return Number(style.special) ? '是' : '否';
  if (TYPED.includes(propName)) return String(style[fieldOf(propName)] ?? '');
  return caption(propName, style[fieldOf(propName)], session);
}

function fieldsFor(propName: string, val: unknown, style: Style, session: Session): StyleFields {
  const typeId = MATERIALS[propName];
  if (typeId) {
    const given = [{ propTypeId: typeId, propId: Number(val) || 0 }];
    return { spuProps: mergedProps(style.spuProps, given) };
  }
  const changed: StyleFields = { [propName]: readField(rowOf(propName), val, session) };
  return { ...changed, ...followingFields(changed, style) };
}

/** Gives many goods the same value of one property. */
export function adjustProperty(
  { spuRange, propName, val }: Fields<'spuRange' | 'propName' | 'val'>,
  session: Session,
) {
  const name = String(propName ?? '');
  if (![...CHOSEN, ...TYPED, ...Object.keys(MATERIALS), ...WARNINGS].includes(name)) {
    refuse('不能批量修改此属性');
  }
  // Empty would mean the whole price or an endless sale for everything; 0 days say so.
  const lacksValue =
    (name === 'discount' && !(Number(val) > 0)) || (name === 'saleCycle' && !String(val ?? ''));
  if (lacksValue) refuse('请输入要修改的值');
  if (!maySeeRow(rowOf(name), session)) refuse('您当前暂无该权限');
  if (name === 'suppId') need(Features.provider.update, session);

  // Thousands of goods have a few values among them.
  const known = new Map<string, string>();
  function words(style: Style) {
    const value = JSON.stringify(MATERIALS[name] ? style.spuProps : style[fieldOf(name)]) ?? '';
    const text = known.get(value) ?? wordsOf(name, style, session);
    known.set(value, text);
    return text;
  }

  function adjust(style: Style): Outcome {
    const after = fieldsFor(name, val, style, session);
    const oldValue = words(style);
    const newValue = words({ ...style, ...after });
    const changes = changeWithPrices(style, after, session);
    if (name === 'discount' && style.priceBySku) {
      for (const sku of skuRecords('dres_shop_sku', style.id)) {
        changes.push(change('dres_shop_sku', sku, after, session));
      }
    }
    return { changes, oldValue, newValue };
  }

  const batch = { propName: name, val: String(val ?? ''), jobType: 'batchUpdateSpuProp' as const };
  return adjustGoods(
    goodsOfBatch(spuRange, session),
    batch,
    WARNINGS.includes(name) ? adjustWarning(name, val, session) : adjust,
    session,
  );
}
