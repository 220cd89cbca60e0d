import { RoleParamKeys } from '../parameters/RoleParamKeys';
import { stores } from '../stores';

/** Whether the user may say who made a new bill, or a saved one. */
export const mayChooseOperator = (isSaved: boolean) => {
  const { MODIFY_SALE_BILL_OWNER, MODIFY_SALE_BILL_OWNER_ON_EDIT } = RoleParamKeys;
  const code = isSaved ? MODIFY_SALE_BILL_OWNER_ON_EDIT : MODIFY_SALE_BILL_OWNER;
  return stores.commonStore.roleParams[code] !== '0';
};
