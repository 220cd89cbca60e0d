/*
 * Follows the link of a message to a page of the application, a web page inside it, a page outside
 * it or the update. openMessageLink chooses by linkType and by marks in the address; openPage and
 * openWebPage do the rest. A link that lacks what its type needs does nothing.
 */
import { AppConfig } from '../../../core/AppConfig';
import { stores } from '../../../core/stores';
import { addToAddress } from '../../../marketing/addToAddress';
import { withMarketFields } from '../../../marketing/openMarketPage';
import { navigationRef } from '../../../navigation/navigationRef';
import { hasRoute } from '../../../navigation/routeRegistry';
import { sdnSvc } from '../../../net/sdnSvc';
import { appVersion } from '../../../platform/appVersion';
import { deviceIdentity } from '../../../platform/deviceIdentity';
import { openExternalPage } from '../../../platform/openExternalPage';
import { CodePushSvc } from '../../updates/CodePushSvc';
import type { MessageLink } from './HomeMessage';

async function openWebPage(linkUrl: string, isMkt: boolean) {
  const { user, sessionId } = stores.userStore;
  const { shopId, unitId } = stores.commonStore;
  const { deviceId } = await deviceIdentity();
  // The market's fields go onto the link first, and the fields of shop, user and device are added
  // to the result.
  const url = addToAddress(isMkt ? await withMarketFields(linkUrl) : linkUrl, {
    shopId,
    staffId: user?.userId,
    sessionId,
    up: user?.deviceNo,
    bzUrl: sdnSvc.getCurrentUseLineByCode('base'),
    sn: user?.uniCode,
    unitId,
    appVersion,
    did: deviceId,
    userRole: user?.roleNames,
  });
  kzlog(`外链url: ${url}`);
  const isForeign = !url.startsWith(AppConfig.commonWebDocUrl);
  navigationRef.navigate('WebScreen', { url, isForeign });
}

/**
 * One name stands for the update and not for a route, so it is tested before the routes. A name
 * that isn't registered is passed over without a message. Missing and empty parameters both count
 * as an empty object.
 */
function openPage(name: string, params = '{}') {
  if (name === 'incremental_upgrade') return CodePushSvc.upgrade();
  if (!hasRoute(name)) return;
  try {
    // The text is parsed before navigate is called, so unreadable parameters leave the user where
    // he is.
    navigationRef.navigate(name, JSON.parse(params || '{}'));
  } catch {
    kzlog(`消息参数无法解析: ${params}`);
  }
}

/** Follows the main button of a message. */
export async function openMessageLink(link: MessageLink) {
  const { linkType, linkUrl, isMkt, screenName, screenParams } = link;
  if (linkType === 1 && screenName) return openPage(screenName, screenParams);
  // Type 1 without a screen name ends here too, as does type 2 without an address.
  if (linkType !== 2 || !linkUrl) return;
  // This and the update are web addresses by type, so both are picked out before the general case.
  if (linkUrl.includes('action=write-review')) return openExternalPage(linkUrl);
  if (linkUrl.includes('incremental-upgrade')) return CodePushSvc.upgrade();
  return openWebPage(linkUrl, isMkt === 1);
}
