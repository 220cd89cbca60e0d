/** Whom a setting belongs to. */
export const SettingScope = { shop: 'shop', unit: 'unit', user: 'user' } as const;
export type SettingScope = keyof typeof SettingScope;

/** What a setting is about. */
export const SettingModule = {
  goods: 'goods',
  bill: 'bill',
  custAndProvider: 'custAndProvider',
  other: 'other',
} as const;
export type SettingModule = keyof typeof SettingModule;
