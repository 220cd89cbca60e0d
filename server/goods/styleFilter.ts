import { searchFor, wordsIn } from '../../src/core/texts/searchable';
import { DictType } from '../../src/db/DictType';
import type { GoodsDetail } from '../../src/goods/editor/GoodsDetail';
import type { Fields } from '../core/forms/form';
import { shopParam } from '../core/params';
import { refuse, type Session } from '../core/people/session';
import { onWrite, rows } from '../core/records/db';
import { dateText, daysAgo, type Rec, records } from '../core/records/record';
import type { FieldOf } from '../core/records/recordFields';
import { chainGoods } from './chainGoods';
import { shownPrice } from './seenPrices';
import { isKnownIn } from './styleShops';

export type Style = Readonly<Rec<'dres_style'>>;

/** What is to be written of a style. */
export type StyleFields = Partial<Rec<'dres_style'>>;

/** One of the materials of a style. */
export type StyleProp = Required<GoodsDetail>['spuProps'][number];

type Test = (style: Style) => boolean;

const NO_CONDITION = -1;
/** Both ask for the goods without the property. */
const WITHOUT = [0, -99];

const inSmallLetters = (code: unknown) => String(code).toLowerCase();

/** The styles of a unit, and which of them have, or had, a code. */
class KnownStyles extends Map<number, Style> {
  private readonly byCode = new Map<string, Set<number>>();

  override set(id: number, style: Style) {
    const code = inSmallLetters(style.code);
    this.byCode.set(code, (this.byCode.get(code) ?? new Set()).add(id));
    return super.set(id, style);
  }

  withCode(given: string) {
    const code = inSmallLetters(given);
    return [...(this.byCode.get(code) ?? [])]
      .map((id) => this.get(id) as Style)
      .filter((style) => inSmallLetters(style.code) === code);
  }
}

let known = new Map<number, KnownStyles>();
onWrite((kind, record) => {
  if (kind === '') known = new Map();
  if (kind !== 'dres_style' || !record) return;
  const style = record as Style;
  known.get(style.unitId)?.set(style.id, style);
});

/** Every style of the unit: reading ten thousand of them anew would take longer than all else. */
export function allStyles({ unitId }: Pick<Session, 'unitId'>) {
  let styles = known.get(unitId);
  if (!styles) {
    const found = rows<{ id: number; data: string }>(
      "SELECT id, data FROM rec WHERE kind = 'dres_style' AND unitId = ?",
      unitId,
    );
    styles = new KnownStyles();
    for (const { id, data } of found) styles.set(id, JSON.parse(data));
    known.set(unitId, styles);
  }
  return styles;
}

/** What a shop has of each style, or all shops together. */
export const stockNums = (shopId?: number) =>
  new Map(
    rows<{ id: number; num: number }>(
      shopId
        ? 'SELECT styleId id, num FROM styleStock WHERE shopId = ?'
        : 'SELECT styleId id, sum(num) num FROM styleStock GROUP BY styleId',
      ...(shopId ? [shopId] : []),
    ).map(({ id, num }) => [id, num]),
  );

export const isOn = (given: unknown) => ['1', 'true'].includes(String(given));

const codesOf = (given: unknown) => String(given).split(',').map(Number);

/** A class with everything below it, however deep. */
export function withChildren(classIds: number[], session: Session) {
  const wanted = new Set(classIds);
  const classes = records('dres_style_class', {}, session);
  let size = 0;
  while (size < wanted.size) {
    size = wanted.size;
    for (const { id, parentId } of classes) if (wanted.has(parentId)) wanted.add(id);
  }
  return [...wanted];
}

/** Tests the codes that a style has against the wanted ones. */
function anyOf(codes: (style: Style) => number[], wanted: number[]): Test | undefined {
  if (wanted.includes(NO_CONDITION)) return undefined;
  const takesNone = wanted.some((code) => WITHOUT.includes(code));
  const accepted = new Set(wanted);
  return (style) => {
    const own = codes(style).filter(Boolean);
    return own.length ? own.some((code) => accepted.has(code)) : takesNone;
  };
}

interface Asked {
  session: Session;
  /** The stock of the shop that is asked about. */
  stockOf: (style: Style) => number;
}

type Condition = (given: unknown, asked: Asked) => Test | undefined;

const is =
  (field: FieldOf<'dres_style'>): Condition =>
  (given) =>
    anyOf((style) => codesOf(style[field] ?? 0), codesOf(given));

/** One of the materials, of which a style has several. */
const isMaterial =
  (typeId: number): Condition =>
  (given) =>
    anyOf(
      ({ spuProps = [] }) =>
        spuProps
          .filter(({ propTypeId }: StyleProp) => Number(propTypeId) === typeId)
          .map(({ propId }: StyleProp) => Number(propId)),
      codesOf(given),
    );

const atLeast =
  (field: FieldOf<'dres_style'>): Condition =>
  (given) =>
  (style) =>
    Number(style[field] ?? 0) >= Number(given);

const atMost =
  (field: FieldOf<'dres_style'>): Condition =>
  (given) =>
  (style) =>
    Number(style[field] ?? 0) <= Number(given);

/** Between two prices is what the lists show there. */
const costs =
  (matches: (price: number, given: number) => boolean): Condition =>
  (given, { session }) => {
    const priceOf = shownPrice(session);
    return (style) => {
      const price = priceOf(style);
      return price !== undefined && matches(price, Number(given));
    };
  };

const dayOf = (given: unknown) => String(given ?? '').slice(0, 10);

const notBefore =
  (field: FieldOf<'dres_style'>): Condition =>
  (given) =>
  (style) =>
    dayOf(style[field]) >= dayOf(given);

const notAfter =
  (field: FieldOf<'dres_style'>): Condition =>
  (given) =>
  (style) =>
    Boolean(style[field]) && dayOf(style[field]) <= dayOf(given);

const hasId: Condition = (given) => {
  const ids = new Set([given].flat().flatMap(codesOf));
  return ({ id }) => ids.has(id);
};

const hasOtherId: Condition = (given, asked) => {
  const isNamed = hasId(given, asked);
  return (style) => !isNamed?.(style);
};

/** The end of its sale is near: how near, the shop says. Without any days it wants no warning. */
const endsSoon: Condition = (given, { session }) => {
  if (!isOn(given)) return undefined;
  const days = Number(shopParam('rofa_dres_sales_warning_days', session));
  if (!(days > 0)) return () => false;
  const today = dateText();
  const last = daysAgo(-days);
  return ({ saleEndDate }) => dayOf(saleEndDate) >= today && dayOf(saleEndDate) <= last;
};

const CONDITIONS = {
  id: hasId,
  ids: hasId,
  tenantSpuId: hasId,
  tenantSpuIds: hasId,
  idNotIn: hasOtherId,
  flag: (given) => (style) => codesOf(given).includes(style.flag),
  flags: (given) => (style) => codesOf(given).includes(style.flag),
  servFlag: is('servFlag'),
  servClass: is('servClass'),
  isMallSpu: is('isMallSpu'),
  special: is('special'),
  ignoreChainSpu: (given, { session }) => {
    const isOfChain = chainGoods(session);
    return isOn(given) ? (style) => !isOfChain(style) : undefined;
  },

  // Who chose several classes chose those below them too, or left them out.
  classIds: is('classId'),
  classId: (given, { session }) => {
    const wanted = codesOf(given);
    const isClass = wanted.some((id) => id > 0);
    return anyOf(({ classId }) => [classId], isClass ? withChildren(wanted, session) : wanted);
  },
  brandId: is('brandId'),
  suppId: is('suppId'),
  season: is('season'),
  unit: is('unit'),
  liningId: is('liningId'),
  styleId: is('styleId'),
  originId: is('originId'),
  inspecterId: is('inspecterId'),
  execStdId: is('execStdId'),
  safetyCatId: is('safetyCatId'),
  gradeId: is('gradeId'),
  inmaterial: isMaterial(DictType.inmaterial),
  ingredients: isMaterial(DictType.ingredients),
  colorIds: is('colorIds'),
  sizeIds: is('sizeIds'),

  stdpriceGte: costs((price, min) => price >= min),
  stdpriceLte: costs((price, max) => price <= max),
  discountGte: atLeast('discount'),
  discountLte: atMost('discount'),
  marketDateStart: notBefore('marketDate'),
  marketDateEnd: notAfter('marketDate'),
  marketDateGte: notBefore('marketDate'),
  marketDateLte: notAfter('marketDate'),
  saleEndDateLte: notAfter('saleEndDate'),
  showWarning: endsSoon,
  hasPic: (given) => (style) => Boolean(style.docId) === isOn(given),

  stockNum:
    (given, { stockOf }) =>
    (style) =>
      stockOf(style) === Number(given),
  stockNumGt:
    (given, { stockOf }) =>
    (style) =>
      stockOf(style) > Number(given),
  // Fewer than none is what somebody has to correct.
  hiddenZeroStockNum: (given, { stockOf }) =>
    isOn(given) ? (style) => stockOf(style) !== 0 : undefined,
} satisfies Record<string, Condition>;

const conditions = new Map<string, Condition>(Object.entries(CONDITIONS));

/** What a form says about the answer, not about the goods. */
const ABOUT_THE_ANSWER = [
  'wrapper',
  'pageNo',
  'pageSize',
  'orderBy',
  'orderByDesc',
  'searchToken',
  'unitId',
  'searchCount',
  'searchSum',
  'needStockNum',
  'shopId',
  'ownerShopId',
  'osmFlag',
  'fillData',
  'salesDateS',
  'salesDateE',
] as const;

const aboutTheAnswer = new Set<string>(ABOUT_THE_ANSWER);

/** For which goods somebody asks. */
export type GoodsQuery = Fields<keyof typeof CONDITIONS | (typeof ABOUT_THE_ANSWER)[number]>;

const isGiven = (given: unknown) =>
  given !== undefined && given !== null && given !== '' && !(Array.isArray(given) && !given.length);

const SEARCHED = ['code', 'name', 'codepy', 'barCode', 'gbCode'] as const;

export const searchedWords = ({ searchToken }: GoodsQuery) => wordsIn(searchToken);

/** A word stands in a text of the style, or it is the barcode of one of its colours and sizes. */
export function textTest(word: string): Test {
  const isFound = searchFor(word);
  const labelled = new Set(
    rows<{ id: number }>(
      `SELECT json_extract(data, '$.tenantSpuId') id FROM rec
       WHERE kind = 'dres_style_detail' AND json_extract(data, '$.barcode') = ?`,
      word,
    ).map(({ id }) => id),
  );
  return (style) => labelled.has(style.id) || isFound(...SEARCHED.map((field) => style[field]));
}

/**
 * Tells which styles a form asks for. Lists, their sums, and what a batch, a coupon or an activity
 * covers all ask here, so that they mean the same goods.
 */
function styleFilter(
  form: GoodsQuery,
  session: Session,
  stock: () => Map<number, number> = () => stockNums(session.shopId),
): Test {
  let nums: Map<number, number> | undefined;
  const asked: Asked = {
    session,
    stockOf({ id }) {
      nums ??= stock();
      return nums.get(id) ?? 0;
    },
  };
  const { flag, flags, servFlag, ...others } = form;
  const namesStyles = ['id', 'ids', 'tenantSpuId', 'tenantSpuIds'].some((name) => name in form);
  const given = {
    ...others,
    ...(isGiven(flags) ? { flags } : { flag }),
    // Services are goods too, but stand in a list of their own.
    servFlag: servFlag ?? (namesStyles ? NO_CONDITION : 0),
  };
  const tests: Test[] = [({ flag: state }) => state >= 0];
  const shopId = Number(form.shopId) || session.shopId;
  if (!namesStyles && shopId > 0) tests.push((style) => isKnownIn(style, shopId));
  for (const [name, wanted] of Object.entries(given)) {
    if (aboutTheAnswer.has(name)) continue;
    const condition = conditions.get(name) ?? refuse(`没有这个查询条件：${name}`);
    // An empty list of goods is one without goods.
    const isEmptyList = name === 'tenantSpuIds' && !isGiven(wanted);
    const test = isEmptyList ? () => false : isGiven(wanted) ? condition(wanted, asked) : undefined;
    if (test) tests.push(test);
  }
  tests.push(...searchedWords(form).map(textTest));
  return (style) => tests.every((test) => test(style));
}

/** Tells which styles have the properties asked for, whether they are still sold or not. */
export function propertyFilter(form: GoodsQuery, session: Session): Test {
  const tests = Object.entries(form).flatMap(([name, wanted]) => {
    if (!isGiven(wanted)) return [];
    const condition = conditions.get(name) ?? refuse(`没有这个查询条件：${name}`);
    return condition(wanted, { session, stockOf: () => 0 }) ?? [];
  });
  return (style) => tests.every((test) => test(style));
}

/** The styles that a form asks for. */
export const stylesFor = (form: GoodsQuery, session: Session, stock?: () => Map<number, number>) =>
  [...allStyles(session).values()].filter(styleFilter(form, session, stock));
