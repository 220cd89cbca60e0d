/*
 * Gives the shop's upstreams goods and stock, and lets the shop order from them. goodsToReplenish
 * picks a few styles, supply copies each into the head office and links the two records, and
 * stockUp then sorts and counts what the office and the wholesaler have. Only after that can ask
 * place orders, as it picks from the goods it finds there. Colours and sizes have different ids in
 * each unit, so they are carried over by name.
 */
import { DictType } from '../../src/db/DictType';
import { ReplenishmentType } from '../../src/statistics/tags/smartTagRule';
import { callAs } from '../call';
import { upstreamsOf } from '../chain/upstreams';
import { doAtOnce } from '../core/background/daily';
import type { Session } from '../core/people/session';
import { seededRandom } from '../core/random';
import { caption } from '../core/records/captions';
import { annotate, insert, type Rec, records, update } from '../core/records/record';
import { ownCodes } from '../purchase/supplierGoods';
import { adjustStock } from '../stock/methods/stockAdjust';
import { smartTagRule, suggestions } from '../stock/replenishment';
import type { Unit } from './seedUnit';

/**
 * Skirts and dresses share a class, so five keys make four classes at most.
 */
const CLASSES: Record<string, string> = {
  top: '上装',
  coat: '外套',
  trousers: '下装',
  skirt: '裙装',
  dress: '裙装',
};

/** How many styles of the shop its head office supplies. */
const SUPPLIED = 6;

/** The goods of which the shop should soon have more, if it sells at all. */
function goodsToReplenish({ session }: Unit): Rec<'dres_style'>[] {
  // The shop's own rule, but planned for seven days of sales whatever it has set.
  const rule = {
    ...smartTagRule(session),
    planDays: 7,
    replenishmentRule: { type: ReplenishmentType.ByPlannedSales },
  };
  const found = suggestions(session, undefined, rule);
  const needed = new Set(found.map(({ tenantSpuId }) => tenantSpuId));
  // Styles that already have a chainSpuId are left out; supply would give them a second
  // counterpart and overwrite the link.
  const styles = records('dres_style', { flag: 1, servFlag: 0 }, session).filter(
    ({ chainSpuId }) => !chainSpuId,
  );
  const wanted = styles.filter(({ id }) => needed.has(id)).slice(0, SUPPLIED);
  // When nothing needs replenishing, the last six styles are taken, so the office isn't left
  // without goods that the shop knows.
  return wanted.length ? wanted : styles.slice(-SUPPLIED);
}

/** The head office has them too, under codes of its own, and the shop knows that. */
function supply(style: Rec<'dres_style'>, buyer: Session, office: Session) {
  const colorOf = ownCodes(DictType.color, office);
  const sizeOf = ownCodes(DictType.size, office);
  // Turns a list of the buyer's ids into the office's: each id becomes its caption at the buyer,
  // and the caption becomes the code that the office has for it.
  const theirs = (ids: unknown, field: string, codeOf: (name: string) => number) =>
    String(ids)
      .split(',')
      .map((id) => codeOf(caption(field, id, buyer)));
  const { name, codepy, docId, purPrice } = style;
  // Borrowed from the office's first style, so the office must have one before this runs.
  const { unit, season } = records('dres_style', {}, office)[0];
  // What the shop pays is what the office asks, and the office itself paid 70% of that: 100 for
  // the shop means a cost of 70 there.
  const entry = insert(
    'dres_style',
    {
      name,
      codepy,
      docId,
      unit,
      season,
      code: `ZB${style.code}`,
      stdprice1: purPrice,
      colorIds: theirs(style.colorIds, 'colorId', colorOf).join(),
      sizeIds: theirs(style.sizeIds, 'sizeId', sizeOf).join(),
      purPrice: Math.round(purPrice * 0.7),
      classId: 0,
      brandId: 0,
      suppId: 0,
      servFlag: 0,
      priceBySku: 0,
      special: 0,
      discount: 1,
    },
    office,
  );
  // The style refers to itself, and its id is known only after the insert.
  annotate('dres_style', entry.id, { tenantSpuId: entry.id }, office);
  for (const own of records('dres_style_detail', { tenantSpuId: style.id, flag: 1 }, buyer)) {
    const colorId = colorOf(caption('colorId', own.colorId, buyer));
    const sizeId = sizeOf(caption('sizeId', own.sizeId, buyer));
    // The barcode is the same on both sides, while colour and size are the office's codes.
    const sku = { tenantSpuId: entry.id, colorId, sizeId, barcode: own.barcode };
    insert('dres_style_detail', sku, office);
  }
  // The link from the shop's style to the office's. It also keeps goodsToReplenish from picking
  // this style again.
  annotate('dres_style', style.id, { chainSpuId: entry.id }, buyer);
}

/** Puts goods into classes and on the shelves: of some there is a lot, and of some nothing. */
function stockUp({ session }: Unit) {
  const classes = new Map<string, number>();
  for (const { id, docId } of records('dres_style', {}, session)) {
    // The class is the second part of docId, as in "a-coat-b", which gives 外套. Anything unknown
    // becomes 上装.
    const name = CLASSES[String(docId).split('-')[1]] ?? CLASSES.top;
    const entry = { name, parentId: 0, level: 1, hasChild: 0, showOrder: classes.size };
    // The class is inserted when its first style turns up, so showOrder runs 0, 1, 2 in the order
    // of the goods.
    if (!classes.has(name)) classes.set(name, insert('dres_style_class', entry, session).id);
    annotate('dres_style', id, { classId: classes.get(name) }, session);
  }
  // Seeded by the unit, so the office and the wholesaler get different numbers that stay the same
  // on each run.
  const random = seededRandom(session.unitId);
  const counted = records('dres_style_detail', {}, session).map(
    ({ tenantSpuId, colorId, sizeId }) => ({
      tenantSpuId,
      colorId,
      sizeId,
      commitNum: random.chance(0.12) ? 0 : random.int(2, 60),
    }),
  );
  adjustStock(session.shopId, counted, session);
}

/** What the shop asks of each of them, by the first goods that he has. */
function ask({ session }: Unit, nums: number[], step = 1) {
  for (const { suppId, upUnitId } of upstreamsOf(session)) {
    // The same user, but looking into the upstream's unit to read its goods.
    const there = { ...session, unitId: upUnitId };
    const skus = records('dres_style_detail', {}, there);
    const details = nums.map((num, index) => {
      // Every fifth line is taken, or every tenth with step 2: three numbers give 0, 5 and 10, two
      // numbers with step 2 give 0 and 10. An upstream with fewer than 11 lines would make this
      // throw.
      const { tenantSpuId, colorId, sizeId } = skus[index * 5 * step];
      return { spuId: tenantSpuId, colorId, sizeId, num };
    });
    // The step is part of the key, so the second round makes orders of its own beside those of the
    // first.
    const hashKey = `demo asks ${suppId} ${step}`;
    const reply = callAs(session, 'vx-rofa-chain-askBill-save', { hashKey, suppId, details });
    if (reply.code) throw new Error(reply.msg);
  }
}

/** The upstreams have goods in stock, some of which the shop sells already, and are asked for more. */
export function seedAsking(buyer: Unit, office: Unit, wholesaler: Unit, isWhole: boolean) {
  for (const style of goodsToReplenish(buyer)) supply(style, buyer.session, office.session);
  // Comes after the copying, so it also reaches entries at -1 that looking up colours and sizes
  // may have left there.
  for (const { id } of records('sc_dict', { flag: -1 }, office.session))
    update('sc_dict', id, { flag: 1 }, office.session);
  // Before any order, and for benchmarks too, which stop right after it.
  for (const unit of [office, wholesaler]) stockUp(unit);
  if (!isWhole) return;
  ask(buyer, [4, 2, 6]);
  ask(buyer, [3, 3], 2);
  doAtOnce('chainReplen');
}
