import { computed, makeObservable, runInAction } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { TenantParamKeys } from '../../core/parameters/TenantParamKeys';
import { stores } from '../../core/stores';
import { productCode } from '../../core/texts/productCode';
import { NetClient } from '../../net/NetClient';
import type { Rows } from '../../net/operation';
import { appVersion } from '../../platform/appVersion';
import { deviceIdentity } from '../../platform/deviceIdentity';
import { DeviceType } from '../isCloudScannerDevice';
import {
  isCloudDeviceElsewhere,
  isCloudDeviceInScope,
  isCloudDeviceOccupied,
  isCloudDeviceOccupiedByUser,
  isCloudDeviceOwnedByShop,
  isCloudDeviceUnclaimed,
  isCloudDeviceVisible,
  type Occupation,
  pickConnectableDevice,
  type ScannerScope,
} from './scannerRules';

export const DeviceFlag = { NORMAL: 1, DELETE: -1 } as const;
export const CloudDeviceStatus = { ONLINE: 'ONLINE', OFFLINE: 'OFFLINE' } as const;

/** A scanner of the shop; without params it is free. */
export interface CloudDevice {
  id: number;
  code: string;
  name?: string;
  flag: number;
  deviceType: number | string;
  mqttStatus?: string;
  params?: Occupation;
}

/** What the service knows of a code; nothing of one that it doesn't know. */
export interface CloudDeviceInfo {
  /** Missing until the device was on a network. */
  deviceId?: string;
  code?: string;
  deviceType?: number | string;
  deviceModel?: string;
}

/** Where a device's readings are to be had. */
export interface MqttInfo {
  connectInfo: { url: string; clientId: string; username?: string; password?: string };
}

export function buildCloudDevicePrinterUrl(base = '') {
  if (!base) return 'api.do';
  const address = base.replace(/\/+$/, '');
  return address.endsWith('api.do') ? address : `${address}/api.do`;
}

export const getCloudDevicePrinterUrl = () =>
  buildCloudDevicePrinterUrl(stores.commonStore.thirdPartyServerUrl.printerUrl);

/** Who works with a scanner comes as text; what says neither person nor shop says nobody. */
function occupationOf(text: unknown): Occupation | undefined {
  try {
    const params = typeof text === 'string' ? JSON.parse(text || '{}') : text;
    return params?.userId || params?.shopId ? params : undefined;
  } catch {
    return undefined;
  }
}

export const askPrinterService = <Data = unknown>(apiKey: string, params: object) =>
  NetClient.postFullUrl<Data>(getCloudDevicePrinterUrl(), {
    apiKey,
    jsonParam: JSON.stringify(params),
  });

/** Who asks the service for devices, and for which. */
export function printerServiceParams(deviceType: number): ListParams {
  const { uniCode = '', tenantId = '' } = stores.userStore.user ?? {};
  return {
    productCode: productCode(),
    productVersion: appVersion,
    clientDeviceNo: uniCode,
    tenantId,
    deviceType,
  };
}

/** The cloud scanners of the shop, and who works with which. */
export class CloudDeviceStore extends ListBaseStore<CloudDevice> {
  override pageSize = 100;
  private deviceId = '';

  constructor() {
    super();
    makeObservable(this, {
      currentScope: computed,
      ownOccupiedDevices: computed,
      occupiedDevices: computed,
      idleDevices: computed,
      visibleDevices: computed,
    });
  }

  // --- Who works with what

  get shopIsolationEnabled() {
    const { tenantParams } = stores.commonStore;
    return tenantParams[TenantParamKeys.rofa_cloud_scan_gun_shop_isolation] === '1';
  }

  get currentScope(): ScannerScope {
    const { shopId, userId } = stores.commonStore;
    const isolationEnabled = this.shopIsolationEnabled;
    const { deviceId } = this;
    return {
      shopId: String(shopId ?? ''),
      userId: String(userId ?? ''),
      isolationEnabled,
      deviceId,
    };
  }

  get shopOwnershipParams(): Occupation {
    const { shopId } = this.currentScope;
    return { shopId, shopName: stores.userStore.user?.shopName ?? '' };
  }

  get visibleDevices() {
    return this.dataSource.filter(
      // Some services list the shop's printers, too.
      ({ deviceType, params }) =>
        Number(deviceType) !== DeviceType.PRINT && isCloudDeviceVisible(params, this.currentScope),
    );
  }

  get occupiedDevices() {
    return this.visibleDevices.filter(({ params }) => isCloudDeviceOccupied(params));
  }

  get idleDevices() {
    return this.visibleDevices.filter(({ params }) => !isCloudDeviceOccupied(params));
  }

  /** The scanners that this user works with on this device. */
  get ownOccupiedDevices() {
    const scope = this.currentScope;
    return this.visibleDevices.filter(
      ({ params }) =>
        isCloudDeviceOccupiedByUser(params, scope.userId) &&
        !isCloudDeviceElsewhere(params, scope) &&
        !isCloudDeviceUnclaimed(params, scope),
    );
  }

  get occupiedOnlineDevices() {
    return this.ownOccupiedDevices.filter(
      ({ mqttStatus }) => mqttStatus === CloudDeviceStatus.ONLINE,
    );
  }

  get connectableDevice() {
    return pickConnectableDevice(this.ownOccupiedDevices, this.currentScope.userId);
  }

  isElsewhere({ params }: CloudDevice) {
    return isCloudDeviceElsewhere(params, this.currentScope);
  }

  /** Whether the user gives it back or takes it. The owner also gives back what somebody else has. */
  canRelease(device: CloudDevice) {
    const { params } = device;
    const scope = this.currentScope;
    if (this.isElsewhere(device) || isCloudDeviceUnclaimed(params, scope)) return false;
    const isForAnybody = isCloudDeviceOccupied(params) && stores.userStore.isBoss();
    return isForAnybody || isCloudDeviceInScope(params, scope);
  }

  // --- The list

  getBaseParams(): ListParams {
    return printerServiceParams(DeviceType.SCAN);
  }

  override formData(): ListParams {
    return { ...super.formData(), ...this.getBaseParams(), showOnline: 1 };
  }

  override async executeRequest(form: ListParams) {
    this.deviceId = (await deviceIdentity()).deviceId;
    const { data } = await askPrinterService<Rows<CloudDevice> | undefined>(
      'vx-printer-device-config-list',
      form,
    );
    const rows = (data?.rows ?? []).map((row) => ({
      ...row,
      params: occupationOf(row.params),
    }));
    return { data: { ...data, rows } };
  }

  /** The list as it is now. A request that fails is no empty list: it rejects. */
  async getDeviceList() {
    const answer = await this.executeRequest({ ...this.formData(), pageNo: 1 });
    runInAction(() => this.dealResponse(answer, true));
    return this.dataSource;
  }

  // --- One scanner

  buildBindParams(code: string): Occupation {
    const own = this.shopOwnershipParams;
    const known = this.dataSource.find((device) => device.code === code)?.params;
    return isCloudDeviceOwnedByShop(known, own.shopId) ? { ...known, ...own } : own;
  }

  bindPrinter(code: string, options: { checkBelong?: true } = {}) {
    return askPrinterService('vx-printer-device-config-save', {
      ...this.getBaseParams(),
      ...options,
      flag: DeviceFlag.NORMAL,
      code,
      name: '',
      sn: stores.userStore.user?.uniCode ?? '',
      ...(this.shopIsolationEnabled && { params: JSON.stringify(this.buildBindParams(code)) }),
    });
  }

  updateDevice(id: number, params: Occupation | undefined, flag: number = DeviceFlag.NORMAL) {
    const text = params ? JSON.stringify(params) : '';
    return askPrinterService('vx-printer-device-config-save', {
      ...this.getBaseParams(),
      id,
      flag,
      params: text,
    });
  }

  /** Given up, a scanner stays with the shop where shops keep theirs apart. */
  releaseOccupyParams({ params }: CloudDevice): Occupation | undefined {
    if (!this.shopIsolationEnabled) return undefined;
    return { shopId: params?.shopId, shopName: params?.shopName };
  }

  getDeviceStatus(code: string) {
    return askPrinterService<CloudDeviceInfo>('vx-printer-getDeviceStatus', { code });
  }

  getDeviceMqttInfo(code: string) {
    const { deviceId } = this;
    return askPrinterService<MqttInfo | undefined>('vx-printer-getDeviceMqttInfo', {
      code,
      deviceId,
    });
  }
}
