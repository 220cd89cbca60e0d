/*
 * Builds the shop's range of goods: dictionaries, a tree of classes, styles with their variants,
 * and two services. `makeSuppliers` has to run first, because `makeGoods` draws a supplier for
 * each style from the list it is given. Inside `makeGoods`, dictionaries and classes come before
 * the styles, which store their codes and ids. Sizes, colours and prices come from one seeded
 * random sequence, so an additional draw anywhere changes all the styles after it. Styles with
 * something unusual about them are set by position in `special`.
 */
import { round } from '../../src/core/numbers/DecimalMath';
import { type DictKey, DictType } from '../../src/db/DictType';
import { initials } from '../core/places/pinyin';
import { seededRandom } from '../core/random';
import { value } from '../core/records/db';
import { daysAgo, insert, type Rec } from '../core/records/record';
import { withCheckDigit } from '../goods/withCheckDigit';
import {
  BRAND_SYLLABLES,
  BRANDS,
  CLASSES,
  COLORS,
  MATERIALS,
  PROPERTIES,
  SEASONS,
  SIZE_GROUPS,
  SUBCLASSES,
  SUPPLIERS,
} from './demoNames';
import { makeDict, type Unit } from './seedUnit';

/** The points from which on each level of membership holds. */
const LEVEL_SCORES = ['0', '500', '2000', '5000', '20000'];

/**
 * Spread into both the brand's and the cost price ratios, so the two rules round alike.
 */
const ROUND_TO_NINE = { priceIntegerMethod: 'custom', mantissa: 9 };
/** By which prices follow from the tag price, where the shop works them out like that. */
const BRAND_RATIOS = { purPrice: 0.4, stdprice1: 0.9, stdprice2: 0.85, ...ROUND_TO_NINE };
/** Members pay 95 % of the retail price, in whole money. */
const MEMBER_PRICE = {
  isShow: 1,
  autoCountSalesPrice: 1,
  srcPriceType: 1,
  discount: 0.95,
  fixedNum: 0,
  isRound: 1,
};
/** The same from the purchase price. */
const COST_RATIOS = { stdprice1: 2.4, stdprice2: 2.2, stdprice3: 1.5, ...ROUND_TO_NINE };

/**
 * Returns code values and not record ids, as those are what the styles refer to. Each group is
 * added before its entries, which need its code as their parent.
 */
function makeDictionaries(unit: Unit) {
  const add = makeDict(unit);
  const colorGroup = add(DictType.colorGroup, '常用色');
  add(DictType.colorGroup, '旧色系', { flag: 0 });
  // The colour value is kept beside the code because `addStyle` builds the picture's name from it.
  const colors = COLORS.map(([name, rgb]) => ({
    rgb,
    code: add(DictType.color, name, { parentCode: colorGroup.codeValue, rgb }).codeValue as number,
  }));
  // Services are saved with these two codes.
  const anyColor = add(DictType.color, '均色', {
    codeValue: 1,
    parentCode: colorGroup.codeValue,
    props: JSON.stringify({ type: 'js' }),
  });
  const sizes: Record<string, number[]> = {};
  // Codes stay in the order of the entries, which `addStyle` relies on when it cuts a run of
  // neighbouring sizes.
  for (const [name, entries] of Object.entries(SIZE_GROUPS)) {
    const group = add(DictType.sizeGroup, name);
    sizes[name] = entries.map(
      (size) => add(DictType.size, size, { parentCode: group.codeValue }).codeValue,
    );
  }
  const anySizeGroup = add(DictType.sizeGroup, '均码');
  const anySize = add(DictType.size, '均码', {
    codeValue: 8,
    parentCode: anySizeGroup.codeValue,
    props: JSON.stringify({ type: 'jm' }),
  });
  // A code that isn't the id, as in shops that have been running for years.
  const ownCode = (typeId: number, index: number) => ({ codeValue: typeId * 1000 + index + 1 });
  // Every syllable is paired with every other and with itself, so 10 syllables would make 100 more
  // brands. They only lengthen the list: the styles draw from `BRANDS` alone.
  const more = BRAND_SYLLABLES.flatMap((a) => BRAND_SYLLABLES.map((b) => `${a}${b}服饰`));
  // The first brand alone carries price ratios; for the others `false` is spread, which adds
  // nothing.
  const brands = [...BRANDS, ...more].map(
    (name, index) =>
      add(DictType.brand, name, {
        ...ownCode(DictType.brand, index),
        ...(!index && { props: JSON.stringify(BRAND_RATIOS) }),
      }).codeValue as number,
  );
  const seasons = SEASONS.map(
    (name, index) =>
      add(DictType.season, name, ownCode(DictType.season, index)).codeValue as number,
  );
  // The first unit is the default one. `UNIT_OF_SHAPE` refers to these by position, so their order
  // matters.
  const units = ['件', '条', '双', '个'].map(
    (name, index) =>
      add(DictType.unit, name, { props: JSON.stringify({ isDef: index ? '0' : '1' }) })
        .codeValue as number,
  );
  // The codes 1 to 5 match the fields `stdprice1` to `stdprice5`. The first three are in force,
  // and the second follows the member rule.
  for (const [index, name] of ['零售价', '会员价', '批发价', '直播价', '内购价'].entries()) {
    const number = { codeValue: index + 1, bizCode: String(index + 1) };
    const rules = index === 1 && { props: JSON.stringify(MEMBER_PRICE) };
    add(DictType.priceType, name, { ...number, ...rules, flag: index < 3 ? 1 : 0 });
  }
  // Each level takes off three points more: 1, 0.97, 0.94, 0.91, 0.88. Rounding keeps stray binary
  // fractions out of the stored text.
  for (const [index, name] of ['普通会员', '银卡', '金卡', '铂金卡', '黑金卡'].entries()) {
    const props = { discount: round(1 - index * 0.03, 2), scoreValueClause: LEVEL_SCORES[index] };
    add(DictType.vipRank, name, { codeValue: index, props: JSON.stringify(props) });
  }
  // In the same order as the services at the end of `makeGoods`, which look up their class by
  // position.
  const servClasses = ['改衣服务', '洗护服务'].map(
    (name) => add(DictType.servClass, name).codeValue as number,
  );
  for (const [index, name] of ['房租收入', '废品收入', '其他收入'].entries()) {
    add(DictType.income, name, { bizCode: `in${index + 1}` });
  }
  for (const [index, name] of ['房租', '水电费', '工资', '包装物料', '其他支出'].entries()) {
    add(DictType.expense, name, { bizCode: `out${index + 1}` });
  }
  // Not part of the returned `colors`, so no style is given this disabled colour.
  add(DictType.color, '荧光绿', { parentCode: colorGroup.codeValue, flag: 0 });
  const entriesOf = (lists: Record<string, string[]>) =>
    Object.entries(lists).map(([field, entries]) => {
      // The field's name leads to its dictionary once a final `Id` is dropped: `brandId` would
      // give `brand`.
      const typeId = DictType[field.replace(/Id$/, '') as DictKey];
      return { field, typeId, codes: entries.map((name) => add(typeId, name).codeValue as number) };
    });
  const properties = entriesOf(PROPERTIES);
  const materials = entriesOf(MATERIALS);
  // The codes are text, as numbers would lose their leading zeros.
  for (const [code, name, negative] of [
    ['66666', '积分抵扣', 1],
    ['00000', '优惠', 1],
    ['00008', '其他费用', 0],
    ['00010', '扫码移除', 0],
  ] as const) {
    insert('specialGoods', { code, name, negative, scoreCount: 1 }, unit.session);
  }
  return {
    colors,
    sizes,
    anyColor,
    anySize,
    brands,
    seasons,
    units,
    servClasses,
    properties,
    materials,
  };
}

function makeClasses({ session }: Unit) {
  // The cost ratios go to the class named like the first of `CLASSES`. A first-level class is
  // always marked as having children, a lower one only if `SUBCLASSES` lists it.
  const add = (name: string, parentId: number, level: number, showOrder: number) =>
    insert(
      'dres_style_class',
      {
        ...(name === CLASSES[0].name && { calcPriceConfig: COST_RATIOS }),
        name,
        namePy: initials(name),
        parentId,
        hasChild: level === 1 || name in SUBCLASSES ? 1 : 0,
        level,
        rem: '',
        showOrder,
      },
      session,
    ).id;
  // Several classes can name the same parent. It is added when first met, takes its place in the
  // order from that class, and is reused afterwards.
  const parents = new Map<string, number>();
  const classes = CLASSES.map(({ name, parent }, index) => {
    if (!parents.has(parent)) parents.set(parent, add(parent, 0, 1, index));
    return add(name, parents.get(parent) as number, 2, index);
  });
  // One flat list over all classes. `makeGoods` takes its first three entries by position, so a
  // change in the order of `CLASSES` or `SUBCLASSES` moves those styles.
  const subclasses = CLASSES.flatMap(({ name }, index) =>
    (SUBCLASSES[name] ?? []).map((sub, order) => add(sub, classes[index], 3, order)),
  );
  return { classes, subclasses };
}

/**
 * Positions in the list of units: 1 is 条, 2 is 双 and 3 is 个. A shape that isn't listed falls back
 * to 0, 件.
 */
const UNIT_OF_SHAPE: Record<string, number> = { trousers: 1, skirt: 1, dress: 1, shoe: 2, bag: 3 };

export function makeGoods(unit: Unit, suppliers: Rec<'sc_org_supp'>[], count: number) {
  const { session } = unit;
  // The fixed seed repeats the same choices on every run. Only the dates move, as they are counted
  // back from today.
  const random = seededRandom(7);
  const dict = makeDictionaries(unit);
  const { classes, subclasses } = makeClasses(unit);
  // Twelve digits, the length of an EAN-13 code before its check digit. The counter runs across
  // all styles, so no two variants share a barcode.
  let barcode = 690_000_000_000;

  // One variant for each pair of colour and size: 3 colours in 5 sizes make 15.
  const addDetails = (spu: Rec<'dres_style'>, colorIds: number[], sizeIds: number[]) => {
    for (const colorId of colorIds) {
      for (const sizeId of sizeIds) {
        barcode += 1;
        const sku = { tenantSpuId: spu.id, colorId, sizeId };
        insert('dres_style_detail', { ...sku, barcode: withCheckDigit(`${barcode}`) }, session);
        // Styles priced as a whole need no prices of their own for each variant.
        if (!spu.priceBySku) continue;
        // The last size costs 20 more in each of the price fields, so with a retail price of 199
        // it sells at 219.
        const dearer = sizeId === sizeIds.at(-1) ? 20 : 0;
        const prices = Object.fromEntries(
          ([1, 2, 3, 4, 5] as const).map((type) => [
            `stdprice${type}`,
            (spu[`stdprice${type}`] ?? 0) + dearer,
          ]),
        );
        const { purPrice, discount } = spu;
        insert('dres_shop_sku', { ...sku, ...prices, purPrice, discount }, session);
      }
    }
  };

  /** Every third style is described by no more than its name. */
  const describedBy = (index: number) => {
    if (index % 3 === 2) return {};
    // Positions 0 and 1 get the first code, 3 and 4 the second, and so on, starting again at the
    // end of the list.
    const pick = (codes: number[]) => codes[Math.floor(index / 3) % codes.length];
    return {
      ...Object.fromEntries(dict.properties.map(({ field, codes }) => [field, pick(codes)])),
      spuProps: dict.materials.map(({ typeId, codes }) => ({
        propTypeId: typeId,
        propId: pick(codes),
      })),
    };
  };

  // `fields` is spread last and replaces anything worked out here. Derived prices don't follow: a
  // replaced `stdprice1` leaves the purchase price at 42 % of the drawn one.
  const addStyle = (index: number, fields: Partial<Rec<'dres_style'>> = {}) => {
    const { shape, sizes, price, words, name } = CLASSES[index % CLASSES.length];
    // Rounds to tens and adds 9, so retail prices end in nine: 234 becomes 239, and 235 becomes
    // 249.
    const retail = Math.round(random.int(...price) / 10) * 10 + 9;
    const first = random.int(0, dict.colors.length - 1);
    // Steps of four keep the colours of a style apart. With 10 colours the offsets are 0, 4, 8, 2
    // and 6; a list of 4, 8, 12 or 16 colours could bring one back and double its variants.
    const colors = Array.from(
      { length: random.int(3, 5) },
      (_, step) => dict.colors[(first + step * 4) % dict.colors.length],
    );
    // Leaves out the first size or not, and ends after the fifth or the sixth, which makes four to
    // six sizes if the group has that many.
    const sizeIds = dict.sizes[sizes].slice(random.int(0, 1), random.int(5, 6));
    const marketDate = daysAgo(random.int(20, 400));
    // Moves on to the next word after each full round of the classes, so styles of one class get
    // different names until its words run out.
    const title = `${words[Math.floor(index / CLASSES.length) % words.length]}${name}`;
    // Twelve letters share each number: position 0 is A1001, 11 is N1001 and 12 is A1002. For a
    // retail price of 239 the purchase price is 100, and the second and third prices are 227 and
    // 155.
    const style = {
      code: `${'ABCDEFGHKLMN'[index % 12]}${1001 + Math.floor(index / 12)}`,
      name: title,
      codepy: initials(title),
      colorIds: colors.map(({ code }) => code).join(),
      sizeIds: sizeIds.join(),
      classId: classes[index % classes.length],
      brandId: dict.brands[random.int(0, BRANDS.length - 1)],
      suppId: suppliers[random.int(0, suppliers.length - 1)].id,
      unit: dict.units[UNIT_OF_SHAPE[shape] ?? 0],
      season: dict.seasons[random.int(0, 3)],
      year: marketDate.slice(0, 4),
      marketDate,
      createdDate: `${marketDate} 09:30:00`,
      purPrice: Math.round(retail * 0.42),
      stdprice1: retail,
      stdprice2: Math.round(retail * 0.95),
      stdprice3: Math.round(retail * 0.65),
      stdprice4: 0,
      stdprice5: 0,
      discount: 1,
      special: 0,
      docId: `goods-${shape}-${colors[0].rgb}`,
      barCode: '',
      gbCode: '',
      rem: '',
      servFlag: 0,
      servClass: 0,
      priceBySku: 0,
      isPublic: 1,
      ...describedBy(index),
      ...fields,
    };
    // The id is worked out before the insert because `tenantSpuId` has to equal it. With no
    // records yet it starts at 1.
    const id = (value('SELECT max(id) FROM rec') ?? 0) + 1;
    const spu = insert('dres_style', { id, tenantSpuId: id, ...style }, session);
    // Reads the lists from the finished style, so a colour or size replaced through `fields` also
    // decides which variants are made.
    addDetails(spu, style.colorIds.split(',').map(Number), style.sizeIds.split(',').map(Number));
  };

  const oneColor = { colorIds: String(dict.anyColor.codeValue) };
  const oneSize = { sizeIds: String(dict.anySize.codeValue) };
  // The keys are positions in the loop below; those not under `count` have no effect.
  const special: Record<number, Partial<Rec<'dres_style'>>> = {
    3: oneColor,
    11: { ...oneColor, ...oneSize },
    14: { special: 1, stdprice1: 59, stdprice2: 59 },
    16: { priceBySku: 1 },
    23: oneSize,
    25: { special: 1, stdprice1: 99, stdprice2: 99 },
    30: { flag: 0 },
    31: { flag: 0 },
    // What was entered in a hurry.
    33: { classId: 0 },
    34: { brandId: 0 },
    35: { season: 0 },
    37: { suppId: 0 },
    38: { docId: '' },
    // Nearly, and already, at the end of their sale.
    39: { saleEndDate: `${daysAgo(-3)} 00:00:00` },
    40: { saleEndDate: `${daysAgo(9)} 00:00:00` },
    41: { saleEndDate: `${daysAgo(0)} 00:00:00` },
    42: { saleEndDate: `${daysAgo(-7)} 00:00:00` },
    43: { discount: 0.9 },
    44: { discount: 0.8 },
    // Below the classes of the second level.
    48: { classId: subclasses[0] },
    60: { classId: subclasses[1] },
    67: { classId: subclasses[2] },
  };
  // Positions without an entry pass `undefined`, which the default of `fields` turns into an empty
  // object.
  for (let index = 0; index < count; index += 1) addStyle(index, special[index]);
  const services = [
    { code: 'FW001', name: '修改裤长', stdprice1: 20, stdprice2: 15, stdprice3: 20 },
    { code: 'FW002', name: '大衣干洗', stdprice1: 45, stdprice2: 40, stdprice3: 45 },
  ];
  for (const [index, service] of services.entries()) {
    // Position 2 is one that `describedBy` leaves bare, so a service gets no properties or
    // materials. As these calls come after the loop, their draws leave the goods unchanged.
    addStyle(2, {
      ...oneColor,
      ...oneSize,
      ...service,
      codepy: initials(service.name),
      servFlag: 1,
      servClass: dict.servClasses[index],
      classId: 0,
      brandId: 0,
      purPrice: 0,
      docId: '',
    });
  }
}

export function makeSuppliers({ session }: Unit) {
  // The first supplier alone has price ratios, here as JSON text, whereas the class in
  // `makeClasses` is given the object itself.
  return SUPPLIERS.map((name, index) =>
    insert(
      'sc_org_supp',
      {
        name,
        nameShort: name.slice(0, 4),
        namePy: initials(name),
        telephone: `1390571${String(1000 + index * 37)}`,
        traderKind: 1,
        remark: '',
        birthMd: '',
        fileId: '',
        openId: '',
        targetSn: '',
        calcPriceConfig: index ? '' : JSON.stringify(COST_RATIOS),
      },
      session,
    ),
  );
}
