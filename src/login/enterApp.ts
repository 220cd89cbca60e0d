import { runInAction } from 'mobx';
import { stores } from '../core/stores';
import { navigationRef } from '../navigation/navigationRef';

/** Prepares the session of the current user and opens the shop, or first the choice of its industry. */
export async function enterApp(assertCurrent?: () => void) {
  await stores.startSync();
  assertCurrent?.();
  const { commonStore, userStore } = stores;
  runInAction(() => {
    commonStore.hasIndustry = (userStore.user?.extProps?.commonIndustry ?? 0) > 0;
  });
  navigationRef.navigate(commonStore.hasIndustry ? 'DrawerScreen' : 'IndustryScreen');
}
