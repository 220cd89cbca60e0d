import type { TextKey } from '../../core/texts/i18n';

export const ALL_TYPES = '-1';

/** By what stock moves, as the server numbers it. */
export const MOVEMENT_TITLES: [key: string, title: TextKey][] = [
  [ALL_TYPES, 'all'],
  ['1112', 'sales'],
  ['1300', 'purchase'],
  ['3500', 'check'],
  ['3700', 'transfersOut'],
  ['3800', 'transfersIn'],
  ['3100', 'openingReceipt'],
  ['3101', 'createDressCode'],
  ['3400', 'stockChanges'],
  ['3820', 'seasonWarehouseOut'],
  ['3720', 'seasonWarehouseIn'],
  ['6300', 'scoreExchange'],
];
