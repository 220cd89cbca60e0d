import { CustomerBillType } from '../customerTypes';

const GREEN = '#b8e08a';

/** The colour of each kind of bill in a statement. */
const colors: Record<number, string> = {
  [CustomerBillType.saleReturn]: '#ff9f99',
  [CustomerBillType.purchaseReturn]: '#ff9d97',
  [CustomerBillType.collectMoney]: '#ffaa7f',
  [CustomerBillType.purchasePay]: '#ffaa7f',
  [CustomerBillType.recharge]: '#fad332',
};

export const statementTagColor = (bizType: number | string) => colors[Number(bizType)] ?? GREEN;
