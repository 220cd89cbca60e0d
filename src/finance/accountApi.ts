import type { Params } from '../net/NetClient';
import { operation, type Rows } from '../net/operation';

export interface Account {
  id: number;
  ver?: number;
  name: string;
  /** 12 cash, 13 bank card, 14 wallet, 15 online pay, 16 mall. */
  acctType: number;
  /** A value of `AccountsTypes`. */
  chanId: number;
  defaultFlag: number;
  printFlag: number;
  flag: number;
  balMoney: number;
  /** What it began with, until the evening of the first day on which its money moves. */
  openingMoney?: number;
  createdDate?: string;
  bankingName?: string;
  acctNo?: string;
  rem?: string;
  shopId: number;
  onlineFlag?: number;
  payCap?: number;
  showOrder: number;
  vxCaption?: { acctType?: string; chanId?: string };
}

/** One record that moved an account's money. */
export interface AccountRecord {
  finIoId: number;
  /** A value of `AccountRecordType`. */
  bizType: number;
  billNo: string;
  shopId: number;
  proDate: string;
  createdDate?: string;
  /** Not told to who may not see what suppliers are paid. */
  money?: number;
  balMoney?: number;
  rem?: string;
  /** The bill was cancelled after its day, and here its money goes the other way. */
  isTakenBack?: boolean;
  vxCaption?: { bizType?: string; compId?: string; createdBy?: string };
}

const ALL = { wrapper: true, pageSize: 0, orderBy: 'showOrder', traderCap: 1024 };
const list = operation<Rows<Account>>('vx-fin-acct-list-by-tenantReal');

/** The server's operations on money accounts. */
export const accountApi = {
  getAccountsList: (params: Params) => list({ ...ALL, ...params }),
  updateAccountsOrder: operation('vx-fin-acct-updateShowOrder'),
  getAccountListRecords: operation('vx-fin-acct-list-report'),
  saveAccount: operation('vx-fin-simple-acct-save'),
  enableAccount: operation('vx-fin-acct-enable'),
  disableAccount: operation('vx-fin-acct-disable'),
  confirmDefaultAccount: operation('vx-fin-acct-update-default'),
  loadAccountRecord: operation<Rows<AccountRecord>>('vx-fin-acct-flow-list-report'),
};
