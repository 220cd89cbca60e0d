import { marksHere } from './figureText';
import { type TextKey, t } from './i18n';

/** A text that has figures in it: "12.5 becomes 13". */
export const exampleText = (key: TextKey) =>
  t(key).replace(/(\d)[.,](?=\d)/g, `$1${marksHere().decimal}`);
