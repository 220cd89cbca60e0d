import { confirmDeepDiscount } from '../popup/confirmDeepDiscount';
import { askAboutEntry } from './endEditing';

const HALF = 50;

/** Both in percent of the price. More than half off may be a slip, and is asked about when it is new. */
export function isDiscountMeant(paid: number | string, former?: number | string) {
  const isDeep = paid !== '' && Number(paid) < HALF;
  if (!isDeep || (former !== '' && Number(paid) === Number(former))) return true;
  return askAboutEntry(() => confirmDeepDiscount(paid));
}
