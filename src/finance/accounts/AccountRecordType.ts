import { CustomerBillType } from '../../customer/customerTypes';

/** What moved the money of an account. */
export const AccountRecordType = {
  ...CustomerBillType,
  income: 5201,
  expense: 5202,
  opening: 5801,
  topUp: 5802,
  withdrawal: 5803,
  timesCard: 7210,
  paidRank: 7220,
} as const;
