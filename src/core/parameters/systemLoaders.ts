import { runInAction } from 'mobx';
import type { ServerResponse } from '../../net/NetClient';
import { sdnSvc } from '../../net/sdnSvc';
import { AppStorage } from '../AppStorage';
import { CommonSvc, type ImageServer } from '../CommonSvc';
import { captureSession } from '../loading/captureSession';
import { lazyLoadRequest, sessionKey } from '../loading/lazyLoadRequest';
import { againLater } from '../loading/loadAgain';
import { loadForSession } from '../loading/loadForSession';
import { setupScrollViewScrollToTopHook } from '../setupScrollViewScrollToTopHook';
import { stores } from '../stores';
import { ParameterSvc } from './ParameterSvc';
import { parameterCodes, parameterFields } from './parameters';

export const STORAGE_REGION_KEY = 'StorageRegionKey';
const REGION_VERSION_KEY = 'StorageRegionVersionKey2';

const DEVICE_CODES = [
  'rofa_printer_alias_map',
  'rofa_scan_qrcode_analyze_strategy',
  'rofa_hot_search',
  'rofa_attendance_version',
  'rofa_cloud_device_net_config_models',
];
const GENERAL_CODES = [
  ...parameterCodes('system'),
  'rofa_enable_search_history',
  'rofa_third_party_server_url',
];

type Values = Record<string, string>;

function loadSystemValues(cacheName: string, codes: string[], apply: (values: Values) => void) {
  const fetch = () => ParameterSvc.ofSystem(codes.join());
  const key = sessionKey(cacheName, stores.userStore.user);
  const applyAnswer = ({ data }: ServerResponse<Values>) => {
    try {
      runInAction(() => apply(data ?? {}));
    } catch (error) {
      kzlog(`${cacheName}: ${(error as Error).message}`);
    }
  };
  const isSameSession = captureSession();
  const load = () => lazyLoadRequest(fetch, key, applyAnswer);
  return load().catch((error) => {
    againLater(load, error, isSameSession);
    return false;
  });
}

/** Never rejects; a value that can't be read leaves those after it as they were. */
export function loadPrinterPrefixMap() {
  return loadSystemValues('PrinterPrefixMap', DEVICE_CODES, (values) => {
    const { commonStore } = stores;
    commonStore.cloudDeviceNetConfigModelsRaw = values.rofa_cloud_device_net_config_models ?? '';
    commonStore.printerPrefixMap = JSON.parse(values.rofa_printer_alias_map);
    commonStore.scanQrCodeAnalyzeStrategy = JSON.parse(values.rofa_scan_qrcode_analyze_strategy);
    commonStore.hotSearch = JSON.parse(values.rofa_hot_search);
    commonStore.attendanceVersion = values.rofa_attendance_version ?? 'h5';
  });
}

/** What the system sets for everybody: search history, outside services, limits. Never rejects. */
export function loadSystemParams() {
  return loadSystemValues('SystemParams', GENERAL_CODES, (values) => {
    Object.assign(stores.commonStore, parameterFields(GENERAL_CODES, values), {
      enableShowSearchHistory: values.rofa_enable_search_history !== '0',
      thirdPartyServerUrl: JSON.parse(values.rofa_third_party_server_url || '{}'),
    });
  });
}

function applyImageServer({ data }: ServerResponse<ImageServer>) {
  runInAction(() => {
    stores.commonStore.docURL = data.val;
    stores.commonStore.docCenterURL = data.docCenterUrl;
  });
  const urls = data.docCenterUrls ?? [];
  sdnSvc.setLinesByCode(
    urls.map((url) => sdnSvc.formatGroupUrl(url)),
    'imgUpload',
  );
  kzlog(`图片服务器地址获取成功:${data.val}`);
}

/** Asks anew for the addresses from which pictures come and to which they go. */
export async function syncImageServerUrl() {
  await loadForSession(CommonSvc.imageServer(), applyImageServer);
}

/** The same, with those of the last start until the server answers. */
export function restoreImageServerUrl() {
  const key = sessionKey('ImageServerUrl', stores.userStore.user);
  return lazyLoadRequest(() => CommonSvc.imageServer(), key, applyImageServer);
}

/** Provinces, cities and areas; an empty answer means that the kept ones are up to date. */
export async function getRegion() {
  const regionVer = await AppStorage.load<string>({ key: REGION_VERSION_KEY }).catch(
    () => undefined,
  );
  const { data } = await CommonSvc.regions(regionVer);
  if (!data?.rows?.length) return;
  await AppStorage.save({ key: STORAGE_REGION_KEY, data: data.rows });
  await AppStorage.save({ key: REGION_VERSION_KEY, data: data.ext?.regionVer });
}

/** The places as they were kept; a new device asks for them first. */
export async function knownRegions<Region>(): Promise<Region[]> {
  const load = () => AppStorage.load<Region[]>({ key: STORAGE_REGION_KEY });
  return load().catch(async () => {
    await getRegion();
    return load();
  });
}

/** How many goods have come to the end of their time on sale. */
export function loadSaleEndDateCount() {
  return loadForSession(CommonSvc.saleEndCount(), ({ data }) => {
    stores.commonStore.salesEndDateCount = data.val;
    stores.commonStore.noticeWarningShow = data.val !== 0;
  });
}

export async function loadOptionalSystemParam() {
  const code = 'scrollsToTopDisableVersion';
  await loadForSession(ParameterSvc.ofSystem(code), ({ data }) => {
    if (data?.[code]) stores.commonStore.scrollsToTopDisableVersion = data[code];
  }).finally(setupScrollViewScrollToTopHook);
}

export function loadVipRulesColor() {
  return loadForSession(CommonSvc.levelColors(), ({ data }) => {
    const rows: { color: string; darkColor: string }[] = data?.rows ?? [];
    stores.commonStore.vipColors = rows.map(({ color, darkColor }) => [color, darkColor]);
  });
}

export async function loadShowClawBindStatus() {
  await loadForSession(CommonSvc.botStatus(), ({ data }) => {
    stores.commonStore.showClawBind = data?.flag === '1';
  });
}

/** Fills in the signature without which no goods video can be uploaded. */
export async function syncVideoSign() {
  await loadForSession(CommonSvc.videoUploadSign(), ({ data }) => {
    stores.commonStore.videoUploadSign = data?.val ?? '';
  }).catch(() => undefined);
}
