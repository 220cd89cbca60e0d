/*
 * Carries out what an outside link asks for. The link's tagOne is looked up in a table, the
 * request is tracked, and then either a screen of the application opens, if the user has the right
 * to it, or a web page with details of shop and user in its address. A tag that isn't in the table
 * ends it before anything is tracked.
 */
import { AppConfig } from '../core/AppConfig';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { stores } from '../core/stores';
import type { EventName } from '../core/usage/EventName';
import { track } from '../core/usage/track';
import { addToAddress } from '../marketing/addToAddress';
import { navigationRef } from '../navigation/navigationRef';
import { appVersion } from '../platform/appVersion';

/** What an outside link can ask for. */
export const TagOne = { BindPaster: 'bindPaster', OpenH5: 'openH5' } as const;

export const TagOneActions = { JumpToScreen: 'jumpToScreen', JumpToH5: 'jumpToH5' } as const;

/**
 * The value is a route's name and has to match the one in the sticker routes.
 */
const ScreenNames = { BindPaster: 'TouchTickerStack' } as const;

const JUMP_FROM_MAPPING: { [from: string]: string | undefined } = {
  wechat: '微信',
  browser: '浏览器',
};

/**
 * With a screen given, the link opens that and its h5Path is ignored; without one, h5Path is
 * needed.
 */
interface TagAction {
  action: (typeof TagOneActions)[keyof typeof TagOneActions];
  screen?: string;
  trackEvent: keyof typeof EventName;
}

const TAG_ONE_ACTION_MAPPING: { [tagOne: string]: TagAction | undefined } = {
  [TagOne.BindPaster]: {
    action: TagOneActions.JumpToScreen,
    screen: ScreenNames.BindPaster,
    trackEvent: 'UA_BIND_PASTER',
  },
  [TagOne.OpenH5]: { action: TagOneActions.JumpToH5, trackEvent: 'UA_VALUE_ADD_APP' },
};

const SCREEN_PERMISSION_MAPPING: { [screen: string]: string | undefined } = {
  [ScreenNames.BindPaster]: Features.touchStickers.query,
};

/** What the maker's pages want to know when they are opened from outside. */
export function buildCommonH5Query({ from }: { from: string }) {
  // Read at the moment of the call. Without a user, staffId and mobile are undefined.
  const { user } = stores.userStore;
  return {
    theme: 'ff5500',
    hideNav: '1',
    version: appVersion,
    appName: 'qkrv',
    source: `share_${from}`,
    ts: String(Date.now()),
    shopId: stores.commonStore.shopId,
    staffId: user?.userId,
    mobile: user?.mobile,
  };
}

export interface TagPayload {
  tagOne?: string;
  from?: string;
  h5Path?: string;
  trackPath?: string;
}

/** Does what an outside link asks for; what this version doesn't know is nothing. */
export function tagActionHandler({ tagOne = '', from = '', h5Path, trackPath }: TagPayload) {
  const asked = TAG_ONE_ACTION_MAPPING[tagOne];
  if (!asked) return;
  // Tracked before the right is checked, so requests that are then refused count too. The source
  // wechat is recorded as 微信; one that isn't in the table is recorded as it came.
  track(asked.trackEvent, { path1: JUMP_FROM_MAPPING[from] ?? from, path2: trackPath });
  const { screen } = asked;
  if (screen) {
    const right = SCREEN_PERMISSION_MAPPING[screen];
    // A screen without an entry in the permission table opens for everybody. Either way the
    // function ends here, and a refusal doesn't fall through to the web page.
    if (!right || PermissionSvc.hasPermissionAndShowMessage(right)) navigationRef.navigate(screen);
    return;
  }
  // Anybody can send such a link: it leads nowhere but into the maker's own pages.
  if (!h5Path?.startsWith('/')) return;
  // The path is simply joined to the address, so the slash required above is what ends the host's
  // name; without it the path's first letters would become part of the host.
  const url = addToAddress(AppConfig.amktweb + h5Path, buildCommonH5Query({ from }));
  navigationRef.navigate('WebScreen', { url });
}
