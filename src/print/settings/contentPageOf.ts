import { SceneType } from '../SceneType';

const PAGES: Partial<Record<SceneType, string>> = {
  [SceneType.bill]: 'OldPrinTemplateListScreen',
  [SceneType.barcode]: 'TagPrintSettingScreen',
};

/** Where the shop says what stands on the papers of a printer; those for boxes and parcels are always alike. */
export const contentPageOf = (scene: SceneType | undefined) => scene && PAGES[scene];
