/*
 * Looks up one style by its id and opens the share sheet with its name, customer price, first
 * picture and the link that the caller hands in.
 */
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { withLoading } from '../../components/popup/withLoading';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { goodsWithIds } from '../goodsWithIds';
import { priceForCustomers } from '../prices/salePriceOf';
import { GoodsShareSheet } from './GoodsShareSheet';

/** Brings one style to a customer, who sees it behind a link. */
export async function shareWithCustomer(goodsId: number | string, url: string) {
  const [goods] = await withLoading(() => goodsWithIds([goodsId]));
  // An empty answer rejects the caller's promise here, before a sheet opens.
  if (!goods) throw new Error(t('listFailed'));
  // Several ids may stand in docId: '12,13' gives '12'.
  const [picture] = String(goods.docId ?? '').split(',');
  GoodsShareSheet.show({
    name: goods.name,
    price: priceForCustomers(goods as never),
    picture: getUrlFromAllByHeight.docURLWithWH(picture, 400, 400),
    url,
    hint: t('scanToSeeGoods', { shop: stores.userStore.user?.shopName ?? '' }),
  });
}
