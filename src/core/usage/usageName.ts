import zhHansCn from '../../resource/texts/zhHansCn';
import type { TextKey } from '../texts/i18n';

/** Usage figures name a thing in one language, whatever the user reads. */
export const usageName = (key: TextKey) => zhHansCn[key];
