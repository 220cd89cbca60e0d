/*
 * Fills an empty database with a demonstration business of two units, and lets that business go on
 * when the file is opened again later. prepareShop decides by the number of records: an empty file
 * is seeded through seedShop in one transaction, while a filled one is upgraded and may sell on
 * through goOn. seedShop calls the seeders in a fixed order, because later ones look up the staff,
 * goods, accounts and customers that earlier ones inserted. An undefined sales count asks for the
 * whole demonstration; a number asks for bulk and leaves out a good part of the extras.
 */
import { parseArgs } from 'node:util';
import { RoleParamKeys } from '../../src/core/parameters/RoleParamKeys';
import { UserParamKeys } from '../../src/core/parameters/UserParamKeys';
import { ActivityType } from '../../src/marketing/activities/activityRule';
import { writeSuggestions } from '../ai/operationMessages';
import { saveParam } from '../core/params';
import { hashPassword } from '../core/people/passwords';
import type { Session } from '../core/people/session';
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
import { dateText, daysAgo, insert, records, update } from '../core/records/record';
import { nameOwnTransfers } from '../finance/ownTransfers';
import { dropPassword, findLogin, replacePassword } from '../login/accounts';
import { settleLevels } from '../points/vipLevels';
import { saveGoals } from '../staff/goals';
import { upgradeFile } from '../upgradeFile';
import { GIVEN_NAMES, SURNAMES } from './demoNames';
import { renewOffers, seedActivities } from './seedActivities';
import { seedAsking } from './seedAsking';
import { type BillOptions, seedBills } from './seedBills';
import { joinInChain, seedChain } from './seedChain';
import { seedCoupons } from './seedCoupons';
import { seedCustomerCare } from './seedCustomerCare';
import { seedDistributions } from './seedDistributions';
import { askForReports, seedFirstSteps } from './seedFirstSteps';
import { seedGetGoods, seedTradeInGot } from './seedGetGoods';
import { makeGoods, makeSuppliers } from './seedGoods';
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
import { makeAccounts, makeParams, makeRoles, makeStaff, makeUnit, type Unit } from './seedUnit';
import { seedUpstreams } from './seedUpstreams';
import { seedWholesaler } from './seedWholesaler';
import { speakEnglish } from './speakEnglish';

const STANDARD_PASSWORD = 'Quillo2026';
/**
 * Read once when the module loads, so demoLogins and the hash in seedShop agree. With || a
 * variable that is set but blank falls back to the standard password too.
 */
const password = process.env.DEMO_PASSWORD || STANDARD_PASSWORD;

/** Who can log in to the demonstration shop. */
export const demoLogins = [
  { who: '老板', account: '13800000001', password },
  { who: '店长', account: '13800000002', password },
  { who: '店员', account: '13800000003', password },
  { who: '收货员', account: '13800000009', password },
  { who: '拿货账号', account: '13800000013', password },
];

/** What the demonstration shop can speak. */
export type DemoLanguage = 'zh' | 'en';

export interface SeedOptions extends BillOptions {
  /**
   * Matters for a new file only: prepareShop doesn't look at it when there are records already.
   */
  language?: DemoLanguage;
  /**
   * This and the number of customers hold for the first unit. The second one gets 24 styles and 20
   * customers whatever is asked for.
   */
  styles: number;
  customers: number;
}

function makeCustomers({ session, shops }: Unit, count: number) {
  // The fixed seed gives the same names, ranks and birthdays on each run. A further draw inside
  // the loop would change everybody who comes after it.
  const random = seededRandom(11);
  for (let index = 0; index < count; index += 1) {
    const name = random.pick(SURNAMES) + random.pick(GIVEN_NAMES);
    // Squaring the draw makes low ranks common and high ones rare: 0.5 gives floor(1.25) = 1, 0.7
    // gives floor(2.45) = 2, and rank 4 needs a draw of about 0.9 or more.
    const rank = Math.min(4, Math.floor(random.next() ** 2 * 5));
    const year = random.int(1965, 2004);
    // Days stop at 28 so that the date exists in February as well.
    const birthday = dateText(new Date(year, random.int(0, 11), random.int(1, 28)));
    // The step of 7919 keeps the mobile numbers distinct, and they keep their 11 digits up to
    // 11,366 customers. Customers go to the shops in turn. A discount of 0 stands for "what the
    // level gives", while the others carry their own: rank 2 has 1 - 0.06 = 0.94.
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
  // Days are counted backwards, so negative ones lie ahead: the first runs from 30 to 37 days from
  // now, the second ended 54 days ago. Neither may cover today.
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
  // A negative change is messages used up: of the 500 just bought, 36 go.
  changeSmsBalance(-36, '会员生日祝福', session);
  saveParam('unit', session.unitId, 'rofa_enable_achieve_goal', '1', session);
  const year = new Date().getFullYear();
  for (const [userId, goal] of [
    [102, 60_000],
    [103, 45_000],
  ]) {
    // The same goal is set for each of the twelve months, so 60,000 a month makes 720,000 for the
    // year.
    saveGoals({ userId, shopId: session.shopId, year, months: Array(12).fill(goal) }, session);
  }
  // This is the phone of staff member 110, so makeStaff must have run before.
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
  // seedActivities reads the goods with the same filter and starts at position 104. The four taken
  // here, 100 to 103, therefore stay out of its activities; whoever moves one range must move the
  // other.
  const goods = records('dres_style', { flag: 1, special: 0, servFlag: 0 }, session);
  const spuList = goods.slice(100, 104).map(({ id }) => ({
    spuId: id,
    execVal: { execType: 1, execNum: 8 },
  }));
  // With 100 goods or fewer there is nothing left to discount, and an activity without goods isn't
  // written.
  if (!spuList.length) return;
  const act = { actName: '本周精选8折', actType: ActivityType.timeLimitDiscount, shopIds: '-1' };
  // It began two days ago and ends 28 days from now, as a negative number of days ago lies in the
  // future.
  const time = { startDate: `${daysAgo(2)} 00:00:00`, endDate: `${daysAgo(-28)} 23:59:59` };
  insert('activity', { ...act, ...time, spuRange: 3, spuList }, session);
}

function makeOffers({ session, shops }: Unit) {
  // Recharge gifts are a rule of the single shop, so each gets its own copy. The vouchers and the
  // cash back below are written once for the unit.
  for (const { id: shopId } of shops)
    insert('rechargeRule', { ...RECHARGE_GIFTS, shopId }, session);
  for (const voucher of VOUCHERS) insert('grouponCoupon', voucher, session);
  // This and the vouchers must be there before seedBills runs: it pays one sale with the first
  // voucher it finds and asks for cash back on another.
  insert('cashBackRule', CASH_BACK, session);
}

function seedShop({ styles, customers, sales }: SeedOptions) {
  // Hashed once and handed to whatever makes accounts here, so one password opens them.
  const hash = hashPassword(password);
  const main = makeUnit(1, '木子服饰', ['人民路店', '万象城店']);
  const roles = makeRoles(main);
  saveParam('role', roles.seller.id, RoleParamKeys.ONLY_SHOW_OWN_SALES, '1', main.session);
  const { rofa_spu_list_stat_all_shop: showsAllShops } = RoleParamKeys;
  saveParam('role', roles.manager.id, showsAllShops, '1', main.session);
  // These three roles may not sell below 70% of the price.
  for (const { id } of [roles.clerk, roles.trainee, roles.seller]) {
    saveParam('role', id, RoleParamKeys.SALES_MIN_DISCOUNT, '0.7', main.session);
  }
  // He takes goods in and counts them without being told what there should be.
  saveParam('role', roles.receiver.id, RoleParamKeys.ENABLE_HIDE_BILL_STORAGE, '1', main.session);
  const [first, second] = main.shops;
  const one = [first];
  // The ids are fixed because later steps name them: 102 and 103 get sales goals, 103 goes to
  // makePrinters, 101 to seedFirstSteps, and 111 gets a setting of its own.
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
  // A role with flag 0 that none of the staff above holds. It comes after makeStaff, which has no
  // use for it.
  insert('role', { name: '兼职', code: 'partTime', sysFlag: 0, funcs: [], flag: 0 }, main.session);
  // Filtered by flag, because staff member 118 was entered with flag 0 and shouldn't come to work.
  seedAttendance(main, records('hr_staff', { flag: 1 }, main.session));

  const other = makeUnit(2, '小树苗童装', ['解放街店']);
  const rolesThere = makeRoles(other);
  const both = { role: rolesThere.boss, shops: other.shops };
  // 201 and 202 have the same phones as 101 and 112, so these two people belong to both units.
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

  // The order inside counts: bills need the accounts, goods, customers and offers that exist by
  // then, and levels are settled from what the bills brought in.
  for (const unit of [main, other]) {
    makeParams(unit);
    makeAccounts(unit);
    makeGoods(unit, makeSuppliers(unit), unit === main ? styles : 24);
    makeCustomers(unit, unit === main ? customers : 20);
    makeOffers(unit);
    // The second unit gets a number of sales, so seedBills leaves out its special cases there. For
    // the first one, undefined is passed on as it is and brings them in.
    seedBills(unit.session, { sales: unit === main ? sales : 30 });
    settleLevels(unit.session);
  }
  // Some of what is no longer sold still hangs in the shop.
  const leftOver = records('dres_style', { flag: 1, servFlag: 0 }, main.session)[45];
  // Done after the bills, so the style may have stock and sales behind it, and before makeDiscount
  // and seedActivities, whose positions in the list of goods would otherwise shift between them.
  // With fewer than 46 styles nothing happens.
  if (leftOver) update('dres_style', leftOver.id, { flag: 0 }, main.session);
  // Read after makeStaff and without those whose flag is 0.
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
  // Needs the staff, since it sets goals for two of them and takes away a password.
  makeSettings(main);
  joinInChain([main, other]);
  askForReports(other);
  // The deputy has kept the older pages of customers.
  saveParam('user', 111, UserParamKeys.rofa_new_cust_front, '0', main.session);
  // Skipped when a number of sales was asked for. The same test comes back three times below,
  // because the seeders between them run in both cases and the order has to stay.
  if (sales === undefined) {
    seedChain(main, other);
    seedGoodsBatches(main);
    seedRestingGoods(main);
    seedStockWarnings(main.session, other.session);
    makeScanners(main);
  }
  seedCoupons(main.session);
  // The units returned here are needed further down: seedDistributions and seedAsking take the
  // office, seedTradeInGot the knitter.
  const { office, knitter } = seedUpstreams([main, other], wholesaler, hash);
  if (sales === undefined) seedDistributions(main, office);
  // The last argument tells whether orders to the upstreams are made too, or just their goods and
  // stock.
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

/**
 * A file left alone for 45 days gets sales for the last 31, today included; the 14 days before
 * them stay empty.
 */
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
  // Dates are kept as year, month and day in text, so the greatest text is the latest day. Without
  // any sale this is empty, days becomes 0 and nothing is made up.
  const last = value<string>('SELECT max(proDate) FROM sold WHERE unitId = 1');
  const days = last ? Math.floor((Date.now() - Date.parse(last)) / 86_400_000) : 0;
  // After a single day there is nothing to fill yet. The query of isDemo comes last, so it runs
  // only when there is a gap.
  if (days < 2 || !isDemo()) return;
  // Made by hand, as nobody has logged in at this point. seedBills opens sessions of its own for
  // the calls and takes the unit and the user from here.
  const session: Session = {
    id: '',
    unitId: 1,
    shopId: 11,
    userId: 101,
    isBoss: true,
    origin: '',
  };
  // With two days missed, sales are made for yesterday and today, which is just the gap after the
  // last one. Their keys start with "demo " as well, so isDemo still holds next time.
  seedBills(session, { missedDays: Math.min(days, MOST_MISSED_DAYS) });
  renewOffers(session);
}

/** A new file gets the demonstration shop. */
export function prepareShop({ language, ...options }: Partial<SeedOptions> = {}) {
  // Any record at all makes the file an existing one, and it isn't seeded again.
  if (value('SELECT count(*) FROM rec')) {
    upgradeFile();
    // The file may have been seeded under the standard password before another was chosen. When
    // both are the same there is nothing to replace.
    if (password !== STANDARD_PASSWORD) replacePassword(STANDARD_PASSWORD, password);
    goOn();
    return;
  }
  // All in one transaction: a half-filled file would be taken for a finished one at the next start
  // and never be completed.
  transaction(() => {
    // Options given by the caller win over these sizes. sales has no default, which is what asks
    // for the whole demonstration.
    seedShop({ styles: 300, customers: 240, ...options });
    // Must follow the seeding, because seeders find accounts and expense categories by their
    // Chinese names.
    if (language === 'en') speakEnglish();
    nameOwnTransfers();
    // A new file is written in the present form, so it is noted as being at the present version.
    noteFileVersion(FILE_VERSION);
  });
}

// "npx tsx server/demo/seed.ts --styles 5000 --sales 20000" makes a shop for benchmarks in the file DB.
if (process.argv[1] === __filename) {
  const { values } = parseArgs({
    options: {
      styles: { type: 'string' },
      sales: { type: 'string' },
      customers: { type: 'string' },
    },
  });
  // parseArgs returns text and leaves out options that weren't given, so the defaults in
  // prepareShop stay for those. Without --sales this makes the whole demonstration, not a
  // benchmark.
  const sizes = Object.entries(values).map(([name, size]) => [name, Number(size)]);
  openDb(process.env.DB ?? '.data/bench.db');
  prepareShop(Object.fromEntries(sizes));
  closeDb();
}
