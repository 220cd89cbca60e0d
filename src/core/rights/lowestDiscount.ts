import { RoleParamKeys } from '../parameters/RoleParamKeys';
import { stores } from '../stores';

/** The lowest discount that the user's position lets him give, as a fraction; 0 where it names none. */
export const lowestDiscount = () =>
  Number(stores.commonStore.roleParams[RoleParamKeys.SALES_MIN_DISCOUNT]) || 0;
