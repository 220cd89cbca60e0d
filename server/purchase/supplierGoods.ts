import type { SaleFormLine } from '../../src/bill/saleForm';
import { times } from '../../src/core/numbers/DecimalMath';
import { plainName } from '../../src/core/texts/plainName';
import { DictType } from '../../src/db/DictType';
import { type GoodsDetail, PRICE_FIELDS, type Prices } from '../../src/goods/editor/GoodsDetail';
import { MATERIALS } from '../../src/goods/editor/goodsProperties';
import { GoodsEditItemPermissionObj } from '../../src/goods/editor/goodsRights';
import {
  type ConflictType,
  extraPropsKeys,
  IConflictSPUErrorType,
  spuProps as materialKeys,
} from '../../src/goods/editor/ScanStorageTypes';
import type { TheirGoods } from '../chain/wholesale';
import type { Fields } from '../core/forms/form';
import { may } from '../core/people/rights';
import { refuse, type Session } from '../core/people/session';
import { initials } from '../core/places/pinyin';
import { amount, sum } from '../core/records/amounts';
import { annotate, find, get, insert, type Rec, records } from '../core/records/record';
import { say } from '../core/texts/say';
import { barcodeCarriers } from '../goods/barcodeCarriers';
import { type PriceSource, pricesAfter } from '../goods/goodsPrices';
import { type AwaitedSkus, makeSkusSoon } from '../goods/newSkus';
import { originsOf } from '../goods/originsOf';
import { saveStyle } from '../goods/saveStyle';
import { maySeeRow, styleDetail } from '../goods/styleDetail';
import { allStyles, type Style } from '../goods/styleFilter';
import type { StyleForm } from '../goods/styleForm';
import { isKnownIn, shareStyle } from '../goods/styleShops';
import { skusOf } from '../goods/styleSkus';

/** The field by which the shop's goods remember whose they were; a chain's are kept apart. */
export type Origin = 'suppSpuId' | 'chainSpuId';

/** Pieces of one colour and size, by the shop's own codes for these. */
export interface SuppliedSku {
  colorId: number;
  sizeId: number;
  num: number;
  price: number;
  money?: number;
  /** How the supplier calls colour and size. */
  color?: string;
  size?: string;
  /** The supplier's, where the shop takes it over. */
  barcode?: string;
}

/** What somebody can say of a style as in the editor of goods. */
type Properties = Fields<
  'tagPrice' | (typeof extraPropsKeys)[number] | (typeof materialKeys)[number]
>;

/** A style on a supplier's bill, with what the shop has decided about it. */
export interface SuppliedStyle extends Prices, Properties {
  /** The style in the supplier's books. */
  spuOrigId: number;
  spuOrigDocId?: string;
  providerStyleCode: string;
  providerStyleName: string;
  /** What the shop calls it, if it has chosen other words. */
  dresCode?: string;
  dresName?: string;
  /** 1: goods that the shop has already get this name too. */
  renameFlag?: number;
  /** Goods of the shop to which somebody bound it. */
  manualTenantSpuId?: number;
  /** The shop's goods: with `isStrictMatch` 1 the same, with `updateSpuFlag` 0 saved by the editor. */
  localTenantSpuId?: number;
  isStrictMatch?: number;
  updateSpuFlag?: number;
  /** 1: the goods that have its code already become what the supplier says. */
  coverFlag?: number;
  /** 1 for goods of all shops, or of a group of them. */
  isPublic?: number;
  spuGroup?: number;
  /** What the shop's own goods are, for the page that shows both. */
  tenantSpuId?: number;
  localDresCode?: string;
  localFlag?: number;
  localSpuDto?: Pick<GoodsDetail, 'spuCommonDto' | 'spuExtraDto' | 'spuProps'>;
  docId?: string;
  num: number;
  money: number;
  colorSizeDetails: SuppliedSku[];
}

export interface Conflict {
  type: ConflictType;
  msg: string;
}

const trimmed = (given: unknown) => String(given ?? '').trim();
const comparable = (code: unknown) => trimmed(code).toLowerCase();

const codeOf = ({ dresCode, providerStyleCode }: SuppliedStyle) =>
  trimmed(dresCode) || trimmed(providerStyleCode);

/**
 * Finds the shop's goods for a supplier's: those that came of them, on whichever way, or that have their
 * code.
 */
export function goodsFinder(session: Session) {
  const byOrigin = new Map<number, number>();
  const byCode = new Map<string, number>();
  for (const style of allStyles(session).values()) {
    if (style.flag < 0) continue;
    for (const origin of originsOf(style)) byOrigin.set(origin, style.id);
    byCode.set(comparable(style.code), style.id);
  }
  // As they are now: an earlier style of the same bill may have changed them.
  const styleOf = (id?: number) => (id ? allStyles(session).get(id) : undefined);
  return {
    ofOrigin: (spuOrigId: unknown) => styleOf(byOrigin.get(Number(spuOrigId))),
    ofCode: (code: unknown) => styleOf(byCode.get(comparable(code))),
  };
}

/** The goods into which the pieces go, whatever code they have; new goods where there are none. */
function goodsFor(style: SuppliedStyle, finder: ReturnType<typeof goodsFinder>, session: Session) {
  const isSaved = Number(style.updateSpuFlag ?? 1) === 0;
  const isKnown = isSaved || Number(style.isStrictMatch) === 1;
  const chosen = Number(style.manualTenantSpuId) || (isKnown && Number(style.localTenantSpuId));
  if (chosen) return get('dres_style', chosen, session) as Style;
  return (
    finder.ofOrigin(style.spuOrigId) ??
    (Number(style.coverFlag) === 1 ? finder.ofCode(codeOf(style)) : undefined)
  );
}

/** The pieces that known goods of the shop get. */
export function comingPieces(styles: SuppliedStyle[], session: Session) {
  const finder = goodsFinder(session);
  return styles.flatMap((style) => {
    const goods = goodsFor(style, finder, session);
    return goods
      ? style.colorSizeDetails.map(({ colorId, sizeId, num }) => ({
          tenantSpuId: goods.id,
          colorId: Number(colorId) || 0,
          sizeId: Number(sizeId) || 0,
          num: amount(num),
        }))
      : [];
  });
}

// --- What stands in the way -----------------------------------------------------------------------

/** What keeps styles from being taken in, by their codes. */
export function conflictsOf(styles: SuppliedStyle[], session: Session): Record<string, Conflict[]> {
  const finder = goodsFinder(session);
  const barcodes = styles.flatMap(({ colorSizeDetails }) =>
    colorSizeDetails.flatMap(({ barcode }) => trimmed(barcode) || []),
  );
  const carriers = barcodeCarriers([...new Set(barcodes)], session);
  const newCodes = new Map<string, number>();
  for (const style of styles) {
    const code = comparable(codeOf(style));
    if (!goodsFor(style, finder, session)) newCodes.set(code, (newCodes.get(code) ?? 0) + 1);
  }
  const found: Record<string, Conflict[]> = {};
  for (const style of styles) {
    const code = codeOf(style);
    const add = (type: ConflictType, msg: string) => {
      found[code] = [...(found[code] ?? []), { type, msg: say(msg) }];
    };
    const goods = goodsFor(style, finder, session);
    const namesake = goods ? undefined : finder.ofCode(code);
    if (namesake) {
      add(IConflictSPUErrorType.DRES_CODE_REPEAT, `款号${code}已有货品${namesake.name}`);
    } else if (!goods && (newCodes.get(comparable(code)) ?? 0) > 1) {
      add(IConflictSPUErrorType.BILL_DRES_CODE_REPEAT, `款号${code}在本单中重复`);
    }
    // What isn't sold any more can still go back.
    const isComing = style.colorSizeDetails.some(({ num }) => amount(num) > 0);
    if (isComing && (goods ?? namesake)?.flag === 0) {
      add(IConflictSPUErrorType.SPU_INVALID, `款号${code}的货品已停用`);
    }
    const taken = style.colorSizeDetails.find(({ barcode }) => {
      const carrier = carriers.get(trimmed(barcode));
      return carrier && carrier !== goods?.id;
    });
    if (taken) add(IConflictSPUErrorType.BARCODE_REPEAT, `条码${taken.barcode}已被其他货品使用`);
  }
  return found;
}

// --- Taking them in -------------------------------------------------------------------------------

const codesIn = (list: unknown) => trimmed(list).split(',').filter(Boolean).map(Number);

const union = (own: unknown, added: number[]) => [...new Set([...codesIn(own), ...added])].join();

/** What the form says of a style, as far as the person may say it. */
function typedFields(style: SuppliedStyle, goods: Style | undefined, session: Session) {
  const names = [...PRICE_FIELDS, 'tagPrice', 'docId', ...extraPropsKeys] as const;
  const isMeant = (name: (typeof names)[number]) => {
    const right = goods && GoodsEditItemPermissionObj[name];
    return style[name] !== undefined && maySeeRow(name, session) && (!right || may(right, session));
  };
  return Object.fromEntries(names.filter(isMeant).map((name) => [name, style[name]]));
}

/** The sale prices that somebody has changed beside the bill, with those that follow from them. */
function changedPrices(typed: PriceSource, goods: Style, session: Session): Prices {
  const changed = Object.fromEntries(
    PRICE_FIELDS.filter(
      (field) =>
        field !== 'purPrice' && field in typed && Number(typed[field]) !== Number(goods[field]),
    ).map((field) => [field, typed[field]]),
  );
  return { ...pricesAfter(changed, goods, session), ...changed };
}

/** The form that makes the style, lets the shop's goods become it, or only gives them what they lack. */
function styleForm(
  style: SuppliedStyle,
  goods: Style | undefined,
  suppId: number,
  session: Session,
) {
  const { colorSizeDetails: skus } = style;
  const specs = {
    colorIds: union(
      goods?.colorIds,
      skus.map(({ colorId }) => colorId),
    ),
    sizeIds: union(
      goods?.sizeIds,
      skus.map(({ sizeId }) => sizeId),
    ),
  };
  const isKept = Number(style.manualTenantSpuId) || Number(style.updateSpuFlag ?? 1) === 0;
  const typed = isKept ? {} : typedFields(style, goods, session);
  const prices = goods && changedPrices(typed, goods, session);
  // The bill has one price for all of them.
  const bySku = goods?.priceBySku && {
    skuPrices: skusOf({ ...goods, ...specs }).map((sku) => ({ ...sku, ...prices })),
  };
  if (goods && (isKept || Number(style.coverFlag) !== 1)) {
    const name = !isKept && Number(style.renameFlag) === 1 && trimmed(style.dresName);
    const isRenamed = name && may(GoodsEditItemPermissionObj.name, session);
    return {
      spuCommonDto: {
        ...specs,
        ...prices,
        ...(isRenamed && { name }),
      },
      ...bySku,
    };
  }
  const materials = materialKeys.flatMap((key) =>
    codesIn(style[key]).map((propId) => ({ propTypeId: MATERIALS[key], propId })),
  );
  const mayName = (row: string) => !goods || may(GoodsEditItemPermissionObj[row], session);
  return {
    spuCommonDto: {
      ...specs,
      ...typed,
      ...prices,
      ...(mayName('name') && {
        name: trimmed(style.dresName) || trimmed(style.providerStyleName),
      }),
      ...(mayName('code') && { code: codeOf(style) }),
      // Who takes the goods in needn't see what they cost.
      purPrice: skus[0].price,
    },
    spuExtraDto: {
      ...(!goods && { orgSuppId: suppId }),
      ...(style.isPublic !== undefined && { isPublic: style.isPublic }),
      ...(Number(style.spuGroup) && { spuGroups: style.spuGroup }),
    },
    spuProps: materials,
    ...bySku,
  };
}

/** Own goods keep the barcodes that they have. */
function newBarcodes(
  goods: Style | undefined,
  { colorSizeDetails }: SuppliedStyle,
  session: Session,
) {
  const own = new Set(
    goods
      ? records('dres_style_detail', { tenantSpuId: goods.id, flag: 1 }, session).map(
          ({ colorId, sizeId }) => `${colorId} ${sizeId}`,
        )
      : [],
  );
  return colorSizeDetails.flatMap(({ colorId, sizeId, barcode }) =>
    trimmed(barcode) && !own.has(`${colorId} ${sizeId}`)
      ? { colorId, sizeId, barcode: trimmed(barcode) }
      : [],
  );
}

/** Coming goods whose labels mean other ones in the shop. */
export function relabelled(styles: SuppliedStyle[], session: Session) {
  const finder = goodsFinder(session);
  const barcodes = styles.flatMap(({ colorSizeDetails }) =>
    colorSizeDetails.flatMap(({ barcode }) => trimmed(barcode) || []),
  );
  const carriers = barcodeCarriers([...new Set(barcodes)], session);
  return styles.filter((style) => {
    const goods = goodsFor(style, finder, session);
    return newBarcodes(goods, style, session).some(({ barcode }) => {
      const carrier = carriers.get(barcode);
      return carrier && carrier !== goods?.id;
    });
  });
}

const MOST_SKUS_AT_ONCE = 500;

/** So many colours and sizes that making them would keep the tills waiting. A barcode that comes twice is refused at once. */
function bringsManySkus(styles: SuppliedStyle[]) {
  const skus = styles.flatMap(({ colorSizeDetails }) => colorSizeDetails);
  const barcodes = skus.flatMap(({ barcode }) => trimmed(barcode) || []);
  return skus.length > MOST_SKUS_AT_ONCE && new Set(barcodes).size === barcodes.length;
}

interface TakingIn {
  /** The supplier in the shop's own books. */
  suppId: number;
  /** The key of the save that this belongs to. */
  hashKey: string;
  origin?: Origin;
}

/**
 * Makes the shop's goods of a supplier's: each style becomes new goods, covers those that have its code,
 * or only fills those that the shop has. Gives the lines for the bill. It refuses with what stands in the
 * way: `data` has the conflicts by the supplier's codes.
 */
export function takeInGoods(
  styles: SuppliedStyle[],
  { suppId, hashKey, origin = 'suppSpuId' }: TakingIn,
  session: Session,
): SaleFormLine[] {
  const conflicts = conflictsOf(styles, session);
  if (Object.keys(conflicts).length) {
    const data = Object.fromEntries(
      styles.flatMap((style) => {
        const own = conflicts[codeOf(style)];
        return own ? [[style.providerStyleCode, own]] : [];
      }),
    );
    refuse(
      Object.values(conflicts)
        .flat()
        .map(({ msg }) => msg)
        .join('\n'),
      -1,
      { data },
    );
  }
  const finder = goodsFinder(session);
  // What a person may say of goods was asked above; the rest follows from the bill.
  const office: Session = { ...session, isBoss: true };
  const awaited: AwaitedSkus[] = [];
  const keepDetails = bringsManySkus(styles)
    ? ({ id }: Rec<'dres_style'>, { spuBarcodes = [] }: StyleForm) =>
        awaited.push({ id, spuBarcodes })
    : undefined;
  const lines = styles.flatMap((style, index) => {
    // Written out, since spreading takes several times as long.
    const skus = style.colorSizeDetails.map((sku) => ({
      colorId: Number(sku.colorId) || 0,
      sizeId: Number(sku.sizeId) || 0,
      num: amount(sku.num),
      price: amount(sku.price),
      barcode: sku.barcode,
    }));
    if (skus.some(({ price }) => price < 0)) refuse('价格不能小于0');
    const whole = { ...style, colorSizeDetails: skus };
    const goods = goodsFor(whole, finder, session);
    if (goods && !isKnownIn(goods, session.shopId)) {
      shareStyle(goods, [session.shopId], session);
    }
    const form = styleForm(whole, goods, suppId, session);
    const spuBarcodes = newBarcodes(goods, whole, session);
    const before = new Map<string, unknown>(Object.entries(goods ?? {}));
    const isChanged =
      !goods ||
      spuBarcodes.length ||
      Object.entries(form.spuCommonDto).some(
        ([name, given]) => String(given) !== String(before.get(name)),
      );
    const { val: id, dresCode } = isChanged
      ? saveStyle(
          {
            ...form,
            id: goods?.id,
            hashKey: `${hashKey} ${index}`,
            spuBarcodes,
            isDeliveryCost: true,
          },
          office,
          undefined,
          keepDetails,
        )
      : { val: goods.id, dresCode: goods.code };
    // From now on the supplier's next delivery of it is known.
    const spuOrigId = Number(style.spuOrigId);
    if (spuOrigId > 0 && !originsOf(goods ?? {}).includes(spuOrigId)) {
      const otherOrigins = [...(goods?.otherOrigins ?? []), spuOrigId];
      const known = goods?.[origin] ? { otherOrigins } : { [origin]: spuOrigId };
      annotate('dres_style', id, known, session);
    }
    return skus
      .filter(({ num }) => num)
      .map(({ colorId, sizeId, num, price }) => ({
        tenantSpuId: id,
        colorId,
        sizeId,
        spuCode: dresCode,
        num,
        price,
        realPrice: price,
        money: times(num, price),
      }));
  });
  makeSkusSoon(awaited, session);
  return lines;
}

// --- What a supplier's bill looks like to the shop ------------------------------------------------

/**
 * The shop's own codes for a supplier's words, such as colours. Those that it lacks are in none of its lists until
 * goods have them.
 */
export function ownCodes(typeId: number, session: Session, groupTypeId?: number) {
  const unused = records('sc_dict', { typeId, flag: -1 }, session);
  const entries = [...unused, ...records('sc_dict', { typeId }, session)];
  const known = new Map(
    entries.map(({ codeName, codeValue }) => [plainName(codeName), Number(codeValue)]),
  );
  let last = Math.max(0, ...entries.map(({ showOrder }) => Number(showOrder) || 0));
  return (given: unknown) => {
    const codeName = trimmed(given);
    const own = known.get(plainName(codeName));
    if (own) return own;
    const [group] = groupTypeId
      ? records('sc_dict', { typeId: groupTypeId, flag: 1 }, session)
      : [];
    last += 1;
    const entry = insert(
      'sc_dict',
      {
        flag: -1,
        typeId,
        codeName,
        namepy: initials(codeName),
        rootId: 0,
        showOrder: last,
        parentCode: group?.codeValue ?? 0,
        rem: '',
        bizCode: '',
        props: '',
      },
      session,
    );
    annotate('sc_dict', entry.id, { codeValue: entry.id }, session);
    known.set(plainName(codeName), entry.id);
    return entry.id;
  };
}

/** The lines of a supplier's bill as styles, in the shop's colours and sizes, beside its own goods. */
export function suppliedStyles(lines: TheirGoods[], session: Session): SuppliedStyle[] {
  const finder = goodsFinder(session);
  const colorOf = ownCodes(DictType.color, session, DictType.colorGroup);
  const sizeOf = ownCodes(DictType.size, session, DictType.sizeGroup);
  const styles = new Map<number, SuppliedStyle>();
  for (const line of lines) {
    const { tenantSpuId, dresCode, dresName, docId, vxCaption } = line;
    const style: SuppliedStyle = styles.get(tenantSpuId) ?? {
      spuOrigId: tenantSpuId,
      spuOrigDocId: docId ?? '',
      providerStyleCode: dresCode,
      providerStyleName: dresName,
      ...ownGoods(finder.ofOrigin(tenantSpuId), finder.ofCode(dresCode), session),
      num: 0,
      money: 0,
      colorSizeDetails: [],
    };
    styles.set(tenantSpuId, style);
    const { num, realPrice: price, money, barcode } = line;
    const { colorId: color, sizeId: size } = vxCaption;
    const specs = { color, colorId: colorOf(color), size, sizeId: sizeOf(size) };
    style.colorSizeDetails.push({ ...specs, num, price, money, barcode });
  }
  return [...styles.values()].map((style) => ({
    ...style,
    num: sum(style.colorSizeDetails.map(({ num }) => num)),
    money: sum(style.colorSizeDetails.map(({ money = 0 }) => money)),
  }));
}

/** What the shop has of a style already: the same goods, or others of that code. */
function ownGoods(
  same: Style | undefined,
  namesake: Style | undefined,
  session: Session,
): Partial<SuppliedStyle> {
  const goods = same ?? namesake;
  if (!goods) return { isStrictMatch: 0 };
  const own = { localTenantSpuId: goods.id, localDresCode: goods.code, localFlag: goods.flag };
  if (!same) return { ...own, isStrictMatch: 0 };
  const detail = styleDetail(
    find('dres_style', same.id, session) as Rec<'dres_style'>,
    session.shopId,
    session,
  );
  const { spuCommonDto, spuExtraDto, spuProps } = detail;
  const prices = PRICE_FIELDS.filter((name) => name !== 'purPrice' && name in spuCommonDto);
  return {
    ...own,
    isStrictMatch: 1,
    tenantSpuId: same.id,
    dresName: same.name,
    docId: same.docId,
    localSpuDto: { spuCommonDto, spuExtraDto, spuProps },
    ...Object.fromEntries(prices.map((name) => [name, spuCommonDto[name]])),
  };
}
