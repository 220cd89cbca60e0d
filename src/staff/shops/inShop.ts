import { stores } from '../../core/stores';

/** Who works in several shops sees whose goods, drawer or settings a page is about. */
export const inShop = (title = '') =>
  [title, stores.shopManageStore?.shopHere].filter(Boolean).join(' · ');
