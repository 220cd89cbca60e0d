/*
 * Ties a network setup session to the page around it: the session's work pauses and resumes with
 * focus and app state, and ends with the page or with a change of user or shop. open comes first,
 * since success reports and Wi-Fi scans are refused while isOpen is false, and the function it
 * returns undoes everything. Phases arrive through a reaction. A printer reports success on
 * 'online', a scanner only through completeScannerQr, and both share hasReported.
 */
import { makeAutoObservable, reaction } from 'mobx';
import { AppState } from 'react-native';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { keyboard } from '../../platform/keyboard';
import { wifiPhone } from '../../platform/wifiPhone';
import { handleCloudScannerNetConfigSuccess } from '../cloud/scannerHandoff';
import type { CloudDeviceNetConfigSession } from '../netConfig/CloudDeviceNetConfigSession';
import type { NetConfigPhase } from '../netConfig/netConfigTypes';
import { parseWifiQrCode } from '../wifi/parseWifiQrCode';
import { WifiScanAdaptor } from '../wifi/WifiScanAdaptor';
import { bindNewScanner } from './bindNewScanner';
import { followSetupMiniProgram } from './openSetupMiniProgram';

const SCANNERS = 'SmartScannerConfigScreen';

/** For whom the device is set up. */
function signedInContext() {
  // A joined string lets the reaction compare by value: a new user object with the same ids
  // changes nothing. Signing out gives ',,,,' and so counts as a change.
  const { tenantId, uniCode, unitId, shopId, userId } = stores.userStore.user ?? {};
  return [tenantId, uniCode, unitId, shopId, userId].join();
}

/**
 * The page around a session. What the session does ends with the page, the user and the shop, and its
 * success is told once.
 */
export class CloudDeviceSetup {
  /** Somebody else works here now, or in another shop: nothing goes on. */
  isContextChanged = false;
  isWifiListShown = false;

  private isOpen = false;
  private isFocused = true;
  private isInBackground = false;
  /**
   * Set on leaving and cleared by the first full return, so a blur followed by a trip to the
   * background leads to one refresh, not two.
   */
  private needsRefresh = false;
  private hasReported = false;
  /**
   * The adaptor whose result is still wanted. A later scan replaces it, and results of any other
   * adaptor are dropped.
   */
  private scan?: WifiScanAdaptor = undefined;

  constructor(
    readonly session: CloudDeviceNetConfigSession,
    private readonly navigation: ScreenProps['navigation'],
  ) {
    // Members marked false are not observable, so changing them redraws nothing. isContextChanged
    // and isWifiListShown stay observable for the views. TypeScript accepts the private names as
    // keys only because they are listed as a type argument.
    makeAutoObservable<
      CloudDeviceSetup,
      | 'navigation'
      | 'isOpen'
      | 'isFocused'
      | 'isInBackground'
      | 'needsRefresh'
      | 'hasReported'
      | 'scan'
    >(this, {
      session: false,
      navigation: false,
      isOpen: false,
      isFocused: false,
      isInBackground: false,
      needsRefresh: false,
      hasReported: false,
      scan: false,
    });
  }

  get isPrinter() {
    return this.session.input.source === 'printer';
  }

  private get isValid() {
    return this.isOpen && !this.isContextChanged;
  }

  // --- The page comes and goes

  /** Gives what ends it. */
  open(): () => void {
    const { navigation, session } = this;
    this.isOpen = true;
    this.isFocused = navigation.isFocused();
    this.isInBackground = AppState.currentState === 'background';
    const appState = AppState.addEventListener('change', (state) => {
      // Other states, such as 'inactive', are ignored, and 'active' counts only after a real stay
      // in the background.
      if (state === 'background') this.leaveFor({ isInBackground: true });
      else if (state === 'active' && this.isInBackground) this.comeBack({ isInBackground: false });
    });
    const ends = [
      reaction(
        () => session.phase,
        (phase) => this.followPhase(phase),
      ),
      reaction(signedInContext, () => this.leaveContext()),
      navigation.addListener('blur', () => this.leaveFor({ isFocused: false })),
      navigation.addListener('focus', () => {
        // What an earlier scan still finds comes too late.
        this.scan = undefined;
        this.comeBack({ isFocused: true });
      }),
      () => appState.remove(),
      followSetupMiniProgram(session.input),
    ];
    // Starts after the reactions are in place, so a phase that is set right away is not missed.
    session.start();
    this.setActive(this.isFocused && !this.isInBackground);
    return () => {
      // The listeners go first, so that nothing the session changes while it is disposed of comes
      // back to this object.
      for (const end of ends) end();
      this.isOpen = false;
      this.scan = undefined;
      this.setActive(false);
      session.cancelWifiEnvironmentRefresh();
      session.dispose();
    };
  }

  private setActive(isActive: boolean) {
    if (this.isPrinter) this.session.setOnlineStatusActive(isActive);
  }

  private leaveFor(change: { isFocused?: boolean; isInBackground?: boolean }) {
    Object.assign(this, change);
    keyboard.dismiss();
    this.session.cancelWifiEnvironmentRefresh();
    this.needsRefresh = true;
    this.setActive(false);
  }

  /** The user may have switched the device on, or the phone's Wi-Fi. */
  private comeBack(change: { isFocused?: boolean; isInBackground?: boolean }) {
    Object.assign(this, change);
    // Each event changes one flag, and both must agree. After blur, background and active,
    // isFocused is still false, so nothing resumes until focus returns.
    const isInFront = this.isFocused && !this.isInBackground && this.navigation.isFocused();
    // Returning here leaves needsRefresh set, so the refresh is made up for on a later return.
    if (!isInFront || !this.isValid || !this.isPrinter) return;
    this.setActive(true);
    if (!this.needsRefresh) return;
    this.needsRefresh = false;
    this.session.refreshOnlineStatus();
    if (wifiPhone.apiLevel !== undefined) this.session.refreshWifiEnvironment('connect');
  }

  private leaveContext() {
    keyboard.dismiss();
    this.session.dispose();
    this.isWifiListShown = false;
    // Nothing sets this back, so isValid stays false for good; going on takes a new setup.
    this.isContextChanged = true;
  }

  // --- What becomes of the session

  private followPhase(phase: NetConfigPhase) {
    keyboard.dismiss();
    this.isWifiListShown = false;
    // The keyboard and the Wi-Fi list close on every phase change, but reporting and refreshing
    // need an open page in an unchanged context.
    if (!this.isValid) return;
    if (phase === 'online' && this.isPrinter) this.tellSuccess();
    if (phase === 'inputWifi') this.session.refreshCurrentWifi();
  }

  private tellSuccess() {
    if (this.hasReported) return;
    // Set before the event goes out, so a listener that leads back here cannot cause a second
    // report.
    this.hasReported = true;
    const { deviceId, model, source, skipAutoBind } = this.session.input;
    const success = { deviceId, model, source, skipAutoBind };
    EventBus.emit(EventTypes.CLOUD_DEVICE_NET_CONFIG_SUCCESS, success);
    // The handler may return no promise, hence the optional call. The binding is not awaited, so
    // the page can move on meanwhile, and a failure is still shown.
    handleCloudScannerNetConfigSuccess(success, bindNewScanner)?.catch(showError);
  }

  /** `qrValue` and `version` are those of the code that the user saw when he pressed. */
  completeScannerQr(qrValue: string | undefined, version: number) {
    const { session, navigation } = this;
    // Both must match: the code may have been replaced since it was drawn, or the Wi-Fi input
    // changed under the same code. A missing or empty code never matches.
    const isSame = qrValue && qrValue === session.qrValue && version === session.wifiInputVersion;
    if (this.isPrinter || !this.isValid || !this.isFocused || this.hasReported) return;
    if (session.phase !== 'online' || !isSame) return;
    this.tellSuccess();
    const params = { scannerTab: 'cloud' };
    // A list already in the stack is returned to with its parameters kept. Otherwise the list
    // replaces this page, so that going back does not lead into the finished setup.
    const isBelow = navigation.getState().routes.some(({ name }) => name === SCANNERS);
    if (isBelow) navigation.navigate({ name: SCANNERS, params, merge: true });
    else navigation.replace(SCANNERS, params);
  }

  leave() {
    this.navigation.goBack();
  }

  // --- The shop's Wi-Fi

  showWifiList(isShown: boolean) {
    this.isWifiListShown = isShown;
    if (isShown) this.session.loadWifiList();
  }

  /** Takes name and password from the QR code that a router or a phone shows. */
  async scanWifi() {
    const { session } = this;
    // Remembers the state of the fields when the scan starts; the session later refuses
    // credentials for an outdated version.
    const version = session.wifiInputVersion;
    if (!this.isValid || !this.isFocused || !session.canApplyScannedWifi(version)) return;
    const scan = new WifiScanAdaptor();
    this.scan = scan;
    const isCurrent = () =>
      this.isValid && this.scan === scan && session.canApplyScannedWifi(version);

    // The original is bound before the property is overwritten, because the replacement calls it.
    const initSetup = scan.initSetup.bind(scan);
    scan.initSetup = async () => {
      await initSetup();
      // The wait may have outlasted the page, the scan or the fields. The catch below tests the
      // same conditions, so this error ends the scan without an alert.
      if (!isCurrent() || !this.isFocused) throw new Error('wifi-scan-cancelled');
    };
    scan.setResultCb((text) => {
      // isFocused is not asked here, because the scanning page is in front while codes are read.
      // Its route must carry this very adaptor.
      if (!isCurrent() || navigationRef.getCurrentRouteParams().adaptor !== scan) return false;
      const credentials = parseWifiQrCode(text);
      // The throw leaves this.scan in place, so after a wrong code the same scan can still accept
      // a right one.
      if (!credentials || !session.applyScannedWifi(credentials, version)) {
        throw new Error(t('cloudNetConfigScanWifiInvalid'));
      }
      // Cleared before going back, so a second reading of the same code fails isCurrent and does
      // not go back twice.
      this.scan = undefined;
      navigationRef.goBack();
      return false;
    });
    try {
      await ScanSvc.shared().scan(scan);
    } catch {
      // Must be worked out before the next line clears this.scan, since isCurrent compares against
      // it.
      const isWaitedFor = isCurrent() && this.isFocused;
      if (this.scan === scan) this.scan = undefined;
      if (isWaitedFor) AppAlert.alert(t('cloudNetConfigScanWifiFailed'));
    }
  }
}
