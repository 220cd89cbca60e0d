import { makeAutoObservable, runInAction } from 'mobx';
import { AppStorage } from '../core/AppStorage';
import { Base64 } from '../core/Base64';
import { AppMarketConfig } from '../core/market/AppMarketConfig';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { Validators } from '../core/texts/Validators';
import type { LoginRecord } from '../net/LoginRecord';
import type { ServerResponse } from '../net/NetClient';
import { AgreePrivacyModal, type DocumentNavigation } from './agreement/AgreePrivacyModal';
import { authApi } from './authApi';
import { faceIDStoreInstance } from './biometric/FaceIDStore';
import { fetchBusinessServerURL, getServerURLByFlashToken } from './businessServer';
import { delayInit } from './launch/delayInit';
import { getCusLanguage } from './launch/getCusLanguage';
import { fetchUnitID, loginWithCode, loginWithPwd } from './sessionSvc';

export const LOGIN_TYPE_KEY = 'loginType';
export const LOGIN_ACCOUNT = 'loginAccount';
export const STORAGE_AGREEMENT_KEY = 'storageArgeement';

export type LoginType = 'sms' | 'pwd' | 'faceID';

function keep(key: string, data: unknown) {
  AppStorage.save({ key, data }).catch((error) => kzlog(`${key} isn't stored: ${error.message}`));
}

/**
 * People of any country log in. Who begins with 1 has eleven digits, and eleven that begin with 2 are a slip
 * of the finger.
 */
const isReachable = (phone: string) =>
  Validators.isPhoneNumber(phone) || (Validators.isAnyPhone(phone) && !/^(1|2\d{10}$)/.test(phone));

/** What the user types on a login screen, and the ways to log in with it. */
export class LoginStore {
  account = '';
  verifyCode = '';
  /** Where the code is, if it wasn't sent to the phone. */
  codeNote?: string = undefined;
  password = '';
  agreeAgreement = false;
  isShowOneKeyLogin = false;
  mockToken = '';

  constructor(readonly loginType: LoginType = 'sms') {
    makeAutoObservable(this, { loginType: false });
  }

  setAccount(account: string) {
    this.account = account;
  }

  setPassword(password: string) {
    this.password = password;
  }

  setVerifyCode(code: string) {
    this.verifyCode = code;
  }

  private get phoneNumber() {
    return Validators.getRealPhone(this.account);
  }

  /** The server, the kept passwords and the next start know an account by this name. */
  get loginName() {
    return this.enableSendVerifyCode ? this.phoneNumber : this.account.trim();
  }

  get enableSendVerifyCode() {
    return isReachable(this.phoneNumber);
  }

  get enableLogin() {
    if (this.loginType === 'sms') return this.enableSendVerifyCode && this.verifyCode !== '';
    return this.loginType === 'pwd' && this.account !== '' && this.password !== '';
  }

  async sendVerifyCode(force = false) {
    this.assertAgreed();
    await this.fetchServerURL();
    await this.fetchUnitId();
    const { data } = await authApi.sendVerifyCode({
      mobile: this.loginName,
      force: force || undefined,
    });
    runInAction(() => {
      this.codeNote = data?.note;
    });
    // What was typed of an earlier one would stand before it.
    this.setVerifyCode('');
  }

  async login(force = false) {
    this.assertAgreed();
    if (this.loginType === 'sms') {
      const { unitId } = stores.commonStore;
      this.takeSession(await loginWithCode(this.loginName, this.verifyCode, unitId, force));
      return;
    }
    const kept = faceIDStoreInstance.need;
    if (this.loginType === 'faceID' && !kept) throw new Error('nofaceIDNeed');
    const password = this.loginType === 'faceID' ? Base64.decode(kept) : this.password;
    await this.fetchServerURL();
    await this.fetchUnitId();
    const { unitId } = stores.commonStore;
    this.takeSession(await loginWithPwd(this.loginName, password, unitId, force));
    // It may have been changed on another device.
    await faceIDStoreInstance.followPassword(password);
  }

  /** Logs in with the token for which the carrier has vouched. */
  async oneKeyLogin(flashToken: string, force = false) {
    await this.getMockToken(flashToken);
    await this.fetchUnitId();
    const { mockToken } = this;
    const { unitId } = stores.commonStore;
    this.takeSession(
      await authApi.loginMockToken({ mockToken, unitId, force: force || undefined }),
    );
  }

  async getMockToken(flashToken: string) {
    const { account, mockToken, urls, clusterId } = await getServerURLByFlashToken(flashToken);
    runInAction(() => {
      stores.commonStore.setMobile(account);
      stores.commonStore.setMockToken(mockToken);
      stores.commonStore.setBaseUrl(urls, clusterId);
      this.account = account;
      this.mockToken = mockToken;
    });
  }

  async fetchServerURL() {
    const { urls, clusterId } = await fetchBusinessServerURL(this.loginName);
    stores.commonStore.setBaseUrl(urls, clusterId);
  }

  async fetchUnitId() {
    stores.commonStore.setUnitId(await fetchUnitID(this.loginName));
  }

  takeSession({ data }: ServerResponse<LoginRecord>) {
    const { loginType, loginName } = this;
    stores.userStore.saveUser(data);
    keep(LOGIN_TYPE_KEY, loginType);
    keep(`${LOGIN_ACCOUNT}|${loginType}`, loginName);
    keep(LOGIN_ACCOUNT, loginName);
    AppMarketConfig.endSession();
    delayInit();
    getCusLanguage();
  }

  toggleAgreement() {
    this.agreeAgreement = !this.agreeAgreement;
    keep(STORAGE_AGREEMENT_KEY, this.agreeAgreement);
  }

  /** Asks for the acceptance that a step needs, then goes on with it. */
  askToAgree(navigation: DocumentNavigation, next: () => void, after?: () => void) {
    const confirm = () => {
      this.toggleAgreement();
      next();
      after?.();
    };
    AgreePrivacyModal.show(navigation, confirm, () => this.askAgain(navigation));
  }

  askAgain(navigation: DocumentNavigation) {
    AgreePrivacyModal.show(
      navigation,
      () => this.toggleAgreement(),
      () => this.askAgain(navigation),
    );
  }

  private assertAgreed() {
    if (!this.agreeAgreement) throw new Error(t('viewAndAgreePrivacyProxy'));
  }
}
