import { RoleParamKeys } from '../../../core/parameters/RoleParamKeys';
import { stores } from '../../../core/stores';

/** Whether the user's role keeps him from it; without a word it doesn't. */
export const isForbidden = (key: keyof typeof RoleParamKeys) =>
  stores.commonStore.roleParams[RoleParamKeys[key]] === '0';
