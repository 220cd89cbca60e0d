import { type TextKey, t } from '../../core/texts/i18n';
import { bracketed } from '../../core/texts/punctuation';
import { CustomerPayRecordsType } from '../../customer/payRecords/CustomerPayRecordsType';
import type { AccountRecord } from '../accountApi';
import { AccountRecordType } from './AccountRecordType';

type Page = [route: string, params: object];

interface Kind {
  title: TextKey;
  /** Where such a record is read; it may also open as a payment between the shop and somebody. */
  page?: 'order' | ((id: number, record: AccountRecord) => Page);
  /** Its money tells what goods cost. */
  isCost?: boolean;
}

const sale = (billId: number): Page => ['SaleBillDetailsV2Screen', { billId }];
const purchase = (billId: number): Page => ['PurchaseDetailsScreen', { billId }];
const cash =
  (inExpType: 1 | 2) =>
  (id: number): Page => ['IncomeExpensesEditorScreen', { id, inExpType }];

const kinds: Record<number, Kind> = {
  [AccountRecordType.sale1]: { title: 'saleTitle', page: sale },
  [AccountRecordType.saleReturn]: { title: 'returnBill', page: sale },
  [AccountRecordType.saleOrder]: {
    title: 'saleOrderTitle',
    page: (key) => ['OrderDetailsScreen', { key }],
  },
  [AccountRecordType.collectMoney]: { title: 'receiptBill', page: 'order' },
  [AccountRecordType.recharge]: { title: 'billRecharge', page: 'order' },
  [AccountRecordType.purchase1]: { title: 'aPurchase', page: purchase, isCost: true },
  [AccountRecordType.purchaseReturn]: {
    title: 'aPurchaseReturn',
    page: purchase,
    isCost: true,
  },
  [AccountRecordType.purchaseOrder]: {
    title: 'aPurchaseOrder',
    page: (key) => ['PurchaseOrderDetailsScreen', { key }],
    isCost: true,
  },
  [AccountRecordType.purchasePay]: {
    title: 'billPayment',
    page: (billId) => [
      'PayRecordsDetailV3Screen',
      { billType: CustomerPayRecordsType.payMoney, billId },
    ],
    isCost: true,
  },
  [AccountRecordType.timesCard]: {
    title: 'soldTimesCard',
    page: (billId) => ['TimesCardOpenDetailScreen', { billId }],
  },
  [AccountRecordType.paidRank]: {
    title: 'soldPaidRank',
    page: (orderId) => ['SVIPRankOpenRecordDetailScreen', { orderId }],
  },
  [AccountRecordType.income]: { title: 'income', page: cash(1) },
  [AccountRecordType.expense]: { title: 'expenses', page: cash(2) },
  [AccountRecordType.opening]: { title: 'accountOpeningBalance' },
  [AccountRecordType.topUp]: { title: 'topUpAccount' },
  [AccountRecordType.withdrawal]: {
    title: 'withdrawal',
    // Not every server tells the amount with the withdrawal.
    page: (id, { money }) => [
      'WithDrawDetailScreen',
      { id, ...(money !== undefined && { money: Math.abs(money) }) },
    ],
  },
};

export const accountRecordKind = (bizType: number): Kind | undefined => kinds[Number(bizType)];

/** "Sale", or "Sale (cancelled)" where its money went back. */
export function accountRecordTitle({ bizType, isTakenBack, vxCaption }: AccountRecord) {
  const kind = accountRecordKind(bizType);
  const name = kind ? t(kind.title) : vxCaption?.bizType;
  return isTakenBack ? `${name}${bracketed(t('takenBack'))}` : name;
}
