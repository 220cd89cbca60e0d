import { stores } from '../core/stores';

export const UNSALABLE_DAYS = 'unsalable_warning_days';

/** After so many days without a sale goods are unsalable, as far as this device knows. */
export const unsalableDays = () => Number(stores.commonStore.businessParams[UNSALABLE_DAYS]) || 30;
