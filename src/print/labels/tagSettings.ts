import { BillType } from '../../bill/BillType';
import { PrintManager } from '../PrintManager';
import type { PrintSettingStore } from '../PrintSettingStore';

/** The label template that was opened last; after `fetchSetting()` the one that the shop follows. */
export const tagSettings = () =>
  PrintManager.shared().printTemplateManager.printSettingStores.get(
    BillType.TAG,
  ) as PrintSettingStore;
