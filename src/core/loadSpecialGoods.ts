import { runInAction } from 'mobx';
import { CommonSvc } from './CommonSvc';
import { captureSession } from './loading/captureSession';
import { stores } from './stores';

/** Fills in the shop's goods that aren't goods: points, wiped-off change and other costs. */
export async function loadSpecialGoods() {
  const isSameSession = captureSession();
  const { data } = await CommonSvc.specialGoods();
  if (!isSameSession()) return;
  runInAction(() => {
    stores.commonStore.specialGoods = data?.rows ?? [];
  });
}
