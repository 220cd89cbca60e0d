import type { Session } from '../people/session';
import { find } from '../records/record';

export const CURRENCIES = [
  { abbr: 'CNY', name: '人民币', unit: '元', symbol: '¥' },
  { abbr: 'HKD', name: '港币', unit: '港元', symbol: 'HK$' },
  { abbr: 'USD', name: '美元', unit: '美元', symbol: '$' },
  { abbr: 'EUR', name: '欧元', unit: '欧元', symbol: '€' },
  { abbr: 'MYR', name: '马来西亚林吉特', unit: '林吉特', symbol: 'RM' },
  { abbr: 'THB', name: '泰铢', unit: '泰铢', symbol: '฿' },
  { abbr: 'IDR', name: '印尼盾', unit: '印尼盾', symbol: 'Rp' },
  { abbr: 'KHR', name: '柬埔寨瑞尔', unit: '瑞尔', symbol: '៛' },
];

export function currencyOf({ unitId }: Pick<Session, 'unitId'>) {
  const currency = find('unit', unitId, { unitId })?.currency ?? 'CNY';
  return CURRENCIES.find(({ abbr }) => abbr === currency);
}
