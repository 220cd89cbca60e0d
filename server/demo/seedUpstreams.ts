import { joinUpstream } from '../chain/upstreams';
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

/** The head office of the chain, above the first shops of its businesses, and the link to the wholesaler. */
export function seedUpstreams(units: Unit[], wholesaler: Unit, passwordHash: string) {
  const office = makeUnit(4, '木子连锁总部', ['总部仓库']);
  hireBoss(office, { id: 401, name: '李总', mobile: '13800000041' }, passwordHash);
  makeParams(office);
  makeAccounts(office);
  makeSellerGoods(office, { styles: OFFICE_STYLES, code: ['ZB', 1001], barcodes: 870_000_000_000 });
  for (const { session, shops } of units) {
    joinUpstream('chain', office.session.unitId, [shops[0].id], session);
  }
  const [{ session, shops }] = units;
  joinUpstream('link', wholesaler.session.unitId, [shops[0].id], session);
  return office;
}
