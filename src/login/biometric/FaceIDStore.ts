import { makeAutoObservable, runInAction } from 'mobx';
import { AppStorage } from '../../core/AppStorage';
import { Base64 } from '../../core/Base64';
import { StorageKeys } from '../../core/StorageKeys';
import { stores } from '../../core/stores';
import { BiometryTypes, biometrics, UnavailableType } from '../../platform/biometrics';
import { secretStore } from '../../platform/secretStore';

interface FaceEntry {
  isAppOpen?: boolean;
  isHasNeed?: boolean;
  isHasGrid?: boolean;
  isSupportFaceID?: boolean;
  isSupportFingerprint?: boolean;
  /** Where an earlier version kept the password. */
  need?: string;
}

/** By login name. */
type FaceInfo = Record<string, FaceEntry>;

const DEVICE = 'defaultFaceType';
const key = StorageKeys.FACEID_INFO;

const SUPPORTED: Record<string, [flag: 'isSupportFaceID' | 'isSupportFingerprint', log: string]> = {
  [BiometryTypes.TouchID]: ['isSupportFingerprint', 'TouchID'],
  [BiometryTypes.FaceID]: ['isSupportFaceID', 'FaceID'],
  [BiometryTypes.Biometrics]: ['isSupportFingerprint', 'android biometrics'],
};

const UNSUPPORTED: Record<string, string> = {
  [UnavailableType.HW_UNAVAILABLE]: '硬件不支持',
  [UnavailableType.NONE_ENROLLED]: '未配置生物识别',
  [UnavailableType.SECURITY_UPDATE_REQUIRED]: '需要安全更新',
};

/** The device's store takes only plain letters and digits in its keys. */
function passwordKey(loginName: string) {
  const bytes = [...new TextEncoder().encode(loginName)];
  return `password-${bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('')}`;
}

/** One that the device can't read any more is typed anew: it keeps nobody out. */
async function keptPassword(loginName: string) {
  try {
    return await secretStore.get(passwordKey(loginName));
  } catch (error) {
    kzlog(`FaceIDStore 密码无法读取 ${(error as Error).message}`);
    return undefined;
  }
}

const ownLoginName = () => stores.userStore?.user?.loginName ?? '';

/** Who logs in with face or fingerprint on this device, and the password that this takes. */
export class FaceIDStore {
  isSupportFaceID = false;
  isSupportFingerprint = false;
  isNeedSysOpen = false;
  isNeedSysAppOpen = false;
  isNeedUnlockSysOpen = false;
  isAppOpen = false;
  isHasNeed = false;
  isHasGrid = false;
  /** The kept password as Base64. */
  need = '';
  faceInfo: FaceInfo = {};
  private newestLoad = 0;

  constructor() {
    makeAutoObservable<FaceIDStore, 'newestLoad'>(this, { newestLoad: false });
    this.getSysFaceIDState().catch(() => undefined);
    this.getStorageFaceInfo().catch(() => undefined);
  }

  get supportLogin() {
    return this.isSupportFaceID || this.isSupportFingerprint;
  }

  async getSysFaceIDState() {
    const { available, biometryType = '', error = '' } = await biometrics.isAuthAvailable();
    runInAction(() => {
      this.isNeedSysAppOpen = !available && error === UnavailableType.HW_UNAVAILABLE;
      this.isNeedSysOpen = !available && error === UnavailableType.NONE_ENROLLED;
      this.isNeedUnlockSysOpen = !available && !UNSUPPORTED[error];
      const supported = available && SUPPORTED[biometryType];
      if (supported) this[supported[0]] = true;
    });
    if (available) {
      kzlog(`FaceIDStore 支持${SUPPORTED[biometryType]?.[1] ?? biometryType}`);
    } else {
      kzlog(`FaceIDStore 获取设备是否支持生物认证 error->${error}`);
      kzlog(`FaceIDStore ${UNSUPPORTED[error] ?? '未知错误'}`);
    }
  }

  async getStorageFaceInfo(loginName = ownLoginName()) {
    this.newestLoad += 1;
    const load = this.newestLoad;
    const faceInfo = await AppStorage.load<FaceInfo>({ key }).catch(() => undefined);
    if (!faceInfo) return;
    const entry = loginName ? faceInfo[loginName] : undefined;
    const need = entry ? (entry.need ?? (await keptPassword(loginName))) : '';
    if (load !== this.newestLoad) return;
    runInAction(() => {
      const support = entry ?? faceInfo[DEVICE];
      this.isAppOpen = Boolean(entry?.isAppOpen);
      this.isHasNeed = Boolean(entry?.isHasNeed);
      this.isHasGrid = Boolean(entry?.isHasGrid);
      this.isSupportFaceID = Boolean(support?.isSupportFaceID);
      this.isSupportFingerprint = Boolean(support?.isSupportFingerprint);
      this.need = need ?? '';
      this.faceInfo = faceInfo;
    });
  }

  /** `need` is the user's password as Base64; without it a kept one stays. */
  async handleSaveFaceInfo(isAppOpen: boolean, need?: string, isHasGrid?: boolean) {
    const loginName = ownLoginName();
    if (!loginName) return;
    const { isSupportFaceID, isSupportFingerprint } = this;
    const support = { isSupportFaceID, isSupportFingerprint };
    const { need: oldNeed, ...entry } = this.faceInfo[loginName] ?? {};
    const isHasNeed = Boolean(need);
    const faceInfo: FaceInfo = {
      ...this.faceInfo,
      [DEVICE]: support,
      [loginName]: {
        ...entry,
        ...support,
        isAppOpen,
        isHasNeed,
        ...(isHasGrid && { isHasGrid }),
      },
    };
    this.newestLoad += 1;
    this.isAppOpen = isAppOpen;
    this.isHasNeed = isHasNeed;
    this.isHasGrid = Boolean(isHasGrid);
    this.need = need ?? '';
    this.faceInfo = faceInfo;
    const password = need ?? oldNeed;
    if (password) await secretStore.set(passwordKey(loginName), password);
    await AppStorage.save({ key, data: faceInfo });
  }

  /** Whoever logs in with his face does so with the password that holds from now on. */
  async followPassword(password: string) {
    await this.getStorageFaceInfo();
    if (this.isAppOpen) await this.handleSaveFaceInfo(true, Base64.encode(password), true);
  }
}

export const faceIDStoreInstance = new FaceIDStore();
