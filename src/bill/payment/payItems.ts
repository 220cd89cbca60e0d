import { round } from '../../core/numbers/DecimalMath';
import type { Account } from '../../finance/accountApi';
import type { BillCustomPayModelType } from '../BillCustomPayModelType';
import type { BillFullPayWay } from '../details/BillFullRecord';
import { PayTypes, UN_PAY_ONLINE_TYPEID } from '../PayTypes';
import type { SaleFormPayWay } from '../saleForm';
import { ONLINE } from './onlineWays';
import { ScanPayGuard } from './ScanPayGuard';

const ORDINARY = 1;

/** An account of the shop and the amount that goes there. */
export interface PayItem {
  account: Account;
  value: number;
}

/** A way to pay that isn't an account. */
export interface CustomPayModel {
  type: BillCustomPayModelType;
  title: string;
  value: number;
  /** A value of `PayType`. */
  payMode?: number;
}

interface BillPay {
  isReturn: boolean;
  priceScale: number;
  savedPayways?: BillFullPayWay[];
}

/** The amount on an account as a bill's form carries it. */
export function payWayOf({ account, value }: PayItem, bill: BillPay): SaleFormPayWay {
  const { isReturn, priceScale, savedPayways } = bill;
  const saved = savedPayways?.find(({ accountId }) => accountId === account.id);
  const isOnline =
    ScanPayGuard.isScanPayAccount(account) && !isReturn && round(value, priceScale) > 0;
  const isPaidAlready = isOnline && saved?.payFlag === 1 && saved.money === value;
  return {
    ...(saved && { id: saved.id }),
    typeId: isPaidAlready ? saved.typeId : (PayTypes[account.chanId] ?? UN_PAY_ONLINE_TYPEID),
    accountId: account.id,
    money: isReturn ? -value : value,
    payFlag: !isOnline || isPaidAlready ? 1 : 0,
    tallyType: isOnline ? ONLINE : ORDINARY,
  };
}
