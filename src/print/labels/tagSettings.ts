import { BillType } from '../../bill/BillType';
import { PrintManager } from '../PrintManager';
import type { PrintSettingStore } from '../PrintSettingStore';

/** The label template that was opened last; after `loadTagSettings()` the one that the shop follows. */
export const tagSettings = () =>
  PrintManager.shared().printTemplateManager.printSettingStores.get(
    BillType.TAG,
  ) as PrintSettingStore;

let openEditors = 0;

/** A page changes the template from now on; gives the function that ends it. */
export function editTagSettings() {
  openEditors += 1;
  return () => {
    openEditors -= 1;
  };
}

/** Says with how many labels goods begin. On a wide screen somebody may be editing just that. */
export async function loadTagSettings() {
  if (!openEditors) await tagSettings().fetchSetting();
}
