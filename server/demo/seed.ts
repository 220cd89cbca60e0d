import { parseArgs } from 'node:util';
import { round } from '../../src/core/numbers/DecimalMath';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { UserParamKeys } from '../../src/core/parameters/UserParamKeys';
import { type DictKey, DictType } from '../../src/db/DictType';
import { ActivityType } from '../../src/marketing/activities/activityRule';
import { writeSuggestions } from '../ai/operationMessages';
import { saveParam } from '../core/params';
import { hashPassword } from '../core/people/passwords';
import type { Form, Session } from '../core/people/session';
import { changeSmsBalance } from '../core/people/smsBalance';
import { initials } from '../core/places/pinyin';
import { seededRandom } from '../core/random';
import {
  closeDb,
  FILE_VERSION,
  noteFileVersion,
  openDb,
  transaction,
  value,
} from '../core/records/db';
import { dateText, insert, type Rec, records, update } from '../core/records/record';
import { withCheckDigit } from '../goods/withCheckDigit';
import { dropPassword, findLogin, replacePassword } from '../login/accounts';
import { settleLevels } from '../points/vipLevels';
import { saveGoals } from '../staff/goals';
import { upgradeFile } from '../upgradeFile';
import {
  BRAND_SYLLABLES,
  BRANDS,
  CLASSES,
  COLORS,
  GIVEN_NAMES,
  MATERIALS,
  PROPERTIES,
  SEASONS,
  SIZE_GROUPS,
  SUBCLASSES,
  SUPPLIERS,
  SURNAMES,
} from './demoNames';
import { renewOffers, seedActivities } from './seedActivities';
import { seedAsking } from './seedAsking';
import { type BillOptions, seedBills } from './seedBills';
import { joinInChain, seedChain } from './seedChain';
import { seedCoupons } from './seedCoupons';
import { seedCustomerCare } from './seedCustomerCare';
import { seedDistributions } from './seedDistributions';
import { askForReports, seedFirstSteps } from './seedFirstSteps';
import { seedGetGoods, seedTradeInGot } from './seedGetGoods';
import { seedGoodsBatches } from './seedGoodsBatches';
import { seedMallPrices } from './seedMallPrices';
import { seedMemberships } from './seedMemberships';
import { forgetMessages, seedMessages } from './seedMessages';
import { leaveWithoutOnlinePay, makeOnlinePay } from './seedOnlinePay';
import { describeCustomers, describeSuppliers } from './seedParties';
import { makePrinters } from './seedPrinters';
import { seedReferrals } from './seedReferrals';
import { seedRestingGoods } from './seedRestingGoods';
import { makeScanners } from './seedScanners';
import { seedAttendance } from './seedStaff';
import { seedStickers } from './seedStickers';
import { seedStockWarnings } from './seedStockWarnings';
import { seedTryOns } from './seedTryOns';
import {
  makeAccounts,
  makeDict,
  makeParams,
  makeRoles,
  makeStaff,
  makeUnit,
  type Unit,
} from './seedUnit';
import { seedUpstreams } from './seedUpstreams';
import { seedWholesaler } from './seedWholesaler';
import { speakEnglish } from './speakEnglish';

const DAY_MS = 24 * 60 * 60 * 1000;
const STANDARD_PASSWORD = 'Quillo2026';
const password = process.env.DEMO_PASSWORD || STANDARD_PASSWORD;

/** Who can log in to the demonstration shop. */
export const demoLogins = [
  { who: '老板', account: '13800000001', password },
  { who: '店长', account: '13800000002', password },
  { who: '店员', account: '13800000003', password },
  { who: '收货员', account: '13800000009', password },
  { who: '拿货账号', account: '13800000013', password },
];

export const daysAgo = (days: number) => dateText(new Date(Date.now() - days * DAY_MS));

/** What the demonstration shop can speak. */
export type DemoLanguage = 'zh' | 'en';

export interface SeedOptions extends BillOptions {
  language?: DemoLanguage;
  styles: number;
  customers: number;
}

/** The points from which on each level of membership holds. */
const LEVEL_SCORES = ['0', '500', '2000', '5000', '20000'];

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

function makeDictionaries(unit: Unit) {
  const add = makeDict(unit);
  const colorGroup = add(DictType.colorGroup, '常用色');
  add(DictType.colorGroup, '旧色系', { flag: 0 });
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
  const more = BRAND_SYLLABLES.flatMap((a) => BRAND_SYLLABLES.map((b) => `${a}${b}服饰`));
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
  const units = ['件', '条', '双', '个'].map(
    (name, index) =>
      add(DictType.unit, name, { props: JSON.stringify({ isDef: index ? '0' : '1' }) })
        .codeValue as number,
  );
  for (const [index, name] of ['零售价', '会员价', '批发价', '直播价', '内购价'].entries()) {
    const number = { codeValue: index + 1, bizCode: String(index + 1) };
    const rules = index === 1 && { props: JSON.stringify(MEMBER_PRICE) };
    add(DictType.priceType, name, { ...number, ...rules, flag: index < 3 ? 1 : 0 });
  }
  for (const [index, name] of ['普通会员', '银卡', '金卡', '铂金卡', '黑金卡'].entries()) {
    const props = { discount: round(1 - index * 0.03, 2), scoreValueClause: LEVEL_SCORES[index] };
    add(DictType.vipRank, name, { codeValue: index, props: JSON.stringify(props) });
  }
  const servClasses = ['改衣服务', '洗护服务'].map(
    (name) => add(DictType.servClass, name).codeValue as number,
  );
  for (const [index, name] of ['房租收入', '废品收入', '其他收入'].entries()) {
    add(DictType.income, name, { bizCode: `in${index + 1}` });
  }
  for (const [index, name] of ['房租', '水电费', '工资', '包装物料', '其他支出'].entries()) {
    add(DictType.expense, name, { bizCode: `out${index + 1}` });
  }
  add(DictType.color, '荧光绿', { parentCode: colorGroup.codeValue, flag: 0 });
  const entriesOf = (lists: Record<string, string[]>) =>
    Object.entries(lists).map(([field, entries]) => {
      const typeId = DictType[field.replace(/Id$/, '') as DictKey];
      return { field, typeId, codes: entries.map((name) => add(typeId, name).codeValue as number) };
    });
  const properties = entriesOf(PROPERTIES);
  const materials = entriesOf(MATERIALS);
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
  const parents = new Map<string, number>();
  const classes = CLASSES.map(({ name, parent }, index) => {
    if (!parents.has(parent)) parents.set(parent, add(parent, 0, 1, index));
    return add(name, parents.get(parent) as number, 2, index);
  });
  const subclasses = CLASSES.flatMap(({ name }, index) =>
    (SUBCLASSES[name] ?? []).map((sub, order) => add(sub, classes[index], 3, order)),
  );
  return { classes, subclasses };
}

const UNIT_OF_SHAPE: Record<string, number> = { trousers: 1, skirt: 1, dress: 1, shoe: 2, bag: 3 };

function makeGoods(unit: Unit, suppliers: Rec<'sc_org_supp'>[], count: number) {
  const { session } = unit;
  const random = seededRandom(7);
  const dict = makeDictionaries(unit);
  const { classes, subclasses } = makeClasses(unit);
  let barcode = 690_000_000_000;

  const addDetails = (spu: Form, colorIds: number[], sizeIds: number[]) => {
    for (const colorId of colorIds) {
      for (const sizeId of sizeIds) {
        barcode += 1;
        const sku = { tenantSpuId: spu.id, colorId, sizeId };
        insert('dres_style_detail', { ...sku, barcode: withCheckDigit(`${barcode}`) }, session);
        if (!spu.priceBySku) continue;
        const dearer = sizeId === sizeIds.at(-1) ? 20 : 0;
        const prices = Object.fromEntries(
          [1, 2, 3, 4, 5].map((type) => [`stdprice${type}`, spu[`stdprice${type}`] + dearer]),
        );
        const { purPrice, discount } = spu;
        insert('dres_shop_sku', { ...sku, ...prices, purPrice, discount }, session);
      }
    }
  };

  /** Every third style is described by no more than its name. */
  const describedBy = (index: number) => {
    if (index % 3 === 2) return {};
    const pick = (codes: number[]) => codes[Math.floor(index / 3) % codes.length];
    return {
      ...Object.fromEntries(dict.properties.map(({ field, codes }) => [field, pick(codes)])),
      spuProps: dict.materials.map(({ typeId, codes }) => ({
        propTypeId: typeId,
        propId: pick(codes),
      })),
    };
  };

  const addStyle = (index: number, fields: Form = {}) => {
    const { shape, sizes, price, words, name } = CLASSES[index % CLASSES.length];
    const retail = Math.round(random.int(...price) / 10) * 10 + 9;
    const first = random.int(0, dict.colors.length - 1);
    const colors = Array.from(
      { length: random.int(3, 5) },
      (_, step) => dict.colors[(first + step * 4) % dict.colors.length],
    );
    const sizeIds = dict.sizes[sizes].slice(random.int(0, 1), random.int(5, 6));
    const marketDate = daysAgo(random.int(20, 400));
    const title = `${words[Math.floor(index / CLASSES.length) % words.length]}${name}`;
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
    const id = (value('SELECT max(id) FROM rec') ?? 0) + 1;
    const spu = insert('dres_style', { id, tenantSpuId: id, ...style }, session);
    addDetails(spu, style.colorIds.split(',').map(Number), style.sizeIds.split(',').map(Number));
  };

  const oneColor = { colorIds: String(dict.anyColor.codeValue) };
  const oneSize = { sizeIds: String(dict.anySize.codeValue) };
  const special: Record<number, Form> = {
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
  for (let index = 0; index < count; index += 1) addStyle(index, special[index]);
  const services = [
    { code: 'FW001', name: '修改裤长', stdprice1: 20, stdprice2: 15, stdprice3: 20 },
    { code: 'FW002', name: '大衣干洗', stdprice1: 45, stdprice2: 40, stdprice3: 45 },
  ];
  for (const [index, service] of services.entries()) {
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

function makeSuppliers({ session }: Unit) {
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

function makeCustomers({ session, shops }: Unit, count: number) {
  const random = seededRandom(11);
  for (let index = 0; index < count; index += 1) {
    const name = random.pick(SURNAMES) + random.pick(GIVEN_NAMES);
    const rank = Math.min(4, Math.floor(random.next() ** 2 * 5));
    const year = random.int(1965, 2004);
    const birthday = dateText(new Date(year, random.int(0, 11), random.int(1, 28)));
    insert(
      'sc_user_cust',
      {
        createdDate: `${daysAgo(random.int(0, 500))} 11:20:00`,
        shopId: shops[index % shops.length].id,
        userName: name,
        namePy: initials(name),
        mobile: `139${String(10_000_000 + index * 7919)}`,
        birthday,
        rank,
        // Every tenth gets what his level gives.
        discount: index % 10 === 9 ? 0 : 1 - rank * 0.03,
        priceType: 1,
        traderKind: 2,
        typeId: 1,
        code: `V${String(index + 1).padStart(5, '0')}`,
        avatar: '',
        rem: '',
      },
      session,
    );
  }
}

/** With one running, no new sale could be changed any more. */
function makeMultiPoints({ session }: Unit) {
  const acts = [
    { actName: '新春三倍积分', ruleValue: 3, from: -30, to: -37 },
    { actName: '换季双倍积分', ruleValue: 2, from: 60, to: 54 },
  ];
  for (const { from, to, ...act } of acts) {
    const days = { startDate: `${daysAgo(from)} 00:00:00`, endDate: `${daysAgo(to)} 23:59:59` };
    insert('multiPoints', { ...act, ...days }, session);
  }
}

/** Messages to send, what two people are to sell, and an account that still has no password. */
function makeSettings({ session }: Unit) {
  insert('logistics', { name: '顺丰速运', code: 'SF', telephone: '95338', remark: '' }, session);
  changeSmsBalance(500, '充值50元', session);
  changeSmsBalance(-36, '会员生日祝福', session);
  saveParam('unit', session.unitId, 'rofa_enable_achieve_goal', '1', session);
  const year = new Date().getFullYear();
  for (const [userId, goal] of [
    [102, 60_000],
    [103, 45_000],
  ]) {
    saveGoals({ userId, shopId: session.shopId, year, months: Array(12).fill(goal) }, session);
  }
  dropPassword(findLogin('13800000010'));
}

/** Vouchers that customers bought elsewhere: the code is typed where a sale is paid. */
const VOUCHERS = [
  { code: '880100', title: '100元代金券', dealMarketPrice: 100, count: 3 },
  { code: '880050', title: '50元代金券', dealMarketPrice: 50, count: 5 },
];

/** From 300.00 on, 5% of what a customer pays comes back as gift money. */
const CASH_BACK = {
  execVal: { execType: 31, execOther: [{ num: 300, value: 5 }] },
  shopIds: '-1',
  spuRange: 1,
  spuList: [],
  includeGiftPay: 0,
  roundMode: 1,
};

/** Who pays in much gets something on top. */
const RECHARGE_GIFTS = {
  roundMode: '4',
  execVal: {
    execType: 32,
    execOther: [
      { num: 300, value: 20, score: 0, desc: '充300送20元' },
      { num: 500, value: 50, score: 100, desc: '充500送50元、100积分' },
      { num: 1000, value: 120, score: 300, desc: '充1000送120元、300积分' },
    ],
  },
};

/** A discount on a few goods that runs for a month. */
function makeDiscount({ session }: Unit) {
  const goods = records('dres_style', { flag: 1, special: 0, servFlag: 0 }, session);
  const spuList = goods.slice(100, 104).map(({ id }) => ({
    spuId: id,
    execVal: { execType: 1, execNum: 8 },
  }));
  if (!spuList.length) return;
  const act = { actName: '本周精选8折', actType: ActivityType.timeLimitDiscount, shopIds: '-1' };
  const time = { startDate: `${daysAgo(2)} 00:00:00`, endDate: `${daysAgo(-28)} 23:59:59` };
  insert('activity', { ...act, ...time, spuRange: 3, spuList }, session);
}

function makeOffers({ session, shops }: Unit) {
  for (const { id: shopId } of shops)
    insert('rechargeRule', { ...RECHARGE_GIFTS, shopId }, session);
  for (const voucher of VOUCHERS) insert('grouponCoupon', voucher, session);
  insert('cashBackRule', CASH_BACK, session);
}

export function seedShop({ styles, customers, sales }: SeedOptions) {
  const hash = hashPassword(password);
  const main = makeUnit(1, '木子服饰', ['人民路店', '万象城店']);
  const roles = makeRoles(main);
  saveParam('role', roles.seller.id, RoleParamKeys.ONLY_SHOW_OWN_SALES, '1', main.session);
  const { rofa_spu_list_stat_all_shop: showsAllShops } = RoleParamKeys;
  saveParam('role', roles.manager.id, showsAllShops, '1', main.session);
  for (const { id } of [roles.clerk, roles.trainee, roles.seller]) {
    saveParam('role', id, RoleParamKeys.SALES_MIN_DISCOUNT, '0.7', main.session);
  }
  // He takes goods in and counts them without being told what there should be.
  saveParam('role', roles.receiver.id, RoleParamKeys.ENABLE_HIDE_BILL_STORAGE, '1', main.session);
  const [first, second] = main.shops;
  const one = [first];
  makeStaff(
    main,
    [
      { id: 101, name: '李木子', mobile: '13800000001', role: roles.boss, shops: main.shops },
      { id: 102, name: '陈静', mobile: '13800000002', role: roles.manager, shops: main.shops },
      { id: 103, name: '王小燕', mobile: '13800000003', role: roles.clerk, shops: one },
      { id: 104, name: '周敏', mobile: '13800000004', role: roles.clerk, shops: [second] },
      { id: 105, name: '吴婷', mobile: '13800000005', role: roles.trainee, shops: one },
      {
        id: 106,
        name: '赵磊',
        mobile: '13800000006',
        role: roles.clerk,
        shops: one,
        extProps: { commonIndustry: 0 },
      },
      {
        id: 107,
        name: '孙慧',
        mobile: '13800000007',
        role: roles.clerk,
        shops: [second],
        sessionLimit: 1,
      },
      {
        id: 108,
        name: '郑洁',
        mobile: '13800000008',
        shops: one,
        role: [roles.clerk, roles.warehouse],
      },
      { id: 118, name: '许琴', mobile: '13800000018', role: roles.clerk, shops: one, flag: 0 },
      { id: 119, name: '何叶', mobile: '', role: roles.clerk, shops: one, hasNoLogin: true },
      { id: 109, name: '何平', mobile: '13800000009', role: roles.receiver, shops: one },
      { id: 110, name: '唐果', mobile: '13800000010', role: roles.seller, shops: one },
      { id: 111, name: '沈悦', mobile: '13800000011', role: roles.deputy, shops: one },
      {
        id: 112,
        name: '林佳',
        mobile: '13800000012',
        role: roles.boss,
        shops: main.shops,
        extProps: { demoFlag: 1 },
      },
    ],
    hash,
  );
  insert('role', { name: '兼职', code: 'partTime', sysFlag: 0, funcs: [], flag: 0 }, main.session);
  seedAttendance(main, records('hr_staff', { flag: 1, shopId: first.id }, main.session));

  const other = makeUnit(2, '小树苗童装', ['解放街店']);
  const rolesThere = makeRoles(other);
  const both = { role: rolesThere.boss, shops: other.shops };
  makeStaff(other, [
    { id: 201, name: '李木子', mobile: '13800000001', ...both },
    // She shows the application to others, with these shops as samples.
    { id: 202, name: '林佳', mobile: '13800000012', extProps: { demoFlag: 1 }, ...both },
    // Their boss lets them in from here or from there.
    ...['沈小满', '顾青'].map((name, index) => ({
      id: 203 + index,
      name,
      mobile: '',
      role: rolesThere.clerk,
      shops: other.shops,
      hasNoLogin: true,
    })),
  ]);
  // Its staff have no phones of their own.
  saveParam('unit', other.session.unitId, 'rofa_auth_without_mobile', '1', other.session);

  for (const unit of [main, other]) {
    makeParams(unit);
    makeAccounts(unit);
    makeGoods(unit, makeSuppliers(unit), unit === main ? styles : 24);
    makeCustomers(unit, unit === main ? customers : 20);
    makeOffers(unit);
    seedBills(unit.session, { sales: unit === main ? sales : 30 });
    settleLevels(unit.session);
  }
  // Some of what is no longer sold still hangs in the shop.
  const leftOver = records('dres_style', { flag: 1, servFlag: 0 }, main.session)[45];
  if (leftOver) update('dres_style', leftOver.id, { flag: 0 }, main.session);
  const staff = records('hr_staff', { flag: 1 }, main.session);
  describeCustomers(main, staff);
  describeSuppliers(main);
  seedCustomerCare(main);
  saveParam('unit', main.session.unitId, 'rofa_enable_image_search_spu', '1', main.session);
  makeDiscount(main);
  seedActivities(main.session);
  makeMultiPoints(main);
  makePrinters(main, other, 103);
  makeOnlinePay(main);
  leaveWithoutOnlinePay(other);
  const wholesaler = seedWholesaler(main, hash);
  makeSettings(main);
  joinInChain([main, other]);
  askForReports(other);
  // The deputy has kept the older pages of customers.
  saveParam('user', 111, UserParamKeys.rofa_new_cust_front, '0', main.session);
  if (sales === undefined) {
    seedChain(main, other);
    seedGoodsBatches(main);
    seedRestingGoods(main);
    seedStockWarnings(main.session, other.session);
    makeScanners(main);
  }
  seedCoupons(main.session);
  const { office, knitter } = seedUpstreams([main, other], wholesaler, hash);
  if (sales === undefined) seedDistributions(main, office);
  seedAsking(main, office, wholesaler, sales === undefined);
  seedGetGoods(main, wholesaler, roles.boss, hash);
  if (sales === undefined) seedTradeInGot(main, knitter);
  forgetMessages();
  if (sales === undefined) {
    seedReferrals(main.session);
    seedMessages(main);
    seedMemberships(main.session);
    writeSuggestions(main.session);
    seedTryOns(main.session);
  }
  seedStickers(main.session, other.session);
  seedFirstSteps(main, 101);
  seedMallPrices(other);
}

const MOST_MISSED_DAYS = 31;

/** Once its goods and bills are cleared, the shop is its owner's, and nothing is made up there. */
const isDemo = () =>
  value(
    `SELECT count(*) FROM (
       SELECT 1 FROM rec WHERE kind = 'sale' AND unitId = 1 AND flag = 1
         AND json_extract(data, '$.hashKey') LIKE 'demo %' LIMIT 1
     )`,
  ) === 1;

/** A shop in which nobody worked for some days went on selling: no page is empty a month later. */
function goOn() {
  const last = value<string>('SELECT max(proDate) FROM sold WHERE unitId = 1');
  const days = last ? Math.floor((Date.now() - Date.parse(last)) / DAY_MS) : 0;
  if (days < 2 || !isDemo()) return;
  const session: Session = {
    id: '',
    unitId: 1,
    shopId: 11,
    userId: 101,
    isBoss: true,
    origin: '',
  };
  seedBills(session, { missedDays: Math.min(days, MOST_MISSED_DAYS) });
  renewOffers(session);
}

/** A new file gets the demonstration shop. */
export function prepareShop({ language, ...options }: Partial<SeedOptions> = {}) {
  if (value('SELECT count(*) FROM rec')) {
    upgradeFile();
    if (password !== STANDARD_PASSWORD) replacePassword(STANDARD_PASSWORD, password);
    goOn();
    return;
  }
  transaction(() => {
    seedShop({ styles: 300, customers: 240, ...options });
    if (language === 'en') speakEnglish();
    noteFileVersion(FILE_VERSION);
  });
}

// "npx tsx server/seed.ts --styles 5000 --sales 20000" makes a shop for benchmarks in the file DB.
if (process.argv[1] === __filename) {
  const { values } = parseArgs({
    options: {
      styles: { type: 'string' },
      sales: { type: 'string' },
      customers: { type: 'string' },
    },
  });
  const sizes = Object.entries(values).map(([name, size]) => [name, Number(size)]);
  openDb(process.env.DB ?? '.data/bench.db');
  prepareShop(Object.fromEntries(sizes));
  closeDb();
}
