import type { WifiEntry } from 'react-native-wifi-reborn';
import type { PermissionAnswer } from '../../platform/PermissionAnswer';
import {
  type WifiPermission,
  type WifiPhone,
  type WifiRadio,
  wifiPhone,
} from '../../platform/wifiPhone';

/** What a call does before it works: "refuse", "hang", or come so many milliseconds late. */
type Trouble = 'refuse' | 'hang' | number;

interface VirtualNetwork {
  ssid: string;
  password: string;
  frequency?: number;
}

interface Setup {
  ssid: string;
  password: string;
  serialNo: string;
}

/** A new printer: until it has a network, it opens one of its own. */
class VirtualSetupPrinter {
  isHotspotOpen = true;
  /** The settings arrive, the answer to them doesn't. */
  isSilent = false;
  /** The network that it has joined. */
  ssid = '';

  constructor(
    readonly serialNo: string,
    readonly hotspot: VirtualNetwork,
  ) {}
}

const GATEWAY = 'http://192.168.4.1';
const SCANS = 4;
const ANDROID_10 = 29;

const failure = (code: string) => Object.assign(new Error(code), { code });

/** A phone's Wi-Fi with networks and new printers around it, for tests: everything above it is real. */
export class WifiLab {
  isOn = true;
  isLocationServiceOn = true;
  /** What the user has allowed, and what he answers when he is asked. */
  readonly granted = new Set<WifiPermission>();
  allows = true;
  questions = 0;
  /** Fresh lists that the system still gives. */
  scansLeft = SCANS;
  /** The network that the phone is on. */
  current = '';
  readonly networks: VirtualNetwork[] = [];
  readonly printers: VirtualSetupPrinter[] = [];
  readonly troubles: Partial<Record<keyof WifiRadio | 'fetch', Trouble>> = {};
  /** What the shop's router was asked, if it has the address at which new printers listen. */
  routerQuestions?: string[];
  /** An Android phone asks a network without internet only while it is told to. */
  isKeptToWifi = false;
  private apiLevel = 0;
  private home = '';
  private lastScan: VirtualNetwork[] = [];

  /** `report` is how a printer that has joined a network tells its maker. */
  constructor(private readonly report: (code: string, network: Setup) => unknown = () => {}) {}

  /** Gives the application this phone in place of the real one; an iPhone has no `apiLevel`. */
  install(apiLevel?: number) {
    this.apiLevel = apiLevel ?? 0;
    Object.assign(wifiPhone, this.phone, { apiLevel });
    return this;
  }

  /** The phone is on the first network that there is. */
  addNetwork(ssid: string, password: string, frequency?: number) {
    this.networks.push({ ssid, password, frequency });
    this.home ||= ssid;
    this.current ||= ssid;
    return this;
  }

  addPrinter(serialNo: string, ssid: string, password: string) {
    const printer = new VirtualSetupPrinter(serialNo, { ssid, password, frequency: 2412 });
    this.printers.push(printer);
    return printer;
  }

  /** The user joins a network in the phone's own settings. */
  joinByHand(ssid: string) {
    this.current = ssid;
  }

  private get around() {
    const hotspots = this.printers.filter(({ isHotspotOpen }) => isHotspotOpen);
    return [...this.networks, ...hotspots.map(({ hotspot }) => hotspot)];
  }

  private async answer(call: keyof WifiRadio | 'fetch') {
    const trouble = this.troubles[call];
    if (trouble === 'refuse') throw failure(call);
    if (trouble === 'hang') await new Promise(() => {});
    if (trouble) await new Promise((resolve) => setTimeout(resolve, Number(trouble)));
  }

  private entries(networks: VirtualNetwork[]) {
    return networks.map(({ ssid, frequency }) => ({ SSID: ssid, frequency }) as WifiEntry);
  }

  private readonly radio: WifiRadio = {
    isEnabled: async () => {
      await this.answer('isEnabled');
      return this.isOn;
    },
    reScanAndLoadWifiList: async () => {
      await this.answer('reScanAndLoadWifiList');
      if (!this.scansLeft) throw failure('couldNotScan');
      this.scansLeft -= 1;
      this.lastScan = this.around;
      return this.entries(this.lastScan);
    },
    loadWifiList: async () => {
      await this.answer('loadWifiList');
      return this.entries(this.lastScan);
    },
    getCurrentWifiSSID: async () => {
      await this.answer('getCurrentWifiSSID');
      if (!this.current) throw failure('couldNotDetectSSID');
      return this.current;
    },
    getFrequency: async () =>
      this.around.find(({ ssid }) => ssid === this.current)?.frequency ?? -1,
    connectToProtectedWifiSSID: async ({ ssid, password }) => {
      await this.answer('connectToProtectedWifiSSID');
      const network = this.around.find((known) => known.ssid === ssid);
      if (!network) throw failure('didNotFindNetwork');
      if (network.password !== password) throw failure('authenticationErrorOccurred');
      this.current = ssid;
    },
    connectionStatus: async () => Boolean(this.current),
    forceWifiUsageWithOptions: async (isKept) => {
      this.isKeptToWifi = isKept;
    },
    disconnect: async () => {
      await this.answer('disconnect');
      // An older phone that is sent away from the network it knows stays without one.
      const staysAway = this.current === this.home && this.apiLevel < ANDROID_10;
      this.current = staysAway ? '' : this.home;
      return true;
    },
    disconnectFromSSID: async (ssid) => {
      if (this.current === ssid) this.current = this.home;
    },
    isRemoveWifiNetwork: async (ssid) => {
      if (this.current === ssid) this.current = this.home;
      return true;
    },
  };

  private async ask(permission: WifiPermission): Promise<PermissionAnswer> {
    this.questions += 1;
    if (this.allows) this.granted.add(permission);
    return this.check(permission);
  }

  private async check(permission: WifiPermission): Promise<PermissionAnswer> {
    return this.granted.has(permission) ? 'granted' : 'denied';
  }

  // --- The printer's own network, where nobody else answers

  private async reach(path: string, content?: string) {
    await this.answer('fetch');
    const isAtHome = this.current === this.home;
    if (isAtHome && this.routerQuestions) {
      this.routerQuestions.push(path);
      return 'Quick setup';
    }
    if (this.apiLevel && !this.isKeptToWifi) throw new TypeError('Network request failed');
    const printer = this.printers.find(
      ({ isHotspotOpen, hotspot }) => isHotspotOpen && hotspot.ssid === this.current,
    );
    if (!printer) throw new TypeError('Network request failed');
    if (path === '/status') return { serialNo: printer.serialNo };
    const setup: Setup = JSON.parse(content ?? '{}');
    const network = this.networks.find(({ ssid }) => ssid === setup.ssid);
    if (setup.serialNo !== printer.serialNo) return { code: 1, result: '不是这台打印机' };
    if (!network) return { code: 2, result: '找不到该 Wi-Fi' };
    if (network.password !== setup.password) return { code: 3, result: 'Wi-Fi 密码不正确' };
    Object.assign(printer, { ssid: setup.ssid, isHotspotOpen: false });
    this.current = this.home;
    await this.report(printer.serialNo, setup);
    if (printer.isSilent) throw new TypeError('Network request failed');
    return { code: 0 };
  }

  private readonly phone: WifiPhone = {
    radio: this.radio,
    check: (permission) => this.check(permission),
    request: (permission) => this.ask(permission),
    isLocationServiceOn: async () => this.isLocationServiceOn,
    openWifiSettings: async () => {
      const open = this.printers.find(({ isHotspotOpen }) => isHotspotOpen);
      if (this.isOn && open) this.joinByHand(open.hotspot.ssid);
      this.isOn = true;
    },
    openLocationSettings: async () => {
      this.isLocationServiceOn = true;
    },
    openApplicationSettings: async () => {
      for (const one of ['fineLocation', 'nearbyWifiDevices'] as const) this.granted.add(one);
    },
    fetch: async (address, { body } = {}) => {
      const path = String(address).replace(GATEWAY, '');
      return Response.json(await this.reach(path, body as string | undefined));
    },
  };
}
