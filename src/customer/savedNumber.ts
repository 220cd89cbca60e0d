import { stores } from '../core/stores';
import { hasChinasCode } from '../core/texts/homeNumber';
import { Validators } from '../core/texts/Validators';

/** Where a 1 stands before the numbers at home, a Chinese one without its code would be another phone's. */
export function savedNumber(typed: string) {
  const number = Validators.getRealPhone(typed);
  const isInAmerica = stores.commonStore.moneyUnitData?.abbr === 'USD';
  return isInAmerica && hasChinasCode(typed) ? `+86${number}` : number;
}
