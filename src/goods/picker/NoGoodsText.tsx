import { useEffect, useState } from 'react';
import { t } from '../../core/texts/i18n';
import { GoodsSvc } from '../../db/GoodsSvc';

/** What an empty list of goods says: that nothing was found, or that the shop has none yet. */
export function NoGoodsText() {
  const [hasGoods, setHasGoods] = useState<boolean>();
  useEffect(() => {
    GoodsSvc.fetchGoodsItemsWithParams({ limit: 1 }).then(
      ({ length }) => setHasGoods(length > 0),
      () => setHasGoods(true),
    );
  }, []);
  if (hasGoods === undefined) return null;
  return t(hasGoods ? 'noData' : 'noGoodsYet');
}
