import { RoleParamKeys } from '../core/parameters/RoleParamKeys';
import { stores } from '../core/stores';

/** Whether the user sells and counts without being told what the shop has. */
export const hidesStock = () =>
  stores.commonStore.roleParams[RoleParamKeys.ENABLE_HIDE_BILL_STORAGE] === '1';
