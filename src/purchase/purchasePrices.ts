import type { Json } from '../core/Json';
import { Generals } from '../core/rights/Generals';
import { PermissionSvc } from '../core/rights/PermissionSvc';

/** Stands for what the user may not see. It is for eyes only and never reaches a sum or a form. */
export const HIDDEN = '***';

export const seesCosts = () => PermissionSvc.hasGeneralPermission(Generals.purprice);

/** A form without prices: the server knows them, and works out what it comes to. */
export function withoutPrices({ main, details = [], ...form }: Json): Json {
  return {
    ...form,
    main: { ...main, totalMoney: '' },
    details: details.map((line: Json) => ({ ...line, price: '', realPrice: '', money: '' })),
  };
}
