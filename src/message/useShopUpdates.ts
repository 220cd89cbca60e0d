import { useEffect } from 'react';
import { followShop } from './followShop';

/** `followShop` while a page is open. */
export function useShopUpdates(follow: () => unknown) {
  useEffect(() => followShop(follow), [follow]);
}
