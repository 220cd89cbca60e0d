/** What the shop sets: `limitType` 1 limits the coupons of a bill, 2 those of each piece on it. */
interface CouponLimit {
  flag?: number;
  limitType?: number;
  couponNumPerBill?: number;
  couponNumPerItem?: number;
}

function parse(text?: string): CouponLimit {
  try {
    return JSON.parse(text || '{}') ?? {};
  } catch {
    return {};
  }
}

/** The most coupons that a bill of so many sold pieces may use; -1 for as many as there are. */
export function couponLimitOf(text: string | undefined, pieces: number) {
  const { flag, limitType, couponNumPerBill, couponNumPerItem } = parse(text);
  if (flag !== 1) return -1;
  if (limitType === 1) return couponNumPerBill || -1;
  return limitType === 2 && couponNumPerItem ? Math.floor(couponNumPerItem * pieces) : -1;
}
