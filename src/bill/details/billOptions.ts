import { IconConfigs } from '../../components/icons/IconConfigs';
import type { IconFontProps } from '../../components/icons/IconFont';
import { type TextKey, t } from '../../core/texts/i18n';

/** What the menu of a saved bill offers. */
export const BillDetailsNavOptions = {
  SHARE: 'share',
  COPY: 'copy',
  INVALID: 'invalid',
  CHANGE_STAFF: 'changeStaff',
  MODIFY_RECORD: 'modifyRecord',
  PRINT_TAG: 'printTag',
  PREVIEW_BILL: 'previewBill',
  HAND_OUT: 'handOut',
  EXPRESS_SHIPPING: 'expressShipping',
} as const;

export type BillDetailsNavOption =
  (typeof BillDetailsNavOptions)[keyof typeof BillDetailsNavOptions];

export const BillDetailsNavOptionTitles: Record<BillDetailsNavOption, TextKey> = {
  share: 'share',
  copy: 'copyBill',
  invalid: 'voidBill',
  changeStaff: 'changeSalesperson',
  modifyRecord: 'changeRecord',
  printTag: 'printTags',
  previewBill: 'previewBill',
  handOut: 'handOutGoods',
  expressShipping: 'expressShipping',
};

export const BillDetailsNavOptionIcons: Record<BillDetailsNavOption, IconFontProps> = {
  share: IconConfigs.billShare,
  copy: IconConfigs.copy,
  invalid: IconConfigs.billInvalid,
  changeStaff: IconConfigs.staff,
  modifyRecord: IconConfigs.modifyRecord,
  printTag: IconConfigs.print,
  previewBill: IconConfigs.search,
  handOut: IconConfigs.bag,
  expressShipping: IconConfigs.delivery,
};

export const menuOption = (type: BillDetailsNavOption) => ({
  type,
  title: t(BillDetailsNavOptionTitles[type]),
  iconConfig: BillDetailsNavOptionIcons[type],
});

/** What the bar below a saved bill offers. */
export const BillDetailsFooterOptions = {
  SHARE_ORDER: 'shareOrder',
  TICKET: 'ticket',
  PAY: 'pay',
  REFUND: 'refund',
  EXCHANGE: 'exchange',
  PRINT: 'print',
  EDIT: 'edit',
} as const;

export type BillDetailsFooterOption =
  (typeof BillDetailsFooterOptions)[keyof typeof BillDetailsFooterOptions];

export const BillDetailsFooterOptionTitles: Record<BillDetailsFooterOption, TextKey> = {
  shareOrder: 'showcaseOrder',
  ticket: 'electronicTicket',
  pay: 'collectAgain',
  refund: 'refundGoods',
  exchange: 'exchangeGoods',
  print: 'print',
  edit: 'edit',
};

export const BillDetailsFooterOptionIcons: Record<BillDetailsFooterOption, IconFontProps> = {
  shareOrder: { name: 'danju-shaidan', size: 20 },
  ticket: { name: 'danju-dayin2', size: 20 },
  pay: IconConfigs.goPaying,
  refund: IconConfigs.rollback,
  exchange: IconConfigs.change,
  print: IconConfigs.print,
  edit: IconConfigs.billEditRed,
};
