/*
 * Holds the two steps shared by the screens that let shops join: a prompt that writes a name into
 * the store, and the sending with its toast. Errors end here as false.
 */
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { t } from '../../core/texts/i18n';
import type { ChainShop } from './ChainSvc';
import type { RequestAddChainShopStore } from './RequestAddChainShopStore';

const LONGEST_NAME = 40;

/** Asks by which name the head office is to know a shop. */
export const editShopName = (store: RequestAddChainShopStore, shop: ChainShop) =>
  PromptInputDialog.show({
    title: t('nameInChain'),
    defaultText: shop.shopName,
    maxLength: LONGEST_NAME,
    // The store trims the name and ignores a blank one, so the former name stays.
    onConfirm: (name) => store.editShopName(shop, name),
  });

/** Sends the chosen shops, and tells whether they have joined or wait. */
export async function joinChain(store: RequestAddChainShopStore) {
  // With nothing ticked it still goes on if shops were waiting, because that request withdraws
  // them.
  if (!store.selectedShops.length && !store.waitJoinShops.length) {
    Toast.show(t('pleaseSelShop'));
    return false;
  }
  try {
    const isJoined = await withLoading(() => store.confirmJoin());
    // Matters only when nothing has joined: no ticks then means withdrawn, otherwise sent.
    const isWithdrawn = !store.selectedShops.length;
    Toast.success(
      t(isJoined ? 'chainJoined' : isWithdrawn ? 'chainRequestWithdrawn' : 'chainRequestSent'),
    );
    return true;
  } catch (error) {
    showError(error);
    return false;
  }
}
