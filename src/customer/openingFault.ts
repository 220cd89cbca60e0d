import { stores } from '../core/stores';
import type { TextKey } from '../core/texts/i18n';

/** What a customer brings as credit is money that nobody has paid in here: only an owner enters it. */
export const openingFault = (balance: unknown): TextKey | undefined =>
  Number(balance) > 0 && !stores.userStore.isBoss() ? 'openingCreditIsOwners' : undefined;
