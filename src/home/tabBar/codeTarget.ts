import type { ConnectIds } from '../../chain/links/InviteConnectStore';
import { connectPairs } from '../../chain/links/readOwnedWidgetConnect';
import { AppConfig } from '../../core/AppConfig';
import { tagIn } from '../../core/StickerLinks';
import { stores } from '../../core/stores';
import { TextUtl } from '../../core/texts/TextUtl';
import { parseCloudDeviceQr } from '../../devices/cloud/parseCloudDeviceQr';
import { hasRoute } from '../../navigation/routeRegistry';
import { appVersion } from '../../platform/appVersion';
import { originOf } from '../../platform/originOf';

/** What a kind of code leads to, as the maker has set it. */
interface Strategy {
  /** A pattern for the code. */
  match?: string;
  screenName?: string;
  /** JSON text. */
  params?: string;
  webUrl?: string;
  /** Older applications can't do it. */
  minVersion?: string;
}

export type CodeTarget =
  | { kind: 'page'; name: string; params: object }
  | { kind: 'device'; code: string; serialNo: string }
  | { kind: 'sticker'; code: string }
  /** An address that nobody vouches for. */
  | { kind: 'strange'; url: string }
  /** An upstream that would like to supply the shop. */
  | { kind: 'connect'; ids: ConnectIds }
  | { kind: 'upgrade' };

/** What goods may be called: without spaces, and with nothing that only addresses and records have. */
const BARCODE = /^[^\s:?&={}[\]"<>\\]{1,50}$/;

function parsed(text?: string): object {
  try {
    return JSON.parse(text ?? '') ?? {};
  } catch {
    return {};
  }
}

function matches({ match }: Strategy, code: string) {
  try {
    return Boolean(match) && new RegExp(match as string).test(code);
  } catch {
    return false;
  }
}

const numbersOf = (version: string) => version.split('.').map((part) => Number(part) || 0);

/** Whether this application is older than another version of it. */
export function isOlderThan(version: string, own = appVersion) {
  const [mine, theirs] = [numbersOf(own), numbersOf(version)];
  const at = theirs.findIndex((part, index) => part !== (mine[index] ?? 0));
  return at >= 0 && theirs[at] > (mine[at] ?? 0);
}

/** A page of the maker's may act for the user; any other one is only looked at. */
const isOwnPage = (url: string) =>
  Boolean(originOf(url)) && new URL(url).href.startsWith(AppConfig.commonWebDocUrl);

function byStrategy(code: string): CodeTarget | undefined {
  const strategies = stores.commonStore?.scanQrCodeAnalyzeStrategy;
  const list = (Array.isArray(strategies) ? strategies : []) as Strategy[];
  const found = list.find((strategy) => matches(strategy, code));
  if (!found) return undefined;
  const { screenName, params, webUrl, minVersion } = found;
  if (minVersion && isOlderThan(minVersion)) return { kind: 'upgrade' };
  if (screenName) {
    return hasRoute(screenName)
      ? { kind: 'page', name: screenName, params: parsed(params) }
      : { kind: 'upgrade' };
  }
  if (!webUrl) return undefined;
  const page = { url: webUrl, isForeign: !isOwnPage(webUrl) };
  return { kind: 'page', name: 'WebScreen', params: page };
}

/** What a scanned code is, and where it leads; nothing for one that means nothing here. */
export function codeTarget(code: string): CodeTarget | undefined {
  const param = TextUtl.getBillParamsByUrl(code);
  if (param) return { kind: 'page', name: 'ScanStorageScreen', params: { param } };
  const device = parseCloudDeviceQr(code);
  if (device) return { kind: 'device', code: device.deviceId, serialNo: device.serialNo };
  const known = byStrategy(code);
  if (known) return known;
  const ids = connectPairs(code);
  if (ids) return { kind: 'connect', ids };
  if (originOf(code)) {
    // Opened is what was looked at: with a backslash in it, devices read an address differently.
    const url = new URL(code).href;
    const tag = isOwnPage(url) && tagIn(url);
    if (tag) return { kind: 'sticker', code: tag.code };
    return isOwnPage(url)
      ? { kind: 'page', name: 'WebScreen', params: { url } }
      : { kind: 'strange', url };
  }
  if (BARCODE.test(code)) {
    return { kind: 'page', name: 'GlobalSearchScreen', params: { searchToken: code } };
  }
  return undefined;
}
