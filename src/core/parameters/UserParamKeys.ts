/** Codes of the user's parameters, as `commonStore.userParams` holds them. */
export const UserParamKeys = {
  rofa_new_cust_front: 'rofa_new_cust_front',
  print_userPrintMode: 'print_userPrintMode',
  sales_is_record_pre_owner: 'sales_is_record_pre_owner',
  enable_counselor_floating_window: 'enable_counselor_floating_window',
  user_language: 'user_language',
} as const;

/** The same of the business domain, in `commonStore.userBizParams`. */
export const UserBizParamKeys = {
  rofa_need_beginner_task: 'rofa_need_beginner_task',
} as const;

export const UserBizParamCodes: string[] = Object.values(UserBizParamKeys);
