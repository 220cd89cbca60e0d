import { total } from '../../server/core/records/ledger';
import { insert, type Rec, records } from '../../server/core/records/record';
import { BOSS } from './books';

/** A colour and size that is sold today. */
export interface Sku {
  /** As bills show it: "A1001 白色 S". */
  name: string;
  code: string;
  color: string;
  size: string;
  barcode: string;
  price: number;
  /** What it costs the shop. */
  cost: number;
  /** Nobody gets a discount on it. */
  isSpecial: boolean;
  id: [style: number, color: number, size: number];
}

/** Who is on the other side of a bill. */
export interface Party {
  id: number;
  name: string;
  mobile: string;
  /** What he pays of the list price: 0.88 for 88 %. */
  rate: number;
}

const STYLES = 5;

/** Two colours or sizes of some styles that have one price for all; where they are ticked, near ones. */
export function skusOfDay(hasTicks: boolean): Sku[] {
  const words = new Map(records('sc_dict', {}, BOSS).map(({ id, codeName }) => [id, codeName]));
  const details = records('dres_style_detail', {}, BOSS).sort(
    (a, b) => a.colorId - b.colorId || a.sizeId - b.sizeId,
  );
  return records('dres_style', { flag: 1, servFlag: 0, priceBySku: 0 }, BOSS)
    .filter(({ colorIds, sizeIds }) => [colorIds, sizeIds].every((ids) => ids.includes(',')))
    .map((style) => [style, details.filter((one) => one.tenantSpuId === style.id)] as const)
    .filter(([{ id }, skus]) => skus.length > 5 && total('stock', 11, id) >= 0)
    .slice(0, STYLES)
    .flatMap(([style, skus]) =>
      [skus[0], skus[hasTicks ? 1 : 5]].map((sku: Rec): Sku => {
        const { colorId, sizeId, barcode } = sku;
        const [color, size] = [words.get(colorId), words.get(sizeId)];
        return {
          name: [style.code, color, size].join(' '),
          code: style.code,
          color,
          size,
          barcode,
          price: style.stdprice1,
          cost: style.purPrice,
          isSpecial: Boolean(style.special),
          id: [style.id, colorId, sizeId],
        };
      }),
    );
}

/** What a coupon takes off. */
export const COUPON = 15;

/** Gives each of them more coupons than he uses in a day. */
export function giveCoupons(customers: Party[]) {
  const execDto = { execType: 2, execNum: COUPON };
  const { id: coupId } = insert('coupon', { execDto, spuRange: 1 }, BOSS);
  for (const { id: custId } of customers) {
    for (let num = 0; num < 20; num += 1) {
      insert('custCoupon', { custId, coupId, effectiveDate: '2020-01-01' }, BOSS);
    }
  }
}

/** Customers whose names nobody else has. */
export function customersOfDay(): Party[] {
  const all = records('sc_user_cust', { flag: 1 }, BOSS);
  const names = all.map(({ userName }) => userName);
  const hasOwnName = (name: string) => names.indexOf(name) === names.lastIndexOf(name);
  return all
    .filter(({ userName, shopId, discount }) => hasOwnName(userName) && shopId === 11 && discount)
    .slice(0, 4)
    .map(({ id, userName, mobile, discount }) => ({ id, name: userName, mobile, rate: discount }));
}

const withName = ({ id, name }: Rec): Party => ({ id, name, mobile: '', rate: 1 });

export const suppliersOfDay = () =>
  records('sc_org_supp', { flag: 1, shopId: BOSS.shopId }, BOSS).slice(0, 3).map(withName);

/** Goods go from each of them to the others. */
export const shopsOfDay = () => records('shop', { ids: '11,12' }, BOSS).map(withName);
