import type { Session } from '../people/session';
import { find } from '../records/record';

export const CURRENCIES = [
  { abbr: 'CNY', name: '人民币', unit: '元', symbol: '¥' },
  { abbr: 'HKD', name: '港币', unit: '港元', symbol: 'HK$' },
  { abbr: 'USD', name: '美元', unit: '美元', symbol: '$' },
  { abbr: 'EUR', name: '欧元', unit: '欧元', symbol: '€' },
  { abbr: 'GBP', name: '英镑', unit: '英镑', symbol: '£' },
  { abbr: 'JPY', name: '日元', unit: '日元', symbol: '¥' },
  { abbr: 'TWD', name: '新台币', unit: '新台币', symbol: 'NT$' },
  { abbr: 'RUB', name: '卢布', unit: '卢布', symbol: '₽' },
  { abbr: 'GEL', name: '拉里', unit: '拉里', symbol: '₾' },
  { abbr: 'MYR', name: '马来西亚林吉特', unit: '林吉特', symbol: 'RM' },
  { abbr: 'THB', name: '泰铢', unit: '泰铢', symbol: '฿' },
  { abbr: 'IDR', name: '印尼盾', unit: '印尼盾', symbol: 'Rp' },
  { abbr: 'KHR', name: '柬埔寨瑞尔', unit: '瑞尔', symbol: '៛' },
];

/** Money without cents. */
export const WHOLE = ['JPY', 'IDR', 'KHR'];

export function currencyOf({ unitId }: Pick<Session, 'unitId'>) {
  const currency = find('unit', unitId, { unitId })?.currency ?? 'CNY';
  return CURRENCIES.find(({ abbr }) => abbr === currency);
}
