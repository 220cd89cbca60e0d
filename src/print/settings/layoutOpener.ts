import { AppConfig } from '../../core/AppConfig';
import { navigationRef } from '../../navigation/navigationRef';
import type { ShopTemplate } from '../Print3TemplateManager';
import { SceneType } from '../SceneType';
import { jumpToTempH5 } from './jumpToTempH5';

const PAGES: Partial<Record<SceneType, string>> = {
  [SceneType.bill]: 'OldPrinTemplateListScreen',
  [SceneType.barcode]: 'TagPrintSettingScreen',
};

/**
 * Leads to what stands on the papers of a printer. Those for parcels are always alike; without the
 * print centre's page, so are those for boxes, and the others are the same for each printer.
 */
export function layoutOpener(template: ShopTemplate) {
  const { id: printerConfigId, printerTypeId, scene } = template;
  if (!scene || scene === SceneType.express) return undefined;
  if (AppConfig.printWebUrl) {
    return () => jumpToTempH5({ printerConfigId, printerTypeId, scene });
  }
  const page = PAGES[scene];
  return page ? () => navigationRef.navigate(page) : undefined;
}
