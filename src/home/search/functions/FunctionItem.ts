import { type TextKey, t } from '../../../core/texts/i18n';
import type { navigationRef } from '../../../navigation/navigationRef';

export type Navigation = Pick<typeof navigationRef, 'navigate' | 'push' | 'dispatch'>;

/** A place or an action of the application that can be found by its name. */
export interface FunctionItem {
  title: TextKey;
  /** Texts with its other names and words: who types one of them means it. */
  alsoCalled?: TextKey[];
  customHide?: () => boolean;
  /** The function that the user must be granted. */
  permissionCode?: string;
  targetScreen?: string;
  params?: object;
  /** Opens the place in its own way, in place of `targetScreen`. */
  customNavigate?: (navigation: Navigation) => unknown;
}

export const functionTitle = ({ title }: FunctionItem) => t(title);

/** All that it is called. */
export const functionNames = (item: FunctionItem) => [
  functionTitle(item),
  ...(item.alsoCalled ?? []).map((key) => t(key)),
];
