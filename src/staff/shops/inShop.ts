import { stores } from '../../core/stores';

/** Who works in several shops sees whose goods, drawer or settings a page is about. */
export const inShop = (title = '', shop = stores.shopManageStore?.shopHere) =>
  [title, shop].filter(Boolean).join(' · ');
