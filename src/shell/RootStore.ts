import { action } from 'mobx';
import { AppAlert } from '../components/popup/AppAlert';
import { CommonStore } from '../core/CommonStore';
import { captureSession } from '../core/loading/captureSession';
import { AppMarketConfig } from '../core/market/AppMarketConfig';
import { type SessionStore, stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import {
  assertDuoAuthHydrationCurrent,
  beginDuoAuthHydration,
  cancelDuoAuthHydration,
  isDuoAuthHydrationCurrent,
} from '../duo/DuoAuthHydration';
import { DUO_STALE_SESSION_RESULT } from '../duo/DuoSessionOwner';
import { isDuoNavigatorCapableAtLaunch } from '../duo/isDuoNavigatorCapableAtLaunch';
import { SupplierPlatformStore } from '../getGoods/SupplierPlatformStore';
import { askForSession } from '../login/askForSession';
import { IndustrySelectionStore } from '../login/industry/IndustrySelectionStore';
import { NetClient } from '../net/NetClient';
import { UserStore } from '../net/UserStore';
import { fetchAhead } from './fetchAhead';
import { resetShop } from './resetShop';
import { catchUp, startSync, syncRequireData } from './startSync';

async function loadCache() {
  const token = isDuoNavigatorCapableAtLaunch ? beginDuoAuthHydration(stores) : null;
  try {
    assertDuoAuthHydrationCurrent(token, stores);
    await stores.commonStore.initialSetup(token);
    assertDuoAuthHydrationCurrent(token, stores);
    await stores.userStore.initialSetup(token);
    assertDuoAuthHydrationCurrent(token, stores);
  } catch (error) {
    const isCurrent = isDuoAuthHydrationCurrent(token, stores);
    cancelDuoAuthHydration(token);
    throw isCurrent ? error : DUO_STALE_SESSION_RESULT;
  }
}

const isStore = (entry: unknown): entry is SessionStore => typeof entry === 'object';

NetClient.setRequestConfig({ onFailure: askForSession });

let isStarted = () => false;
let starting: Promise<void> = Promise.resolve();

/** Whoever calls it while the shop is being opened waits for the same end. */
function startBusiness() {
  if (!isStarted()) starting = openBusiness();
  return starting;
}

async function openBusiness() {
  const isSameSession = captureSession();
  isStarted = isSameSession;
  try {
    const { Starter } = await import('./Starter');
    await Starter.shared().start();
  } catch (error) {
    if (!isSameSession()) return;
    isStarted = () => false;
    AppAlert.alert(t('killAppReIn'), (error as Error).message);
  }
}

const reset = action(() => {
  isStarted = () => false;
  // Without a user first: whatever the other stores have asked for then belongs to nobody.
  stores.userStore.endSession();
  for (const store of Object.values(stores).filter(isStore)) store.endSession();
  AppMarketConfig.endSession();
});

// The stores of the business screens come with the first synchronisation: see businessStores.
Object.assign(stores, {
  commonStore: new CommonStore(),
  supplierPlatform: new SupplierPlatformStore(),
  userStore: new UserStore(),
  industrySelectionStore: new IndustrySelectionStore(),
  loadCache,
  startSync,
  syncRequireData,
  catchUp,
  startBusiness,
  fetchAhead,
  resetShop,
  reset,
});
