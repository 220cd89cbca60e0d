/*
 * Finds out where a tap on the membership card leads, and goes there once everything is loaded.
 * The work under the loading sign only returns a function that navigates, or nothing; it is called
 * afterwards. A shop with the card goes to it or to the choice among several, one without it to
 * the introduction.
 */
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { captureSession } from '../../core/loading/captureSession';
import { AppMarketConfig } from '../../core/market/AppMarketConfig';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { VIPCardStore } from './VIPCardStore';

interface Navigation {
  navigate(name: string, params?: object): void;
}

/** Opens the shop's card; where there are several and none is the shop's, it is chosen first. */
async function openCard(navigation: Navigation, forceEdit: boolean) {
  const cardId = await stores.commonStore.getShopCardId();
  const store = new VIPCardStore();
  // The list is needed only where the shop has no card of its own yet.
  const cards = cardId ? [] : await store.loadCardList();
  return () => {
    if (cards.length && store.enableMultiCard) {
      AppAlert.alert(t('pleaseBindVipCard'));
      navigation.navigate('CardListScreen', { store });
    } else navigation.navigate('VIPCardIndexScreen', { store, forceEdit });
  };
}

/** Opens the shop's membership card, or tells a shop without one what it is. */
export async function onOpenVIPCard(navigation: Navigation, { forceEdit = false } = {}) {
  // Taken before the first wait, so an answer that comes after a change of session opens no
  // screen.
  const isSameSession = captureSession();
  try {
    const open = await withLoading(async () => {
      if (await AppMarketConfig.loadVipCardSate()) return openCard(navigation, forceEdit);
      // The check shows its own message; returning nothing then means no navigation.
      if (!PermissionSvc.hasPermissionAndShowMessage(Features.appMarket.editVipCard)) return;
      return () => navigation.navigate('VIPCardIntroduceScreen');
    });
    if (isSameSession()) open?.();
  } catch (error) {
    showError(error);
  }
}
