import { operation, type Rows } from '../../net/operation';

export interface Wallet {
  /** Whether online payment is open in the shop. */
  isOpen: boolean;
  /** Left out for those who may not see balances. */
  balance?: number;
  /** What is on its way to the bank. */
  underWay?: number;
}

export interface SignState {
  /** 0 to be signed, 1 signed, -1 and -2 failed, anything else not settled yet. */
  status: number;
  webUrl: string;
  signUrl: string;
  signData: string;
}

export interface BankCard {
  bankName?: string;
  bankAccountNo?: string;
  /** The shop's account that it is, 0 for none; `null` while nobody has said it. Only our own server asks. */
  ownAccountId?: number | null;
}

export interface Withdrawal extends BankCard {
  id: number;
  billNo: string;
  createdDate: string;
  updatedDate?: string;
  money: number;
  /** 0 under way, 1 done, -1 failed. */
  state: number;
}

export interface WalletMove {
  id: number;
  type: 'income' | 'refund' | 'withdrawal' | 'topUp';
  time: string;
  money: number;
}

/** The wallet to which a shop's online payments come. */
export const walletApi = {
  getWallet: operation<Wallet>('vx-mdm-merchant-walletInfo'),
  getRecordList: operation<Rows<Withdrawal>>('vx-mdm-merchant-findFinCashBill'),
  getBill: operation<Rows<WalletMove>>('vx-rofa-merchant-acctFlow'),
  fetchWithdrawApply: operation<{ val: number; billNo: string }>(
    'vx-mdm-merchant-finCashBill-create',
  ),
  fetchWithdrawDetail: operation<Withdrawal | null>('vx-mdm-merchant-finCashBill-get'),
  fetchBindCard: operation<BankCard>('vx-mdm-merchant-getSubMchBankInfo'),
  fetchSignState: operation<SignState>('vx-mdm-merchant-getSignContract'),
};
