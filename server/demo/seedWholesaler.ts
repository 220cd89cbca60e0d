/*
 * Makes a wholesaler with his own goods and a long record of sales to one buyer. seedWholesaler
 * builds the unit, its boss, settings, accounts and goods, then lets buyer and seller know each
 * other, and after that sells through the same API as trade in seedTickets. The order matters:
 * sales read the accounts and SKUs stored before, and the tickets at the end need the customer and
 * his older sales. makeSellerGoods also serves other sellers, who pass their own styles and number
 * ranges.
 */
import { AccountsTypes } from '../../src/bill/AccountsTypes';
import { PayTypes } from '../../src/bill/PayTypes';
import { DictType } from '../../src/db/DictType';
import { callAs } from '../call';
import { initials } from '../core/places/pinyin';
import { seededRandom } from '../core/random';
import { value } from '../core/records/db';
import { dateText, insert, type Rec, records, roundMoney } from '../core/records/record';
import { SEASONS } from './demoNames';
import { seedTickets } from './seedTickets';
import { hireBoss, makeAccounts, makeDict, makeParams, makeUnit, type Unit } from './seedUnit';

/** His words for colours are only partly those of his buyers. */
const COLORS = ['黑', '白色', '奶油白', '燕麦', '雾霾蓝', '酒红色'];
const SIZES = ['S', 'M', 'L', 'XL'];
export type SellerStyle = [name: string, shape: string, rgb: string, price: number];

const STYLES: SellerStyle[] = [
  ['慵懒风开衫毛衣', 'top', 'e9cdb0', 88],
  ['高支棉打底衫', 'top', 'f4f4f0', 36],
  ['双面呢短外套', 'coat', 'b98d62', 268],
  ['直筒西装裤', 'trousers', '2b2b30', 75],
  ['法式方领连衣裙', 'dress', '7c2638', 118],
  ['垂感A字半裙', 'skirt', '6a4a3a', 62],
  ['加厚连帽卫衣', 'top', 'c3c7cb', 79],
  ['轻薄羽绒内胆', 'coat', '8fa3b5', 149],
  ['高腰阔腿牛仔裤', 'trousers', '4f719c', 82],
  ['针织吊带背心', 'top', 'eab6c0', 29],
  ['灯芯绒衬衫', 'top', 'a9622f', 71],
  ['仿羊羔毛马甲', 'coat', 'efe6d5', 96],
];

const FABRICS = ['羊毛', '棉', '涤纶'];

const NAME = '锦绣服饰批发';
const MONTHS = 14;

interface SellerGoods {
  styles: SellerStyle[];
  /** The code of the first style: letters, then the number from which the others count on. */
  code: [letters: string, first: number];
  /**
   * The number before the first barcode: 880,000,000,000 gives 880000000001 to the first SKU.
   */
  barcodes: number;
}

/** The goods of a business that sells to others, with its own words for colours and sizes. */
export function makeSellerGoods(unit: Unit, { styles, code, barcodes }: SellerGoods) {
  // One adder for the whole unit, so that the order of entries runs on from colours to sizes and
  // the rest.
  const add = makeDict(unit);
  // Returns the codes in the order of the names, so a place in the list of names is also a place
  // in the list of codes.
  const codesOf = (typeId: number, names: string[]) =>
    names.map((name) => add(typeId, name).codeValue as number);
  const colors = codesOf(DictType.color, COLORS);
  const sizes = codesOf(DictType.size, SIZES);
  const [piece] = codesOf(DictType.unit, ['件']);
  const seasons = codesOf(DictType.season, SEASONS);
  const fabrics = codesOf(DictType.lining, FABRICS);
  const [lining] = codesOf(DictType.inmaterial, ['聚酯纤维']);
  // This entry is known by the fixed code 1, which replaces the id otherwise used as codeValue.
  add(DictType.priceType, '批发价', { codeValue: 1, bizCode: '1' });
  let barcode = barcodes;
  // Seasons and fabrics go round by place. Colours are three in a row and wrap at the end: the
  // sixth style takes places 5, 0 and 1.
  for (const [index, [name, shape, rgb, price]] of styles.entries()) {
    // Asked anew for each style, because the SKUs of the one before have taken ids since. It is
    // needed before the insert, as tenantSpuId has to equal it.
    const id = (value('SELECT max(id) FROM rec') ?? 0) + 1;
    const style = insert(
      'dres_style',
      {
        id,
        tenantSpuId: id,
        code: `${code[0]}${code[1] + index}`,
        name,
        codepy: initials(name),
        colorIds: [0, 1, 2].map((step) => colors[(index + step) % colors.length]).join(),
        sizeIds: sizes.join(),
        classId: 0,
        brandId: 0,
        suppId: 0,
        unit: piece,
        season: seasons[index % seasons.length],
        liningId: fabrics[index % fabrics.length],
        spuProps: shape === 'coat' ? [{ propTypeId: DictType.inmaterial, propId: lining }] : [],
        servFlag: 0,
        priceBySku: 0,
        special: 0,
        discount: 1,
        purPrice: Math.round(price * 0.7),
        stdprice1: price,
        docId: `goods-${shape}-${rgb}`,
        marketDate: dateText(),
      },
      unit.session,
    );
    // Twelve SKUs for each style, three colours by four sizes. The barcode runs on across styles,
    // so the twelve styles of STYLES end at 880000000144.
    for (const colorId of style.colorIds.split(',').map(Number)) {
      for (const sizeId of sizes) {
        barcode += 1;
        const sku = { tenantSpuId: style.id, colorId, sizeId, barcode: String(barcode) };
        insert('dres_style_detail', sku, unit.session);
      }
    }
  }
}

/** Three times a month the buyer comes, and pays most of it at once. */
export function sellToBuyer(
  { session, shops: [shop] }: Unit,
  buyer: Rec<'sc_user_cust'>,
  months: number,
) {
  // A fixed seed, so the same goods and amounts are drawn again as long as the SKUs are the same.
  const random = seededRandom(31);
  // A SKU is stored without a price, so the price of its style is looked up here.
  const prices = new Map(
    records('dres_style', {}, session).map(({ id, stdprice1 }) => [id, stdprice1 as number]),
  );
  const skus = records('dres_style_detail', {}, session);
  const bank = records('account', { chanId: AccountsTypes.CARD }, session)[0];
  const today = new Date();
  // Fourteen months make 434 days, hence 44 visits, numbered 43 down to 0. Counting down saves the
  // oldest bill first.
  for (let visit = Math.ceil((months * 31) / 10) - 1; visit >= 0; visit -= 1) {
    // The last visit was 2 days ago and the first 432. A day below 1 is carried into earlier
    // months by Date.
    const day = new Date(today.getFullYear(), today.getMonth(), today.getDate() - visit * 10 - 2);
    // Stops eight short of the end, so that the slice below finds eight SKUs. Fewer than eight in
    // all would leave no valid range.
    const first = random.int(0, skus.length - 8);
    const details = skus.slice(first, first + 8).map(({ tenantSpuId, colorId, sizeId }) => {
      const price = prices.get(tenantSpuId) as number;
      const num = random.int(2, 6);
      return { tenantSpuId, colorId, sizeId, num, price, realPrice: price, money: price * num };
    });
    const totalMoney = roundMoney(details.reduce((sum, { money }) => sum + money, 0));
    // Otherwise half is paid, rounded down: of 1235 that is 617, which leaves a balance of -618.
    const paid = random.chance(0.7) ? totalMoney : Math.floor(totalMoney / 2);
    const payway = { typeId: PayTypes[AccountsTypes.CARD], accountId: bank.id, money: paid };
    // The unit's id and the number of the visit make the hash key, so it differs for each bill of
    // this loop.
    const reply = callAs(session, 'vx-rofa-saveBill', {
      isPend: 0,
      main: {
        hashKey: `wholesale ${session.unitId} ${visit}`,
        shopId: shop.id,
        compId: buyer.id,
        proDate: dateText(day),
        totalMoney,
      },
      details,
      payways: [{ ...payway, payFlag: 1, tallyType: 1 }],
      fin: { balance: paid - totalMoney },
    });
    // One refused bill ends the seeding, rather than leaving a gap in the history.
    if (reply.code) throw new Error(reply.msg);
  }
}

/**
 * A wholesaler with goods, colours and barcodes of his own, who has sold to a unit for fourteen months.
 * Each has a record of the other: the buyer's names the seller's `uniCode`, the seller's the buyer.
 */
export function seedWholesaler(buyer: Unit, passwordHash: string) {
  const unit = makeUnit(3, NAME, ['四季青A区318']);
  const { session, uniCode } = unit;
  // The id matches the user id that makeUnit put into the session of unit 3.
  hireBoss(unit, { id: 301, name: '钱锦', mobile: '13800000031' }, passwordHash);
  makeParams(unit);
  makeAccounts(unit);
  makeSellerGoods(unit, { styles: STYLES, code: ['JX', 8801], barcodes: 880_000_000_000 });
  // Written under the buyer's session, so it lies among the buyer's suppliers; the customer below
  // is written under the seller's.
  insert(
    'sc_org_supp',
    {
      name: NAME,
      nameShort: '锦绣',
      namePy: initials(NAME),
      telephone: '13800000031',
      targetSn: uniCode,
      targetUnitId: session.unitId,
      traderKind: 1,
    },
    buyer.session,
  );
  const customer = insert(
    'sc_user_cust',
    {
      userName: '木子服饰',
      namePy: initials('木子服饰'),
      mobile: '13800000001',
      traderKind: 2,
      buyerUnitId: buyer.session.unitId,
      buyerShopId: buyer.session.shopId,
    },
    session,
  );
  // Needs the goods and the card account made above, and the customer's id for the bills.
  sellToBuyer(unit, customer, MONTHS);
  // Runs after the sales, since it marks those older than 125 days as done. Of the visits above,
  // those of 132 days ago and before pass that test, and those from 122 days ago on do not.
  seedTickets(buyer, unit, NAME, customer);
  return unit;
}
