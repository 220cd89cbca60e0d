import dayjs from 'dayjs';
import { Features } from '../../src/core/rights/Features';
import { DictType } from '../../src/db/DictType';
import type { SkuId } from '../../src/goods/editor/GoodsDetail';
import { skuKey } from '../../src/goods/editor/skuKey';
import { need } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { initials } from '../core/places/pinyin';
import { amount } from '../core/records/amounts';
import { nextBillNo } from '../core/records/nextBillNo';
import { isOwnSave, wasMadeBy } from '../core/records/once';
import { dateText, find, freeId, insert, type Rec, update } from '../core/records/record';
import { correctPieces, uniform } from './correctPieces';
import { isDeleted, restoreDeleted } from './deletedGoods';
import { derivedPrices } from './goodsPrices';
import { makeSkusNow } from './newSkus';
import { type StyleStock, stockKeeper } from './stockKeeper';
import { skuRecords } from './styleDetail';
import { allStyles, type StyleFields, type StyleProp } from './styleFilter';
import { changedFields, type StyleForm } from './styleForm';
import { isKnownIn, shareStyle, shopsOfGroup } from './styleShops';
import { checkSkus, saveDetails, saveSkuPrices, skusOf } from './styleSkus';
import { tellCosts } from './tellCosts';

/** What a new style is before anybody says more about it. */
const BLANK = {
  code: '',
  name: '',
  colorIds: '',
  sizeIds: '',
  classId: 0,
  brandId: 0,
  suppId: 0,
  unit: 0,
  barCode: '',
  gbCode: '',
  season: 0,
  marketDate: '',
  docId: '',
  rem: '',
  purPrice: 0,
  stdprice1: 0,
  stdprice2: 0,
  stdprice3: 0,
  stdprice4: 0,
  stdprice5: 0,
  special: 0,
  discount: 1,
  servFlag: 0,
  servClass: 0,
  priceBySku: 0,
  isPublic: 0,
};

const withCode = (code: string, session: Session) =>
  allStyles(session)
    .withCode(code)
    .find(({ flag }) => flag >= 0)?.id;

function newCode(session: Session): string {
  const code = nextBillNo('', dateText(), session);
  return withCode(code, session) ? newCode(session) : code;
}

function checkCode(code: string, id: number | undefined, session: Session) {
  const other = withCode(code, session);
  if (other && other !== id) refuse(`款号${code}已存在`);
}

/** Fields that follow from others. */
export function followingFields(changed: StyleFields, style: StyleFields) {
  const follows: StyleFields = {};
  if (changed.name) follows.codepy = initials(changed.name);
  if ('marketDate' in changed) follows.year = String(changed.marketDate).slice(0, 4);
  if ('marketDate' in changed || 'saleCycle' in changed) {
    const { marketDate, saleCycle } = { ...style, ...changed };
    const isLimited = Number(saleCycle) > 0 && marketDate;
    const end = isLimited && dayjs(String(marketDate)).add(Number(saleCycle), 'day');
    follows.saleEndDate = end ? `${end.format('YYYY-MM-DD')} 00:00:00` : '';
  }
  return follows;
}

function addStyle(form: StyleForm, changed: StyleFields, session: Session) {
  if (!changed.name) refuse('请输入货品名称');
  const code = changed.code || newCode(session);
  checkCode(code, undefined, session);
  // A group of goods belongs to some shops only, which get them below.
  const isForAll = changed.isPublic === 1 && !changed.spuGroups;
  const fields = {
    ...BLANK,
    ...derivedPrices(changed, session),
    marketDate: dateText(),
    year: dateText().slice(0, 4),
    ...changed,
    ...followingFields(changed, { marketDate: dateText() }),
    code,
    spuProps: form.spuProps ?? [],
    firstKey: form.hashKey,
    inShops: isForAll ? '' : String(session.shopId),
  };
  if (!fields.colorIds) {
    fields.colorIds = uniform(DictType.color, 'js', session);
    fields.sizeIds ||= uniform(DictType.size, 'jm', session);
  }
  const id = freeId();
  return insert('dres_style', { ...fields, id, tenantSpuId: id }, session);
}

function changeStyle(
  old: Rec<'dres_style'>,
  form: StyleForm,
  changed: StyleFields,
  session: Session,
) {
  if (changed.name === '') refuse('请输入货品名称');
  // What is bought or sold meanwhile would never be in stock.
  if ('servFlag' in changed) refuse('货品和服务不能互相转换');
  if (changed.code) checkCode(changed.code, old.id, session);
  // A style has always some code.
  if (changed.code === '') delete changed.code;
  // What other shops sell already can't be taken from them.
  if (old.isPublic) delete changed.isPublic;
  const spuProps = form.spuProps && { spuProps: mergedProps(old.spuProps, form.spuProps) };
  const fields = { ...changed, ...followingFields(changed, old), ...spuProps };
  return update('dres_style', old.id, fields, session);
}

/** The kinds of material that the form names replace the former ones; the others stay. */
export function mergedProps(old: StyleProp[] = [], given: StyleProp[] = []) {
  const named = new Set(given.map(({ propTypeId }) => Number(propTypeId)));
  return [
    ...old.filter(({ propTypeId }) => !named.has(Number(propTypeId))),
    ...given.filter(({ propId }) => Number(propId)),
  ];
}

/** Who never heard of his new goods counts them anew, in the colours and sizes that he has given them since. */
function forgetFirstCount(
  old: Rec<'dres_style'>,
  style: Rec<'dres_style'>,
  form: StyleForm,
  session: Session,
) {
  const hasSameSkus = old.colorIds === style.colorIds && old.sizeIds === style.sizeIds;
  if (hasSameSkus || !form.stock || !wasMadeBy(form, old.id, session)) return;
  const stock = skusOf(old).map((sku) => ({ ...sku, stockNum: 0 }));
  stockKeeper.count({ style: old, stock }, true, session);
}

function saveStock(
  style: Rec<'dres_style'>,
  form: StyleForm,
  isNew: boolean,
  session: Session,
  waitFor: (awaited: StyleStock) => void,
) {
  const stock = (form.stock ?? []).map((row) => ({
    colorId: Number(row.colorId) || 0,
    sizeId: Number(row.sizeId) || 0,
    stockNum: amount(row.stockNum),
  }));
  // Whoever adds goods says how many there are. Later that is a correction.
  if (!isNew) need(Features.goods.modifyInv, session);
  const isDirect = form.directInv !== false && Number(form.directInv ?? 1) !== 0;
  if (!isDirect) {
    const waiting = stock.filter(({ stockNum }) => stockNum);
    if (waiting.length) waitFor({ style, stock: waiting });
    return;
  }
  // What was sold since stays sold, however late the first count is corrected.
  stockKeeper.count({ style, stock }, isNew || wasMadeBy(form, style.id, session), session);
}

/** What only a supplier's bill had so far, such as a colour, is in the shop's lists once goods have it. */
function takeOverEntries(
  { colorIds, sizeIds, season, liningId, spuProps = [] }: Rec<'dres_style'>,
  session: Session,
) {
  const materials = (spuProps as StyleProp[]).map(({ propId }) => propId);
  const codes = [colorIds, sizeIds, season, liningId, ...materials].join().split(',');
  for (const code of new Set(codes)) {
    // It has the id of its record as its code.
    if (find('sc_dict', code, session)?.flag === -1)
      update('sc_dict', Number(code), { flag: 1 }, session);
  }
}

/** Goods that were deleted since somebody opened them come back, without what others have got of them. */
function bringBackOpened(
  given: StyleForm,
  deleted: Rec<'dres_style'>,
  session: Session,
): StyleForm {
  const { code, taken } = restoreDeleted(deleted, session);
  const { spuCommonDto: common, spuBarcodes } = given;
  return {
    ...given,
    ...(common?.code === deleted.code && { spuCommonDto: { ...common, code } }),
    ...(spuBarcodes && { spuBarcodes: spuBarcodes.filter(({ barcode }) => !taken.has(barcode)) }),
  };
}

/** What each colour and size costs. */
function costsIn(style: Rec<'dres_style'>) {
  const skus = style.priceBySku ? skuRecords('dres_shop_sku', style.id) : [];
  const own = new Map(skus.map((sku) => [skuKey(sku), sku]));
  return (sku: SkuId) => Number((own.get(skuKey(sku)) ?? style).purPrice) || 0;
}

/** Stores a style with its colours and sizes, their prices and barcodes, and what there is of it. */
export function saveStyle(
  given: StyleForm,
  session: Session,
  waitFor = (awaited: StyleStock) => stockKeeper.awaitBill([awaited], given.hashKey, session),
  keepDetails: typeof saveDetails = saveDetails,
) {
  const opened = find('dres_style', given.id ?? given.tenantSpuId, session);
  if (opened) makeSkusNow([opened.id], session);
  if (opened && !isKnownIn(opened, session.shopId)) refuse('请切换到对应门店后再操作');
  const form = opened && isDeleted(opened) ? bringBackOpened(given, opened, session) : given;
  const old = find('dres_style', opened?.id, session);
  const formerCost = old && costsIn(old);
  const isNew = !old || isOwnSave(form, old.id, session);
  const changed = changedFields(form, old, isNew, session);
  const purPrice = form.purprices?.[0]?.purPrice;
  if (purPrice !== undefined && !('purPrice' in (form.spuCommonDto ?? {}))) {
    const named = { spuCommonDto: { purPrice } };
    Object.assign(changed, changedFields(named, old, isNew, session));
  }
  // Whoever opened them since was told that they aren't in use.
  if (form !== given) delete changed.flag;
  let style = old ? changeStyle(old, form, changed, session) : addStyle(form, changed, session);
  checkSkus([style]);
  takeOverEntries(style, session);
  if (old) forgetFirstCount(old, style, form, session);
  keepDetails(style, form, isNew, session);
  if (old) correctPieces(old, style, form, session);
  if (old || style.priceBySku) style = saveSkuPrices(style, form, isNew, session, changed);
  if (old) tellCosts(style.id, session, form.isDeliveryCost ? undefined : formerCost);
  if (style.isPublic && style.inShops) {
    const shops = shopsOfGroup(style.spuGroups, session).map((shop) => shop.id);
    shareStyle(style, shops, session);
  }
  if (form.stock) saveStock(style, form, isNew, session, waitFor);
  const { id, code } = style;
  return { val: id, dresCode: code, ver: find('dres_style', id, session)?.ver };
}
