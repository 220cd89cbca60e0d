import { isBillNo } from '../bill/history/isBillNo';
import { showError } from '../components/popup/showError';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { pageTurns } from '../navigation/pageTurns';
import { terminalScanner } from '../platform/terminalScanner';
import { canHaveScanGuns } from './guns/canHaveScanGuns';
import { openScannedBill } from './openScannedBill';
import { refuseCode } from './refuseCode';
import { whyNoBill } from './whyNoBill';

type Observer = (code: string) => unknown;

const observers = new Map<symbol, { callback: Observer; pageKey?: string }>();
let isListening = false;

/** Cloud scanners read for who waits for codes; without a service for them nothing is loaded. */
async function followCloudScanners() {
  const { thirdPartyServerUrl, tenantParams } = stores.commonStore ?? {};
  if (!thirdPartyServerUrl?.printerUrl || tenantParams.enable_cloud_scan_gun === '0') return;
  const { cloudScanners } = await import('./cloud/cloudScanners');
  cloudScanners.onCode = (code) => SmartScannerSvc.dispatch(code);
  // There may be more or fewer who wait than when the loading began.
  cloudScanners.listen(observers.size > 0);
}

/** Bluetooth scan guns connect by themselves while somebody waits for codes. */
async function followScanGuns() {
  if (!canHaveScanGuns()) return;
  const { scanGuns } = await import('./guns/scanGuns');
  scanGuns.onCode = (code) => SmartScannerSvc.dispatch(code);
  scanGuns.listen(observers.size > 0);
}

const follow = () =>
  Promise.all([followCloudScanners(), followScanGuns()]).catch((error) =>
    kzlog(`scanners: ${error}`),
  );

const refuse = (code: string, isFromField: boolean) =>
  refuseCode(whyNoBill(code) ?? t(isFromField ? 'cannotScanHere' : 'codeNotTaken'));

/** What lies over the pages comes before all of them. */
const turnOf = (pageKey?: string) => (pageKey ? pageTurns.of(pageKey) : Number.POSITIVE_INFINITY);

/**
 * Leads codes from scanners to the screen in front. When that one goes, the one behind gets them again.
 * Of two pages side by side it is the one that was touched last.
 */
export const SmartScannerSvc = {
  /** `pageKey` is the key of the route that takes the codes. */
  addObserver(callback: Observer, pageKey?: string): symbol {
    SmartScannerSvc.addPdaReceiver();
    const key = Symbol('addObserver');
    turnOf(pageKey);
    observers.set(key, { callback, pageKey });
    follow();
    return key;
  },

  removeObserver(key: symbol) {
    observers.delete(key);
    if (!observers.size) follow();
  },

  dispatch(code: string, isFromField = false) {
    const waiting = [...observers.values()];
    const turn = Math.max(...waiting.map(({ pageKey }) => turnOf(pageKey)));
    const front = waiting.findLast(({ pageKey }) => turnOf(pageKey) === turn);
    // Many scanners end a code with a blank or a tab.
    const text = code.replace(/[\r\n|]/g, '').trim();
    if (front) front.callback(text);
    else if (!isBillNo(text)) refuse(text, isFromField);
    else openScannedBill(text).then((isOpen) => isOpen || refuse(text, isFromField), showError);
  },

  addPdaReceiver() {
    if (isListening) return;
    isListening = true;
    terminalScanner.subscribe(SmartScannerSvc.dispatch);
  },
};
