import { NumberUtl } from '../../core/numbers/NumberUtl';
import type { TextKey } from '../../core/texts/i18n';
import { t } from '../../core/texts/i18n';
import { Validators } from '../../core/texts/Validators';
import { discountFault } from '../discountFault';
import { openingFault } from '../openingFault';

export type FormKey =
  | 'userName'
  | 'mobile'
  | 'gender'
  | 'birthday'
  | 'birthMd'
  | 'birthLunarFlag'
  | 'vipFlag'
  | 'initScore'
  | 'balance'
  | 'openingMoney'
  | 'rank'
  | 'discount'
  | 'priceType'
  | 'staffId'
  | 'referrerId'
  | 'address'
  | 'rem';

export interface FormItem {
  key: FormKey;
  title: TextKey;
  /** How a new value is given and kept; a text without it. */
  valueType?: 'num' | 'phone' | 'actionsheet' | 'switch' | 'date' | 'customer' | 'remark';
  isRequire?: boolean;
  enableEdit?: boolean;
  maxLength?: number;
  hintMessage?: string;
  /** Says above the choices what follows from them. */
  choiceHint?: TextKey;
  /** Says what is expected instead of a typed text. */
  checkHandler?: (text: string) => string | undefined;
}

const typedDiscountFault = (text: string) =>
  NumberUtl.isNumber(text) ? discountFault(text) : undefined;

const phoneFault = (text: string) =>
  text && !Validators.isAnyPhone(Validators.getRealPhone(text))
    ? t('inputLegalPhoneNum')
    : undefined;

function openingText(text: string) {
  const fault = openingFault(text);
  return fault && t(fault);
}

/** The rows of the form, in their order. */
export const editorItems: FormItem[] = [
  { key: 'userName', title: 'personName', isRequire: true, maxLength: 50 },
  { key: 'mobile', title: 'phone', valueType: 'phone', maxLength: 50, checkHandler: phoneFault },
  { key: 'gender', title: 'gender', valueType: 'actionsheet' },
  { key: 'birthday', title: 'solarCalendarBir', valueType: 'date' },
  { key: 'birthMd', title: 'lunarCalendarBir', valueType: 'date' },
  { key: 'vipFlag', title: 'member', valueType: 'switch' },
  { key: 'rank', title: 'vipRank', valueType: 'actionsheet' },
  { key: 'initScore', title: 'initPoints', valueType: 'num' },
  {
    key: 'balance',
    title: 'startBalance',
    valueType: 'num',
    checkHandler: openingText,
  },
  { key: 'openingMoney', title: 'startBalance', valueType: 'num' },
  {
    key: 'discount',
    title: 'discount',
    valueType: 'num',
    checkHandler: typedDiscountFault,
  },
  {
    key: 'priceType',
    title: 'priceType',
    valueType: 'actionsheet',
    choiceHint: 'priceTypeOfCustomer',
  },
  { key: 'staffId', title: 'ownStaff', valueType: 'actionsheet' },
  { key: 'referrerId', title: 'referrer', valueType: 'customer' },
  { key: 'address', title: 'address', maxLength: 200 },
  { key: 'rem', title: 'remark', valueType: 'remark', maxLength: 256 },
];
