import { runInAction } from 'mobx';
import { RequestSvc } from '../net/RequestSvc';
import { captureSession } from './captureSession';
import { stores } from './stores';

/** Fills in the shop's goods that aren't goods: points, wiped-off change and other costs. */
export async function loadSpecailGoods() {
  const isSameSession = captureSession();
  const { data } = await RequestSvc.startRequest({
    apiKey: 'vx-dres-speicalSpu-list',
    pageSize: 0,
  });
  if (!isSameSession()) return;
  runInAction(() => {
    stores.commonStore.specialGoods = data?.rows ?? [];
  });
}
