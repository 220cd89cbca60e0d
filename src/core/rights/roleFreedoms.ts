/*
 * Turns the stored text of a position's parameter into a number that grows with the freedom left,
 * whichever way round the parameter is meant.
 */
import { FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE, RoleParamKeys } from '../parameters/RoleParamKeys';

/**
 * Only '1' takes the freedom away; an empty value leaves it, as it does below, where only '0'
 * takes it.
 */
const unlessForbidden = (value: string) => (value === '1' ? 0 : 1);
const unlessOff = (value: string) => (value === '0' ? 0 : 1);

/** How much each parameter of a position leaves to its holders, from nothing to all, which is 1. */
export const roleFreedoms: Record<string, (value: string) => number> = {
  [RoleParamKeys.ONLY_SHOW_OWN_SALES]: unlessForbidden,
  [RoleParamKeys.ENABLE_HIDE_BILL_STORAGE]: unlessForbidden,
  [RoleParamKeys.MODIFY_SELECT_CUSTOMER]: unlessForbidden,
  [FORBID_MODIFY_FAVOR_MONEY_PARAM_CODE]: unlessForbidden,
  [RoleParamKeys.MODIFY_SALE_BILL_OWNER]: unlessOff,
  [RoleParamKeys.MODIFY_SALE_BILL_OWNER_ON_EDIT]: unlessOff,
  [RoleParamKeys.MODIFY_SALE_BILL_PRODATE_ENABLE]: unlessOff,
  [RoleParamKeys.PERMIT_MODIFYING_BILL_PRO_DATE]: unlessOff,
  [RoleParamKeys.rofa_spu_list_stat_all_shop]: Number,
  // A lowest discount of 0.8 leaves 0.2.
  [RoleParamKeys.SALES_MIN_DISCOUNT]: (value) => 1 - Number(value),
  // One day leaves 0, ten leave 0.9; 0 or empty counts as all, and is never divided by.
  [RoleParamKeys.search_prodate_his]: (days) => (Number(days) ? 1 - 1 / Number(days) : 1),
};
