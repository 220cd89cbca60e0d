/*
 * Takes one cloud device from its model to being online, as a state machine. start() looks the
 * model up, registers the device and asks whether it is online; submit() then hands over the Wi-Fi
 * fields, to a scanner as a QR code and to a printer over its own hotspot, and polls until the
 * device appears. Steps that a user triggers check the phase first and do nothing at the wrong
 * time. After a wait the code checks a counter, a version or an abort signal before it touches the
 * state, because the user may have restarted or left meanwhile.
 */
import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { describeWifiError, type WifiErrorReason } from '../wifi/describeWifiError';
import type { WifiCredentials } from '../wifi/parseWifiQrCode';
import { resolvePrinterHotspotPassword } from '../wifi/resolvePrinterHotspotPassword';
import type { WifiEnvironment, WifiPermissionStatus } from '../wifi/WifiBridge';
import { normalizeSsid, splitWifiList, type WifiNetwork } from '../wifi/wifiNames';
import { defaultDeps, type NetConfigDeps } from './netConfigDeps';
import { type NetConfigRecord, NetConfigStep } from './netConfigRecords';
import type {
  CloudDeviceNetConfigInput,
  GatewayProbeResult,
  ModelCredentials,
  NetConfigFailure,
  NetConfigMode,
  NetConfigModelEntry,
  NetConfigPhase,
  OnlineStatus,
  RegisterInfo,
  SetupPayload,
  SetupSendResult,
} from './netConfigTypes';
import { OnlineStatusRefresh } from './OnlineStatusRefresh';
import { sendOutcome } from './sendOutcome';
import { type CurrentWifiError, WifiReads } from './WifiReads';

/**
 * Limits the check at the beginning and later refreshes. The verify loop asks without a limit.
 */
const ONLINE_LIMIT_MS = 3000;
const VERIFY_PAUSE_MS = 3000;
const VERIFY_BUDGET_MS = 120_000;

/**
 * Until these are over, refreshOnlineStatus() does nothing: the check at the beginning asks the
 * same question itself.
 */
const STARTING: NetConfigPhase[] = ['resolvingModel', 'registering', 'checkingOnline'];
/** They wait for the device. */
const BUSY: NetConfigPhase[] = [
  'registering',
  'checkingOnline',
  'probing',
  'connectingHotspot',
  'sending',
  'releasingHotspot',
  'generatingQr',
  'verifying',
];

/** The phone is on the device's own network, or only just joining it. */
interface HotspotOperation {
  controller: AbortController;
  /**
   * May be called repeatedly: the first call leaves the network, later ones wait for the same
   * promise.
   */
  release: () => Promise<void>;
}

/** Brings one cloud printer or scanner onto the shop's Wi-Fi. What fails ends in a phase. */
export class CloudDeviceNetConfigSession {
  phase: NetConfigPhase = 'resolvingModel';
  /**
   * Stays when the phase moves on; editWifi() and beginAnew() clear it. The explicit undefined
   * makes sure that the property exists when makeAutoObservable looks for fields to observe.
   */
  failure?: NetConfigFailure = undefined;
  modelEntry?: NetConfigModelEntry = undefined;
  registerInfo?: RegisterInfo = undefined;
  /** How a printer gets its settings: the phone joins its network, or the user does that. */
  mode?: NetConfigMode = undefined;
  /**
   * Undefined both before the question and when it brought no answer.
   */
  entryOnlineStatus?: OnlineStatus = undefined;
  /** The printer was online already. */
  isReconfiguring = false;
  qrValue?: string = undefined;
  probeError?: string = undefined;
  /** The printer didn't answer: whether it comes online will tell. */
  sendUnconfirmed = false;
  verifyAttempts = 0;
  /**
   * Read again on each round of the verify loop, so a new value also holds for a loop that is
   * running.
   */
  verifyBudgetMs = VERIFY_BUDGET_MS;

  wifiName = '';
  wifiPassword = '';
  /** MHz. */
  wifiFrequency?: number = undefined;
  wifiPermission?: WifiPermissionStatus = undefined;
  currentWifiError?: CurrentWifiError = undefined;
  wifiList: WifiNetwork[] = [];
  wifiListError?: WifiErrorReason = undefined;
  refreshedWifiEnvironment?: WifiEnvironment = undefined;

  private readonly deps: NetConfigDeps;
  private readonly refresh: OnlineStatusRefresh;
  private readonly reads: WifiReads;
  private started = false;
  /**
   * Set once and never taken back; guards and setPhase() then refuse to act.
   */
  private disposed = false;
  private phaseStartedAt = 0;
  /** The phone answers on the printer's own network, which the user has joined. */
  private manualHotspotConfirmed = false;
  // Answers come late. Each counter rises with what makes earlier ones worthless.
  private flowGeneration = 0;
  /**
   * Apart from flowGeneration because a verify loop ends an earlier loop without making other
   * answers of the flow worthless.
   */
  private verifySession = 0;
  /** Also rises with what was typed, chosen or scanned, and with each phase. */
  wifiInputVersion = 0;

  /**
   * Set from before the join until the release is done or the operation is cancelled.
   */
  private hotspotOperation?: HotspotOperation;
  /**
   * Counts cancelled operations whose release is still running. hotspotOperation is already empty
   * then, though the phone may not be back yet.
   */
  private hotspotReleasePending = 0;

  constructor(
    readonly input: CloudDeviceNetConfigInput,
    overrides: Partial<NetConfigDeps> = {},
  ) {
    this.deps = { ...defaultDeps(), ...overrides };
    this.refresh = new OnlineStatusRefresh({
      canBeAsked: () => this.canAskForStatus,
      query: () => this.queryOnlineWithTimeout(ONLINE_LIMIT_MS),
    });
    this.reads = new WifiReads(this, this.deps.wifi);
    // False keeps a member out of MobX. These may be written after an await without an action, but
    // nothing re-renders when they change.
    const plain = {
      input: false,
      deps: false,
      refresh: false,
      reads: false,
      started: false,
      disposed: false,
      phaseStartedAt: false,
      manualHotspotConfirmed: false,
      flowGeneration: false,
      verifySession: false,
      wifiInputVersion: false,
      hotspotOperation: false,
      hotspotReleasePending: false,
      verifyBudgetMs: false,
      // They follow from what nobody observes.
      canAskForStatus: false,
      wifiChoices: false,
    } as const;
    // The second type argument lets private names stand in the overrides. wifiList is watched by
    // reference: put a new array in its place, as a push into the old one goes unnoticed.
    makeAutoObservable<this, keyof typeof plain>(this, { ...plain, wifiList: observableRef });
  }

  get kind() {
    // Undefined until start() has found the model, so methods that ask for a printer do nothing
    // before that.
    return this.modelEntry?.kind;
  }

  /** What the service for cloud devices knows the model by. */
  private get credentials(): ModelCredentials {
    const { secretId, secretKey } = this.modelEntry ?? {};
    return { secretId, secretKey };
  }

  /** The network that the device opens to be set up. */
  get hotspotInfo(): WifiCredentials {
    const { hotspot = '', password = '' } = this.modelEntry ?? {};
    // A password from the model entry comes first; only without one is it worked out from the
    // hotspot's name. If both come to nothing, the user has to join by hand.
    return { ssid: hotspot, password: password || resolvePrinterHotspotPassword(hotspot, '') };
  }

  /** The phone can join the device's network by itself. */
  get autoConnectAvailable() {
    // MobX keeps this answer while somebody observes it and works it out again when the hotspot
    // changes, not when isSupported() would answer differently.
    return Boolean(this.hotspotInfo.password) && this.deps.wifi.isSupported();
  }

  get isBusy() {
    return BUSY.includes(this.phase);
  }

  get canSubmit() {
    return this.phase === 'inputWifi' && this.hasWifi;
  }

  private get hasWifi() {
    const { wifiName, wifiPassword } = this;
    // The name counts without its outer spaces, the password as typed, since spaces can belong to
    // it. An empty password is never enough.
    return Boolean(wifiName.trim() && wifiPassword) && !this.isDeviceHotspot(wifiName);
  }

  isDeviceHotspot(ssid: string) {
    const own = this.hotspotInfo.ssid;
    // The first test is for models without a hotspot: an empty field would otherwise pass for
    // their network.
    return own !== '' && normalizeSsid(ssid) === own;
  }

  // --- Beginning

  async start() {
    if (this.disposed || this.started) return;
    // Set before the first wait, so two quick calls don't register the device twice.
    this.started = true;
    this.track('enter');
    const { model } = this.input;
    const answer = this.deps.resolveModel(model);
    if (answer.supported) {
      this.modelEntry = answer.entry;
      await this.register();
      return;
    }
    this.log(`机型不支持站内配网: ${model || '(空)'}`);
    this.track('unsupported', { success: false });
    this.setPhase('unsupported');
  }

  async retryRegister() {
    if (this.phase === 'registerFailed') await this.register();
  }

  private async register() {
    if (this.disposed || !this.modelEntry || this.phase === 'registering') return;
    // From here on, answers to earlier questions are dropped, and this one is dropped in turn by
    // the next flow or by dispose().
    const isCurrent = this.beginFlow();
    this.setPhase('registering');
    const { deviceId, serialNo } = this.input;
    const startedAt = this.deps.now();
    const answer = await this.deps
      .registerDevice({ deviceId, serialNo, ...this.credentials })
      .catch((error: Error) => error);
    if (!isCurrent()) return;
    const durationMs = this.deps.now() - startedAt;
    if (!answer || answer instanceof Error) {
      const detail = answer?.message ?? '返回不含 id';
      this.log(`注册失败: ${detail}`);
      this.track('register', { success: false, durationMs, reason: detail });
      // Its own phase instead of failed, because retryRegister() looks for exactly this one.
      this.fail({ stage: 'register', reason: 'register-error', detail }, 'registerFailed');
      return;
    }
    // After an await the code is no longer inside the action that began it, so observed fields
    // need a new one.
    runInAction(() => {
      this.registerInfo = answer;
    });
    this.log(`注册成功 deviceId=${answer.deviceId} 耗时${durationMs}ms`);
    this.track('register', { success: true, durationMs });
    await this.checkEntryOnlineStatus();
  }

  async retryEntryOnlineCheck() {
    if (this.phase === 'onlineStatusUnknown') await this.checkEntryOnlineStatus();
  }

  continueAfterUnknownStatus() {
    if (this.phase === 'onlineStatusUnknown') this.enterFlowStart();
  }

  private async checkEntryOnlineStatus() {
    if (this.disposed || !this.modelEntry || !this.registerInfo) return;
    const isCurrent = this.beginFlow();
    const isPrinter = this.kind === 'printer';
    if (isPrinter) this.mode = this.autoConnectAvailable ? 'auto' : 'manual';
    this.entryOnlineStatus = undefined;
    this.setPhase('checkingOnline');
    // No answer within 3000 ms or a failed question both give undefined, which is kept apart from
    // OFFLINE.
    const status = await this.queryOnlineWithTimeout(ONLINE_LIMIT_MS);
    if (!isCurrent()) return;
    runInAction(() => {
      this.entryOnlineStatus = status;
      this.isReconfiguring = isPrinter && status === 'ONLINE';
    });
    // A printer that is ONLINE must first open its hotspot again, one with an unknown status
    // leaves the choice to the user, and an OFFLINE one goes on. A scanner goes on whatever the
    // answer was.
    if (this.isReconfiguring) this.setPhase('initializingHotspot');
    else if (isPrinter && !status) this.setPhase('onlineStatusUnknown');
    else this.enterFlowStart();
  }

  private enterFlowStart() {
    if (this.kind === 'printer') this.mode = this.autoConnectAvailable ? 'auto' : 'manual';
    // A scanner has no mode and so begins with the fields.
    this.setPhase(this.mode === 'manual' ? 'awaitingHotspot' : 'inputWifi');
    // Once the user has joined the printer's network, the phone no longer knows the shop's.
    if (this.mode === 'manual') this.refreshCurrentWifi();
  }

  /** The user has made a printer that was online open its own network again. */
  confirmHotspotInitialized() {
    // This holds for the manual way too: there submit() then leads to awaitingHotspot, as the
    // hotspot hasn't been confirmed.
    if (this.phase === 'initializingHotspot') this.setPhase('inputWifi');
  }

  // --- The shop's Wi-Fi

  get currentWifiLoading() {
    return this.reads.current.isRunning;
  }

  get wifiListLoading() {
    return this.reads.list.isRunning;
  }

  /** The networks around, apart by whether the device can join them. */
  get wifiChoices() {
    return splitWifiList(this.wifiList, Boolean(this.modelEntry?.only24G), this.reads.dualBand24G);
  }

  changeWifiName(text: string) {
    // A scan or a QR code that was asked for with the earlier text is recognised as outdated by
    // this.
    this.wifiInputVersion += 1;
    // Otherwise a read still under way could replace what the user has just typed.
    this.reads.current.drop();
    this.wifiName = text;
    this.wifiFrequency = undefined;
    this.currentWifiError = undefined;
  }

  changeWifiPassword(text: string) {
    this.wifiInputVersion += 1;
    this.wifiPassword = text;
  }

  chooseWifi({ SSID, frequency }: WifiNetwork) {
    this.changeWifiName(SSID);
    // Has to come second, because changeWifiName() clears the frequency.
    this.wifiFrequency = frequency;
  }

  /** `version` is that of the fields when the scan began. */
  canApplyScannedWifi(version: number) {
    return !this.disposed && this.phase === 'inputWifi' && version === this.wifiInputVersion;
  }

  applyScannedWifi({ ssid, password }: WifiCredentials, version: number) {
    const isUsable = Boolean(ssid.trim() && password) && !this.isDeviceHotspot(ssid);
    // Tested before anything is changed, so a refused scan leaves the fields and their version
    // alone.
    if (!isUsable || !this.canApplyScannedWifi(version)) return false;
    // The version rises once in each of these three calls. Two scans begun at version 4 can't both
    // be applied: after the first it is 7.
    this.invalidateCurrentWifi();
    this.changeWifiName(ssid);
    this.changeWifiPassword(password);
    return true;
  }

  async refreshCurrentWifi(explicit = false) {
    // Whoever asks while a read is running gets undefined at once and doesn't wait for that read.
    if (this.disposed || this.currentWifiLoading) return undefined;
    return this.reads.readCurrent(explicit);
  }

  async loadWifiList() {
    if (!this.disposed && !this.wifiListLoading) await this.reads.readList();
  }

  /** What the phone allows now, beside a failure that it may have caused. */
  get failureWifiEnvironment() {
    const { phase, failure } = this;
    const isPhones = failure?.stage === 'hotspot' || failure?.stage === 'probe';
    return phase === 'failed' && isPhones ? this.refreshedWifiEnvironment : undefined;
  }

  async refreshWifiEnvironment(purpose: 'read' | 'connect') {
    if (!this.disposed && this.kind === 'printer') await this.reads.readEnvironment(purpose);
  }

  cancelWifiEnvironmentRefresh() {
    this.reads.cancelEnvironment();
  }

  /**
   * Drops what was read from the phone and outdates running scans. The name, password and
   * frequency in the fields stay.
   */
  private invalidateCurrentWifi() {
    this.cancelWifiEnvironmentRefresh();
    this.reads.drop();
    this.wifiInputVersion += 1;
    this.refreshedWifiEnvironment = undefined;
    this.currentWifiError = undefined;
    this.wifiListError = undefined;
    this.wifiList = [];
  }

  // --- Delivering it

  async submit() {
    if (this.disposed || !this.canSubmit || !this.registerInfo) return;
    // On the manual way the data goes out only after the hotspot has been confirmed. Before that
    // the user is sent to join it, and confirmHotspotConnected() then delivers the fields by
    // itself.
    if (this.kind === 'scanner') await this.generateQr();
    else if (this.mode !== 'manual' || this.manualHotspotConfirmed) await this.sendByMode();
    else this.setPhase('awaitingHotspot');
  }

  private sendByMode() {
    return this.mode === 'manual' ? this.send() : this.autoSend();
  }

  private async generateQr() {
    // Takes the running flow's number without raising it: sending belongs to the flow that led
    // here.
    const isCurrent = this.flowGuard();
    this.setPhase('generatingQr');
    // Must follow setPhase(), which raises the version on a change of phase. Taken earlier, it
    // would never match the one below and each code would be thrown away.
    const version = this.wifiInputVersion;
    const startedAt = this.deps.now();
    const { deviceId, serialNo: serialNumber, model: deviceModel } = this.input;
    const network = { wifiName: this.wifiName.trim(), wifiPassword: this.wifiPassword };
    const answer = await this.deps
      .getScannerQrCode({ deviceId, serialNumber, deviceModel, ...network, ...this.credentials })
      .catch((error: Error) => error);
    // If the flow is over, somebody else has set the phase already and it must be left alone. If
    // only the fields have changed, the flow is still this one and has to go back itself.
    if (!isCurrent()) return;
    if (version !== this.wifiInputVersion) {
      // The code is for a network that no longer stands in the fields.
      this.setPhase('inputWifi');
      return;
    }
    const durationMs = this.deps.now() - startedAt;
    // An empty string counts as a failure too, as there would be nothing to show.
    if (!answer || answer instanceof Error) {
      const detail = answer instanceof Error ? answer.message : '接口未返回二维码内容';
      this.log(`二维码生成失败: ${detail}`);
      this.track('qr', { success: false, durationMs, reason: detail });
      this.fail({ stage: 'qr', reason: 'qr-error', detail });
      return;
    }
    runInAction(() => {
      this.qrValue = answer;
    });
    this.log(`二维码生成成功 耗时${durationMs}ms`);
    this.track('qr', { success: true, durationMs });
    await this.startVerify();
  }

  /** The user says that the phone is on the printer's own network. */
  async confirmHotspotConnected() {
    if (this.disposed) return;
    if (this.phase !== 'awaitingHotspot' && this.phase !== 'probeFailed') return;
    const isCurrent = this.beginFlow();
    this.setPhase('probing');
    const probe = await this.deps.probeGateway(this.input.serialNo);
    if (!isCurrent()) return;
    this.trackProbe(probe);
    const { reachable, attempts, durationMs, lastError } = probe;
    if (!reachable) {
      this.log(`网关不可达 ${attempts}次/${durationMs}ms 最后错误:${lastError ?? '-'}`);
      runInAction(() => {
        this.probeError = lastError;
      });
      const failure = { stage: 'probe', reason: 'probe-unreachable', detail: lastError } as const;
      this.fail(failure, 'probeFailed');
      return;
    }
    this.log(`网关可达 ${attempts}次/${durationMs}ms`);
    // Remembered for submit(): if the fields are still empty, the user fills them in next and the
    // data then goes out without another probe.
    this.manualHotspotConfirmed = true;
    if (this.hasWifi) await this.send();
    else this.setPhase('inputWifi');
  }

  cancelHotspotProbe() {
    if (this.phase !== 'probing' || this.mode !== 'manual') return;
    // The probe itself runs on; its answer no longer counts. On the automatic way probing belongs
    // to a hotspot operation, which has to be cancelled as a whole.
    this.beginFlow();
    this.setPhase('awaitingHotspot');
  }

  private async send() {
    const isCurrent = this.flowGuard();
    this.setPhase('sending');
    const startedAt = this.deps.now();
    const result = await this.deps.sendSetup(this.buildPayload());
    if (isCurrent()) await this.applySendResult(result, this.deps.now() - startedAt);
  }

  private buildPayload(): SetupPayload {
    const { serialNo, deviceId } = this.input;
    // The id from the registration goes before the one that the session was opened with.
    return {
      ssid: this.wifiName.trim(),
      password: this.wifiPassword,
      serialNo,
      deviceId: this.registerInfo?.deviceId ?? deviceId,
    };
  }

  private async autoSend() {
    const { ssid, password } = this.hotspotInfo;
    if (!this.registerInfo || !password) return;
    const controller = new AbortController();
    const { signal } = controller;
    let released: Promise<void> | undefined;
    const release = () => {
      // Deliver, the finally below and a cancellation may all ask for this. A failed release is
      // swallowed, so it hides neither the result nor an earlier error.
      released ??= this.deps.wifi.releaseHotspot(ssid, signal).catch(() => undefined);
      return released;
    };
    const operation = { controller, release };
    this.hotspotOperation = operation;
    const sent = await this.deliver({ ssid, password }, operation).finally(async () => {
      await release();
      // After a cancellation a newer operation may already stand here, and that one must not be
      // removed.
      if (this.hotspotOperation === operation) this.hotspotOperation = undefined;
      // Questions about the status were held back while the phone was on the hotspot; now they may
      // go out.
      this.refresh.flush();
    });
    // Applied only after the release, so the verify loop doesn't begin to ask while the phone is
    // still on the device's network.
    if (sent && !signal.aborted) await this.applySendResult(sent.result, sent.durationMs);
  }

  /** Gives what the printer answered, once the phone is back; nothing where it didn't come to that. */
  private async deliver(hotspot: WifiCredentials, { controller, release }: HotspotOperation) {
    const { signal } = controller;
    const { now, wifi } = this.deps;
    this.setPhase('connectingHotspot');
    const startedAt = now();
    try {
      await wifi.connectToHotspot({ ...hotspot, signal });
    } catch (error) {
      // A join that ends because of the abort isn't a failure to show: whoever aborted has chosen
      // the next phase.
      if (!signal.aborted) this.failToJoin(error as Error, now() - startedAt);
      return undefined;
    }
    // The join may succeed although it was aborted meanwhile. The release in autoSend() still
    // takes the phone back.
    if (signal.aborted) return undefined;
    const durationMs = now() - startedAt;
    this.log(`自动连热点成功 ${durationMs}ms`);
    this.track('hotspot', { success: true, durationMs });

    this.setPhase('probing');
    const probe = await this.deps.probeGateway(this.input.serialNo);
    if (signal.aborted) return undefined;
    this.trackProbe(probe);
    if (!probe.reachable) {
      const { lastError: detail } = probe;
      this.log(`自动连热点后网关不可达: ${detail ?? '-'}`);
      // The phone is back before the failure shows. That wait is another chance to be aborted,
      // hence the second check.
      await release();
      if (signal.aborted) return undefined;
      const wifiError = { reason: 'not-found-or-timeout', recommendManual: true } as const;
      this.fail({ stage: 'hotspot', reason: 'probe-unreachable', detail, wifiError });
      return undefined;
    }

    this.setPhase('sending');
    const sentAt = now();
    const result = await this.deps.sendSetup(this.buildPayload());
    // The time is taken before the release, which would otherwise count as part of the sending.
    const sent = { result, durationMs: now() - sentAt };
    if (signal.aborted) return undefined;
    this.setPhase('releasingHotspot');
    await release();
    return sent;
  }

  private failToJoin(error: Error, durationMs: number) {
    const wifiError = describeWifiError(error);
    const { reason, code } = wifiError;
    this.log(`自动连热点失败 ${reason}(${code ?? '-'}) ${durationMs}ms`);
    // Without a code the reason ends in a colon, as in 'not-found-or-timeout:'.
    this.track('hotspot', { success: false, durationMs, reason: `${reason}:${code ?? ''}` });
    const detail = error.message;
    this.fail({ stage: 'hotspot', reason: 'hotspot-connect-failed', detail, wifiError });
  }

  /** Whatever the phone was about to do on the device's network: it goes back to the shop's. */
  private async cancelHotspotOperation() {
    const operation = this.hotspotOperation;
    if (!operation) return;
    // Emptied before the wait, so a new operation can begin at once and isn't taken for this one.
    this.hotspotOperation = undefined;
    // Aborted before the release, so deliver() stops at its next check instead of going on without
    // the network.
    operation.controller.abort();
    // A count and not a flag, since a second operation can be cancelled while the first is still
    // being released. Until it is back at 0, canAskForStatus stays false.
    this.hotspotReleasePending += 1;
    await operation.release();
    this.hotspotReleasePending -= 1;
    this.refresh.flush();
  }

  private async applySendResult(result: SetupSendResult, durationMs: number) {
    const { line, record, failure } = sendOutcome(result, durationMs);
    this.log(line);
    this.track('send', record);
    if (failure) {
      this.fail(failure);
      return;
    }
    runInAction(() => {
      // A result can be unsuccessful without being a failure, as with a lost answer. Then only the
      // verify loop can tell whether the settings arrived.
      this.sendUnconfirmed = !record.success;
    });
    await this.startVerify();
  }

  // --- Waiting until the device is online

  async continueWaiting() {
    // Starts with a full budget and counts the attempts from 0 again.
    if (!this.disposed && this.phase === 'verifyTimeout') await this.startVerify();
  }

  private async startVerify() {
    this.setPhase('verifying');
    await this.verifyLoop();
  }

  private async verifyLoop() {
    // Ends a loop that is still sleeping: it finds another number when it wakes up.
    this.verifySession += 1;
    const session = this.verifySession;
    const isCurrent = () => !this.disposed && session === this.verifySession;
    const { now, sleep } = this.deps;
    const startedAt = now();
    this.verifyAttempts = 0;
    // With instant answers the questions fall at 0, 3000 and so on up to 117000 ms, which makes
    // 40; at 120000 the loop ends. Slow answers mean fewer questions, and the last one may run
    // past the budget.
    while (now() - startedAt < this.verifyBudgetMs) {
      runInAction(() => {
        this.verifyAttempts += 1;
      });
      const status = await this.queryOnline();
      if (!isCurrent()) return;
      // The answer also serves whoever waits for a refresh. Without somebody waiting only ONLINE
      // is passed on, so the ordinary "not yet" of a printer that is restarting isn't reported.
      if (this.input.source === 'printer' && (status === 'ONLINE' || this.refresh.isAwaited)) {
        this.refresh.apply(status);
      }
      if (status === 'ONLINE') {
        this.endVerify(true, now() - startedAt);
        return;
      }
      await sleep(VERIFY_PAUSE_MS);
      if (!isCurrent()) return;
    }
    this.endVerify(false, now() - startedAt);
  }

  private endVerify(success: boolean, durationMs: number) {
    const attempts = this.verifyAttempts;
    this.log(`${success ? '设备上线' : '上线确认超时'} ${attempts}次/${durationMs}ms`);
    const reason = success ? undefined : 'verify timeout';
    this.track('verify', { success, attempts, durationMs, reason });
    this.setPhase(success ? 'online' : 'verifyTimeout');
  }

  private queryOnline() {
    const { deviceId } = this.input;
    // A failed question means unknown, not OFFLINE; the verify loop simply asks again.
    return this.deps.getOnlineStatus({ deviceId, ...this.credentials }).catch(() => undefined);
  }

  private queryOnlineWithTimeout(ms: number) {
    // The question isn't cancelled when time runs out. Its late answer has no taker.
    return Promise.race([this.queryOnline(), this.deps.sleep(ms).then(() => undefined)]);
  }

  // --- Once more, or another way

  /** Back to the fields: what was typed stays. */
  editWifi() {
    // The confirmation of a manual hotspot isn't taken back here, so after a failed sending
    // submit() sends again without a new probe.
    const canBeLeft = ['failed', 'awaitingHotspot', 'probeFailed'].includes(this.phase);
    if (this.kind !== 'printer' || !canBeLeft) return;
    this.failure = undefined;
    this.setPhase('inputWifi');
  }

  /** After a printer refused its settings they are looked at first; else they go out again at once. */
  async retryPrinterConfig() {
    if (this.kind !== 'printer' || this.phase !== 'failed') return;
    // Has to be read first, because editWifi() clears the failure.
    const wasRefused = this.failure?.stage === 'send';
    this.editWifi();
    // Does nothing if the fields are incomplete; the user is then left at inputWifi.
    if (!wasRefused) await this.submit();
  }

  fallbackToManual() {
    // Not awaited: the new phase shows at once while the phone is still leaving the network.
    this.cancelHotspotOperation();
    if (this.disposed || this.kind !== 'printer') return;
    this.beginAnew();
    this.mode = 'manual';
    this.enterDirectly('awaitingHotspot');
    this.log('fallbackToManual → awaitingHotspot');
  }

  restart({ keepWifiPassword = false } = {}) {
    if (this.disposed) return;
    this.beginAnew();
    this.cancelHotspotOperation();
    this.qrValue = undefined;
    this.probeError = undefined;
    this.verifyAttempts = 0;
    // The name is kept in either case; only the password depends on the caller.
    if (!keepWifiPassword) this.wifiPassword = '';
    // The phase goes back only as far as something is missing: without a registration to the retry
    // of it, otherwise to the beginning of the delivery.
    if (!this.modelEntry) this.phase = 'unsupported';
    else if (!this.registerInfo) this.phase = 'registerFailed';
    else {
      const isManual =
        this.kind === 'printer' && !(this.mode === 'auto' && this.autoConnectAvailable);
      if (isManual) this.mode = 'manual';
      this.enterDirectly(isManual ? 'awaitingHotspot' : 'inputWifi');
      this.log(`restart → ${this.phase}(${this.mode ?? '-'})`);
    }
  }

  /** Forgets what an earlier attempt came to, and whatever of it is still under way. */
  private beginAnew() {
    // Each of these stops another kind of late answer: those of the flow, of the verify loop, of
    // the status refresh and of the reads from the phone.
    this.beginFlow();
    this.verifySession += 1;
    this.refresh.drop();
    this.invalidateCurrentWifi();
    this.manualHotspotConfirmed = false;
    this.failure = undefined;
    this.sendUnconfirmed = false;
  }

  private enterDirectly(phase: NetConfigPhase) {
    // Passes by setPhase(), which would skip the clearing if the phase stayed the same;
    // beginAnew() has done it already.
    this.phase = phase;
    this.phaseStartedAt = this.deps.now();
    this.flushSoon();
  }

  /** The page is closed, or somebody else works here now. */
  dispose() {
    if (this.disposed) return;
    // Comes first, so that nothing which ends because of the lines below can still change the
    // phase. The phone is taken back from the hotspot all the same.
    this.disposed = true;
    this.cancelHotspotOperation();
    this.cancelWifiEnvironmentRefresh();
    this.reads.drop();
    this.refresh.drop();
  }

  // --- Whether the device is online, for who comes back to the page

  get refreshedOnlineStatus() {
    return this.refresh.refreshed;
  }

  get onlineStatusChecking() {
    return this.refresh.isChecking;
  }

  private get canAskForStatus() {
    // Covers the whole stay, from the start of a join to the end of a cancelled operation's
    // release.
    const isOnHotspot = this.hotspotOperation || this.hotspotReleasePending;
    return !this.disposed && !isOnHotspot && !this.isBusy;
  }

  async refreshOnlineStatus() {
    const isPrinter = this.input.source === 'printer' && this.kind === 'printer';
    if (this.disposed || !isPrinter || !this.registerInfo || STARTING.includes(this.phase)) return;
    await this.refresh.ask();
  }

  setOnlineStatusActive(active: boolean) {
    if (!this.disposed) this.refresh.setActive(active);
  }

  private flushSoon() {
    // Waits until the running code has finished its synchronous part. retryPrinterConfig() passes
    // inputWifi, where asking is allowed, and reaches connectingHotspot in the same go; an
    // immediate flush would ask in between.
    Promise.resolve().then(() => this.refresh.flush());
  }

  // --- Phases, and what is written down of them

  /** Makes answers to whatever was asked before worthless; says later whether this one still counts. */
  private beginFlow() {
    this.flowGeneration += 1;
    return this.flowGuard();
  }

  private flowGuard() {
    // Copies the number as it is now. A guard made at 3 holds until some beginFlow() makes it 4.
    const { flowGeneration } = this;
    return () => !this.disposed && flowGeneration === this.flowGeneration;
  }

  private setPhase(phase: NetConfigPhase) {
    if (this.disposed) return;
    // Entering the same phase again keeps the lists and the reads that are running.
    if (phase !== this.phase) {
      this.refresh.drop(phase === 'online');
      this.invalidateCurrentWifi();
    }
    const now = this.deps.now();
    // The first phase was never timed; without this test its stay would be logged as the whole
    // clock value.
    const stayedMs = this.phaseStartedAt ? now - this.phaseStartedAt : 0;
    this.log(`phase ${this.phase} → ${phase} (上一阶段停留${stayedMs}ms)`);
    this.phase = phase;
    this.phaseStartedAt = now;
    this.flushSoon();
  }

  private fail(failure: NetConfigFailure, phase: NetConfigPhase = 'failed') {
    // Written in the same action as the phase, so whoever observes failed also finds the reason
    // for it.
    this.failure = failure;
    this.setPhase(phase);
  }

  log(text: string) {
    this.deps.log(text);
  }

  private track(step: keyof typeof NetConfigStep, fields: Omit<NetConfigRecord, 'step'> = {}) {
    this.deps.track({ step: NetConfigStep[step], ...fields });
  }

  private trackProbe({ reachable, attempts, durationMs, lastError }: GatewayProbeResult) {
    // An error from an earlier attempt isn't recorded as a reason once the gateway has answered.
    const reason = reachable ? undefined : lastError;
    this.track('probe', { success: reachable, attempts, durationMs, reason });
  }
}
