import { t } from './i18n';
import { spaced } from './punctuation';

/** A number of coupons: "1 coupon", "3 coupons", "3张". */
export const couponsText = (num = 0) => spaced(num, t('couponsUnit', { num }));
