import { stores } from '../core/stores';
import { hasChinasCode } from '../core/texts/homeNumber';
import { Validators } from '../core/texts/Validators';

/**
 * Where a 1 stands before the numbers at home, a Chinese one without its code would be another phone's. And German ones are
 * as long as those, with a 0 that belongs to them.
 */
export function savedNumber(typed: string) {
  const number = Validators.getRealPhone(typed);
  const money = stores.commonStore.moneyUnitData?.abbr;
  if (hasChinasCode(typed)) return money === 'USD' ? `+86${number}` : number;
  const isGerman = money === 'EUR' && /^\D*0/.test(typed) && Validators.isPhoneNumber(number);
  return isGerman ? `0${number}` : number;
}
