import { stores } from '../../core/stores';
import { navigationRef } from '../../navigation/navigationRef';

/** Only accounts that the server marks for it show the application on sample shops. */
export function canShowDuoDemonstration() {
  const { userStore, commonStore } = stores;
  return userStore.user?.extProps?.demoFlag === 1 && !commonStore.isSpecialAccount;
}

export function openDuoDemonstration() {
  if (canShowDuoDemonstration()) navigationRef.navigate('DemonstrationStack');
}
