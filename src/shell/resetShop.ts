import { runInAction } from 'mobx';
import { stores } from '../core/stores';
import { authApi } from '../login/authApi';
import { formatBusinessServerUrls } from '../login/businessServer';
import { forgetSession, resumeSessionServices } from '../login/logOut';
import { navigationRef } from '../navigation/navigationRef';
import type { KZError } from '../net/KZError';
import { NetClient } from '../net/NetClient';
import { NetErrorType } from '../net/NetErrorType';

import { startSync } from './startSync';

/** The server's word that nothing has changed there, or a request that never left. */
const LEAVES_ALL_AS_IT_WAS: NetErrorType[] = [NetErrorType.BusinessError, NetErrorType.NotInternet];

async function askForShop(unitId: number, shopId: number) {
  const mobile = stores.userStore.user?.deviceNo ?? '';
  const { data } = await authApi.changeShop({ unitId, mobile, shopId });
  return data;
}

/** Makes the server's new session record the current one, with everything that hangs on it. */
async function enterShop(unitId: number, data: Awaited<ReturnType<typeof askForShop>>) {
  const { commonStore, userStore } = stores;
  const clusterId = data.clusterId ?? commonStore.clusterId;
  const lines = formatBusinessServerUrls(data.urls);
  runInAction(() => {
    stores.reset();
    if (lines.length) commonStore.setBaseUrl(lines, clusterId);
    else commonStore.setClusterId(clusterId);
    commonStore.setUnitId(unitId);
    NetClient.setCommonParams({ sessionId: data.sessionId });
    userStore.saveUser(data);
    commonStore.hasIndustry = (data.extProps?.commonIndustry ?? 0) > 0;
  });
  await startSync();
  // The business screens stay open; nobody else begins the new shop's day.
  stores.startBusiness();
}

async function returnTo(unitId: number, shopId: number) {
  const data = await askForShop(unitId, shopId);
  if (!data) throw new Error('The server gave no session for the former shop');
  await enterShop(unitId, data);
}

function leaveToLogin() {
  forgetSession();
  navigationRef.navigate('AuthStack');
}

/** The caller has stopped what works for the old shop in the background. */
export async function resetShop(unitId: number, shopId: number) {
  const old = { unitId: stores.commonStore.unitId, shopId: stores.commonStore.shopId };
  let isElsewhere = false;
  try {
    const data = await askForShop(unitId, shopId).catch((error: KZError) => {
      isElsewhere = !LEAVES_ALL_AS_IT_WAS.includes(error.type);
      throw error;
    });
    if (!data) return resumeSessionServices();
    isElsewhere = true;
    await enterShop(unitId, data);
  } catch (error) {
    try {
      if (isElsewhere) await returnTo(old.unitId, old.shopId);
      resumeSessionServices();
    } catch {
      leaveToLogin();
    }
    throw error;
  }
}
