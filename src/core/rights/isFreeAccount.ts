import { stores } from '../stores';

/** Whether the user only buys from wholesalers: he keeps no stock here, and has a home of his own. */
export const isFreeAccount = () => Number(stores.userStore.user?.extProps?.freeFlag) === 1;
