/*
 * Decides when a card has to be tied to a WeChat application, and which name to show for it.
 */
import type { WechatApp } from '../card/memberCardApi';

export const shouldShowWechatAppSelector = (list: unknown) =>
  Array.isArray(list) && list.length > 0;

/** Only a new card needs a choice, where there is one. */
export const shouldBlockWechatAppSave = (isNew: boolean, list: unknown, selected: unknown) =>
  isNew && shouldShowWechatAppSelector(list) && !selected;

export function resolveWechatAppName(
  list: readonly WechatApp[] | undefined,
  selected: Partial<WechatApp> | undefined,
  appId?: string | number,
) {
  // Ids may be text or numbers. A chosen application's name goes before the one found here.
  const known = list?.find((app) => String(app.appId) === String(appId));
  return selected?.name || known?.name || '';
}
