/*
 * Sets up the businesses above the demo's own: a head office, a knitwear supplier, and their ties
 * to the existing units and the wholesaler. seedUpstreams makes both sellers complete first, marks
 * what each one supplies, and only then joins shops to them. The distributors' tree is written
 * under the office's session, while joining is done under that of the unit that joins. The units
 * and the wholesaler must exist already.
 */
import { invite } from '../chain/membership';
import { joinUpstream, type UpstreamType } from '../chain/upstreams';
import { saveParam, tenantOf } from '../core/params';
import { insert, type Rec, update } from '../core/records/record';
import { hireBoss, makeAccounts, makeParams, makeUnit, type Unit } from './seedUnit';
import { makeSellerGoods, type SellerStyle } from './seedWholesaler';

const OFFICE_STYLES: SellerStyle[] = [
  ['木子标志圆领卫衣', 'top', 'd9d4c7', 98],
  ['总部专供羊毛大衣', 'coat', '6d5a4b', 420],
  ['经典直筒九分裤', 'trousers', '33373d', 86],
  ['轻盈百褶长裙', 'skirt', '93a58c', 109],
  ['修身针织连衣裙', 'dress', '4c3a52', 138],
  ['纯棉基础短袖', 'top', 'f2efe9', 39],
  ['木子标志棒球外套', 'coat', '2f4858', 189],
  ['舒适家居长裤', 'trousers', 'a79c8e', 58],
];

/** He would like to supply the shop, and waits for an answer. */
const KNITTER_STYLES: SellerStyle[] = [
  ['精纺羊绒圆领衫', 'top', 'c9b79c', 168],
  ['绞花高领毛衣', 'top', '8c3b3b', 126],
  ['提花针织半裙', 'skirt', '3f4a5c', 92],
  ['罗纹修身打底衫', 'top', 'efe9df', 48],
];

function makeOffice(passwordHash: string) {
  const office = makeUnit(4, '木子连锁总部', ['总部仓库']);
  hireBoss(office, { id: 401, name: '李总', mobile: '13800000041' }, passwordHash);
  // Eight styles in three colours and four sizes make 96 SKUs, with codes ZB6601 to ZB6608. The
  // barcodes begin far from those of the other sellers, so the ranges do not meet.
  makeSellerGoods(office, { styles: OFFICE_STYLES, code: ['ZB', 6601], barcodes: 870_000_000_000 });
  return office;
}

function makeKnitter(passwordHash: string) {
  const knitter = makeUnit(5, '暖绒针织批发', ['濮院B座206']);
  hireBoss(knitter, { id: 501, name: '沈绒', mobile: '13800000051' }, passwordHash);
  makeSellerGoods(knitter, {
    styles: KNITTER_STYLES,
    code: ['NR', 501],
    barcodes: 860_000_000_000,
  });
  return knitter;
}

/** Who gets the head office's goods from whom; some keep no shop on this server. */
function seedDistributors(office: Unit, first: Unit, second: Unit) {
  // Returns the new id, which the next level takes as its parent. A distributor without a shop
  // here gets 0 for unit and shop.
  const add = (name: string, parentId: number, own?: Rec<'shop'>) =>
    insert(
      'distributor',
      { name, parentId, distUnitId: own?.unitId ?? 0, distShopId: own?.id ?? 0 },
      office.session,
    ).id;
  const [shop] = first.shops;
  // The first unit's shop stands at the top with parent 0. Below it are the second unit's shop,
  // which has one more under it, and 城北折扣店.
  const top = add(String(shop.name), 0, shop);
  const below = add('小树苗童装解放街店', top, second.shops[0]);
  add('阳光花园童衣馆', below);
  add('城北折扣店', top);
}

/** The head office of the chain, above the first shops of its businesses, and the link to the wholesaler. */
export function seedUpstreams(units: Unit[], wholesaler: Unit, passwordHash: string) {
  const office = makeOffice(passwordHash);
  const knitter = makeKnitter(passwordHash);
  // The wholesaler is left out, as seedWholesaler has already given him settings and accounts.
  for (const unit of [office, knitter]) {
    makeParams(unit);
    makeAccounts(unit);
  }
  const supplying: [Unit, UpstreamType][] = [
    [office, 'chain'],
    [wholesaler, 'link'],
    [knitter, 'link'],
  ];
  // The kind of supply is written to the units before any shop joins them.
  for (const [{ session }, supplies] of supplying) {
    update('unit', session.unitId, { supplies }, session);
  }
  // Just the first shop of each unit joins the chain; further shops stay outside.
  for (const { session, shops } of units) {
    joinUpstream('chain', office.session.unitId, [shops[0].id], session);
    saveParam('tenant', tenantOf(session), 'enable_chain', '1', session);
    insert('setting', { code: 'chainSettlement', value: { mode: 1 } }, session);
  }
  // At least two units are needed: the first for the link and the invitation, both for the tree of
  // distributors.
  const [main, other] = units;
  joinUpstream('link', wholesaler.session.unitId, [main.shops[0].id], main.session);
  seedDistributors(office, main, other);
  // The knitter is invited but not joined, so this tie stays open, unlike the one to the
  // wholesaler.
  invite(knitter.session.unitId, main.session);
  return { office, knitter };
}
