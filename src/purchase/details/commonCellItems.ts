import type { TextKey } from '../../core/texts/i18n';

export interface CommonCell {
  type: 'common' | 'separator';
  key?: string;
  titleI18nKey?: TextKey;
  /** Shown without its sign, which the title tells. */
  isAbs?: boolean;
  isMoney?: boolean;
  dynamicTitleI18nKey?: (value: number) => TextKey;
}

const cell = (key: string, titleI18nKey: TextKey, more: Partial<CommonCell> = {}): CommonCell => ({
  type: 'common',
  key,
  titleI18nKey,
  ...more,
});

/** An amount that the supplier pays where it is below 0. */
const money = (key: string, paid: TextKey, returned: TextKey) =>
  cell(key, paid, {
    isAbs: true,
    isMoney: true,
    dynamicTitleI18nKey: (value) => (value < 0 ? returned : paid),
  });

const separator: CommonCell = { type: 'separator' };

/** The head of a saved purchase, in the order in which it is read. */
export const commonCellItems: CommonCell[] = [
  cell('shopId', 'shop'),
  separator,
  cell('billNo', 'billno'),
  cell('compId', 'provider'),
  money('supplierBalance', 'paidAhead', 'oweSupplierNow'),
  cell('ownerId', 'operator'),
  separator,
  money('totalMoney', 'shouldPaying', 'shouldReturn'),
  cell('scanRemoveGoodsMoney', 'scanRemoveGoodsMoney', { isMoney: true }),
  money('payMoney', 'actualPaying', 'actualReturn'),
  cell('offDebtMoney', 'neverPaidOfReturn', { isMoney: true }),
  cell('prepaid', 'paidByDeposit', { isMoney: true }),
  cell('settledLater', 'settledLater', { isMoney: true }),
  cell('favorMoney', 'favorMoney', { isMoney: true }),
  cell('otherCost', 'otherCost', { isMoney: true }),
  cell('totalNum', 'inGoods', {
    isAbs: true,
    dynamicTitleI18nKey: (value) => (value < 0 ? 'returnno' : 'inGoods'),
  }),
  separator,
  cell('proDate', 'businessTime'),
  cell('createdDate', 'createTime'),
  cell('rem', 'remark'),
  separator,
];

export const shouldHideWhereValIsZeroKeys = [
  'offDebtMoney',
  'settledLater',
  'supplierBalance',
  'favorMoney',
  'otherCost',
];
