import { stores } from '../core/stores';
import { WifiLab } from '../devices/wifi/WifiLab';

/** A printer that has joined a network is online for the shop's server too. */
function report(code: string, { ssid, password }: { ssid: string; password: string }) {
  const { printerUrl } = stores.commonStore.thirdPartyServerUrl;
  const body = new URLSearchParams({ code, ssid, password });
  return fetch(`${printerUrl}/web/devices`, { method: 'POST', mode: 'no-cors', body });
}

const ANDROID_14 = 34;
const isIPhone = globalThis.location.search.includes('printers=iOS');

// Beside the Bluetooth printers of "/?printers", two new cloud printers wait for a network. The second
// one keeps the password of its own to itself. What the phone allows is in `wifiLab`.
const lab = new WifiLab(report).install(isIPhone ? undefined : ANDROID_14);
lab.addNetwork('木子服饰', '12345678', 2437).addNetwork('木子服饰-5G', '12345678', 5180);
lab.addPrinter('QP20001', 'QP-80-SETUP', 'qp80setup');
lab.addPrinter('QL30001', 'QL-60-SETUP', 'printed-on-it');
Object.assign(globalThis, { wifiLab: lab });
