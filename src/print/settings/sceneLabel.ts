/*
 * Gives a scene's translated name, or an empty text without one; the Record demands a label per
 * scene.
 */
import { type TextKey, t } from '../../core/texts/i18n';
import { SceneType } from '../SceneType';

const LABELS: Record<SceneType, TextKey> = {
  [SceneType.bill]: 'ticket',
  [SceneType.barcode]: 'printSceneBarcode',
  [SceneType.box]: 'boxSticker',
  [SceneType.express]: 'printSceneExpress',
};

export const sceneLabel = (scene?: SceneType) => (scene ? t(LABELS[scene]) : '');
