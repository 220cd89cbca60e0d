/*
 * Prepares a session in two waves: first the rights, parameters and shop that business screens
 * depend on, then everything that may arrive later. Both exported entry points run the required
 * wave to its end and hand the optional loads to renewInBackground one by one. The required wave
 * first merges the business stores into the shared stores object, since its own steps read from
 * there. The user may change while a reply is pending, so the entry points and the shop loaders
 * ask captureSession's function again after waiting and stop if the session is another one.
 */
import { runInAction } from 'mobx';
import { NewbieTaskManager } from '../components/guide/newbie/NewbieTaskManager';
import { AppAlert } from '../components/popup/AppAlert';
import { captureSession } from '../core/loading/captureSession';
import { lazyLoadRequest, sessionKey } from '../core/loading/lazyLoadRequest';
import { againLater } from '../core/loading/loadAgain';
import { LocalSettings } from '../core/parameters/LocalSettings';
import {
  loadForbidModifyFavorMoneyParam,
  loadFuncParams,
  loadFunctions,
  loadRoleParams,
  loadShopParams,
  loadTenantParams,
  loadUserBizParams,
  loadUserParams,
} from '../core/parameters/parameterLoaders';
import {
  getRegion,
  loadOptionalSystemParam,
  loadPrinterPrefixMap,
  loadSaleEndDateCount,
  loadShowClawBindStatus,
  loadSystemParams,
  loadVipRulesColor,
  restoreImageServerUrl,
} from '../core/parameters/systemLoaders';
import { holdRenewals, renewInBackground } from '../core/renewals';
import { RightsSvc } from '../core/rights/RightsSvc';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { DbSyncCore } from '../db/DbSyncCore';
import { MessageSvc } from '../message/MessageSvc';
import { shopApi } from '../staff/shops/shopApi';

/**
 * The one import of the business stores, pending or done. Callers that come while it is pending
 * get the same promise.
 */
let business: Promise<unknown> | undefined;

/** Whoever has worked here has all that the next one needs. */
export const isBusinessLoaded = () => Boolean(business);

/** They are as large as everything up to the login together, and come when first needed. */
export function loadBusinessStores() {
  // Object.assign fills the existing stores object, so modules that imported it earlier see the
  // added stores too.
  business ??= import('./businessStores').then(
    ({ businessStores }) => Object.assign(stores, businessStores),
    (error) => {
      // A failed import is forgotten, so the next call tries again; rethrowing lets the present
      // callers fail as well.
      business = undefined;
      throw error;
    },
  );
  return business;
}

function loadGenerals() {
  const { user } = stores.userStore;
  const fetch = () => RightsSvc.generals({ jsonParam: { roleId: user?.roleIds } });
  return lazyLoadRequest(fetch, sessionKey('syncGeneralFuncs', user), ({ data }) => {
    runInAction(() => {
      stores.commonStore.generals = data.rows ?? [];
    });
  });
}

function loadCurrentShop() {
  const { shopManageStore, commonStore, userStore } = stores;
  const fetch = () => shopApi.loadShop(commonStore.shopId);
  return lazyLoadRequest(fetch, sessionKey('loadCurrentShopInfo', userStore.user), ({ data }) => {
    runInAction(() => {
      commonStore.shopDetail = shopManageStore.applyShopInfo(data);
    });
  });
}

/** Rights, parameters and the current shop: without them no business screen may open. */
export async function syncRequireData() {
  // Has to finish before the stores are destructured below, or those it merges in could be
  // undefined.
  await loadBusinessStores();
  const { accountsStore, commonStore, shopManageStore } = stores;
  const required = Promise.all([
    loadFunctions(),
    loadGenerals(),
    loadCurrentShop(),
    loadFuncParams(),
    loadShopParams(),
    loadRoleParams(),
    loadTenantParams(),
    loadUserParams(),
    loadUserBizParams(),
    loadForbidModifyFavorMoneyParam(),
    loadSystemParams(),
    loadPrinterPrefixMap(),
  ]);
  // Who pays without the accounts is told there.
  const accounts = accountsStore.refresh().catch(() => undefined);
  // Started before the required loads are awaited, so both run side by side.
  const lists = Promise.all([accounts, shopManageStore.getShopList()]);
  // The first result holds twelve answers, one for each required load. Twelve truthy ones let the
  // caller go on at once; a single falsy one makes it wait for the accounts and the shop list too.
  const [wereKept] = await Promise.all([
    required,
    commonStore.restoreLastKnown(),
    NewbieTaskManager.shared().expectCard(),
  ]);
  // Who has worked here before needn't wait for the network; the lists follow.
  if (!wereKept.every(Boolean)) await lists;
}

async function loadShops() {
  const isSameSession = captureSession();
  const shops = await stores.shopManageStore.loadAllShops();
  // A reply that belongs to an earlier session is dropped, or it would replace the shops of the
  // present one.
  if (!isSameSession()) return;
  runInAction(() => {
    stores.commonStore.shops = shops;
    stores.quickFuncStore.offerAnew();
  });
}

async function loadShopsOfDevice() {
  const isSameSession = captureSession();
  const shops = await stores.shopManageStore.loadShopsBySN();
  if (!isSameSession()) return;
  runInAction(() => {
    stores.commonStore.shopsBySN = shops;
  });
}

async function loadImageServer() {
  const isSameSession = captureSession();
  try {
    await restoreImageServerUrl();
  } catch (error) {
    // The retry gets the session check along with it, while the alert is shown only if the same
    // session is still open.
    againLater(restoreImageServerUrl, error, isSameSession);
    if (isSameSession()) AppAlert.alert(t('imageServerFailed'), (error as Error).message);
  }
}

/** What may come after the first screen. Each failure stays alone. */
function syncOptionalData() {
  const { commonStore, priceTypeStore, goodPropsStore } = stores;
  // Functions, not promises: building the list sends nothing yet.
  const loads: (() => Promise<unknown>)[] = [
    loadImageServer,
    getRegion,
    loadSaleEndDateCount,
    loadOptionalSystemParam,
    () => priceTypeStore.getPriceItems(),
    () => priceTypeStore.getMallPriceItem(),
    () => commonStore.onlinePay.load(),
    () => commonStore.loadPriceUnit(),
    loadShops,
    loadShopsOfDevice,
    () => commonStore.loadGoodUIConfig(),
    () => commonStore.fetchGoodsCodeSetting(),
    () => goodPropsStore.fetchDefUnit(),
    () => commonStore.loadGoodsDefaultNameLengthMax(),
    () => commonStore.findActOpenRecords(),
    () => commonStore.fetchChainShopUseChainScore(),
    () => commonStore.fetchIsChainShop(),
    () => LocalSettings.refreshSetting(),
    loadVipRulesColor,
    loadShowClawBindStatus,
  ];
  for (const load of loads) renewInBackground(load);
}

/** Prepares a session that the server has confirmed. */
export async function startSync() {
  const { commonStore, userStore } = stores;
  // The record knows best: the session may have been moved to another unit.
  if (userStore.user && userStore.user.unitId !== commonStore.unitId) {
    // Comes before captureSession, so that the session captured below already has the right unit.
    commonStore.setUnitId(userStore.user.unitId);
  }
  const isSameSession = captureSession();
  holdRenewals();
  await syncRequireData();
  if (!isSameSession()) return;
  MessageSvc.start();
  syncOptionalData();
}

/** Reads anew what a start reads: the server couldn't tell this device what has changed. */
export async function catchUp() {
  const isSameSession = captureSession();
  await syncRequireData();
  if (!isSameSession()) return;
  syncOptionalData();
  // Runs once the optional loads are handed over, without waiting for their results.
  await DbSyncCore.syncData();
}
