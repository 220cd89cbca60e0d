import { makeAutoObservable, runInAction } from 'mobx';
import { type AlertButton, AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { AppConfig } from '../core/AppConfig';
import { AppStorage } from '../core/AppStorage';
import { t } from '../core/texts/i18n';
import { track } from '../core/usage/track';
import { isRefusal } from '../net/isRefusal';
import { isUnclear } from '../net/isUnclear';
import type { KZError } from '../net/KZError';
import { type CarrierResult, carrierLogin } from '../platform/carrierLogin';
import { keyboard } from '../platform/keyboard';
import type { DocumentNavigation } from './agreement/AgreePrivacyModal';
import { documents } from './documents';
import { enterApp } from './enterApp';
import { type LoginStore, STORAGE_AGREEMENT_KEY } from './LoginStore';
import { LOGIN_LIMIT_ERROR_CODE, LoginTypes } from './LoginTypes';

type Step = (force: boolean) => Promise<void>;

const SUCCESS = '1000';
/** What a server says that has no other sign for it. */
const NOT_REGISTERED = '您的手机号尚未注册';
/** A login without a kept password: the user has other ways on the same screen. */
const SILENT = /noFaceInfoCache|nofaceIDNeed/;

/** The steps around a login that all login screens share. */
export class LoginFlow {
  isDark = false;
  isBusy = false;
  /** Runs when the user has read why a step failed. */
  onFailureRead?: () => void = undefined;

  constructor(
    readonly store: LoginStore,
    readonly navigation: DocumentNavigation,
    private readonly routeName: string,
  ) {
    makeAutoObservable(this, {
      store: false,
      navigation: false,
      isDark: false,
      onFailureRead: false,
    });
  }

  /** Listens to the carrier while the screen is in front; the returned function ends that. */
  watch() {
    this.agreeAgreement();
    return carrierLogin.subscribe((result) => this.loginCallBack(result));
  }

  async agreeAgreement() {
    const load = AppStorage.load<boolean>({ key: STORAGE_AGREEMENT_KEY });
    const hasAgreed = await load.catch(() => undefined);
    if (hasAgreed === undefined) return;
    runInAction(() => {
      this.store.agreeAgreement = hasAgreed;
      if (!hasAgreed) this.store.isShowOneKeyLogin = false;
    });
    if (hasAgreed) await this.initPhone();
  }

  handleTick() {
    this.store.toggleAgreement();
    if (this.store.agreeAgreement) this.initPhone();
  }

  async initPhone() {
    try {
      const result = await carrierLogin.init(AppConfig.GTE_APPID, {
        appName: 'qkrv',
        themeColor: this.isDark ? '#FF6E33' : '#FF5500',
        logoImg: '',
        firstAgreement: t('privacyTitle'),
        firstUrl: documents.privacyPolicy,
        secondAgreement: t('proxyTitle'),
        secondUrl: documents.serviceAgreement,
      });
      kzlog(`闪验初始化状态, ${result.code}`);
      if (result.code === SUCCESS) await this.getPrePhoneNum();
    } catch (error) {
      kzlog(`闪验初始化错误信息, ${(error as Error).message}`);
    }
  }

  async getPrePhoneNum() {
    try {
      const { code } = await carrierLogin.prePhoneNum();
      kzlog(`闪验预取号状态, ${code}`);
      runInAction(() => {
        this.store.isShowOneKeyLogin = code === SUCCESS;
      });
    } catch (error) {
      kzlog(`闪验预取号错误信息, ${(error as Error).message}`);
    }
  }

  startOneKeyLogin() {
    carrierLogin.startAuthPage({ isDark: this.isDark });
  }

  async loginCallBack({ code, data = '' }: CarrierResult, force = false) {
    carrierLogin.dismiss();
    if (code !== SUCCESS) return;
    await this.perform(async (isForced) => {
      await this.store.oneKeyLogin(data, isForced);
      track('ONEKEY_LOGIN_SUCCESS');
      await this.enter();
    }, force);
  }

  logIn(force = false) {
    const { store } = this;
    const { verifyCode } = store;
    const step: Step = async (isForced) => {
      // A refused code is typed anew; only a login that is then forced sends it once more.
      store.setVerifyCode(verifyCode);
      try {
        await store.login(isForced);
        store.setVerifyCode('');
      } catch (error) {
        if (isRefusal(error)) store.setVerifyCode('');
        throw error;
      }
      await this.enter();
    };
    return this.perform(step, force);
  }

  /** The server has let him in. What fails from here on is tried again without another code. */
  private readonly enter = async () => {
    try {
      await enterApp();
    } catch (error) {
      this.offerRetry(error as Error, this.enter);
    }
  };

  private offerRetry({ message }: Error, step: Step, force = false) {
    AppAlert.alert(t('alertNoticeTitle'), message, [
      { text: t('cancel'), onPress: this.onFailureRead },
      { text: t('retry'), onPress: () => this.perform(step, force) },
    ]);
  }

  handleLoginOptionPress(id: string) {
    const { store, navigation, routeName } = this;
    const act = () => {
      if (id === LoginTypes.DEVICE.id) this.startOneKeyLogin();
      else navigation.navigate('FaceIdStack', { account: store.loginName, fromStack: routeName });
    };
    if (store.agreeAgreement) act();
    else store.askToAgree(navigation, act);
  }

  onUploadLog() {
    this.navigation.navigate('LogUploadScreen', { showLine: true });
  }

  /** Runs a step behind the loading indicator, and asks for what the server or the law misses. */
  async perform(step: Step, force = false) {
    if (this.isBusy) return;
    this.isBusy = true;
    keyboard.dismiss();
    Toast.loading();
    let failure: KZError | undefined;
    try {
      await step(force);
    } catch (error) {
      failure = error as KZError;
    }
    Toast.dismiss();
    runInAction(() => {
      this.isBusy = false;
    });
    if (failure && isUnclear(failure)) this.offerRetry(failure, step, force);
    else if (failure) this.dealFailure(failure, step);
  }

  private dealFailure({ errorCode, message, extErrorInfo }: KZError, step: Step) {
    if (errorCode === LOGIN_LIMIT_ERROR_CODE) {
      AppAlert.alert(t('reminder'), t('otherDeviceCreatingOrderForceLogin'), [
        { text: t('cancel') },
        { text: t('confirm'), onPress: () => this.perform(step, true) },
      ]);
      return;
    }
    if (message.includes(t('viewAndAgreePrivacyProxy'))) {
      this.store.askToAgree(
        this.navigation,
        () => this.perform(step),
        () => this.initPhone(),
      );
      return;
    }
    if (SILENT.test(message)) return;
    const buttons: AlertButton[] = [{ text: t('validate'), onPress: this.onFailureRead }];
    const isUnknown = extErrorInfo?.data?.isUnknownNumber || message.includes(NOT_REGISTERED);
    if (isUnknown) {
      const url = documents.helpCentre;
      buttons.unshift({
        text: t('viewAppIntroduction'),
        onPress: () => this.navigation.navigate('InitWebScreen', { url, title: t('helpCentre') }),
      });
    }
    const text = isUnknown ? `${message}\n${t('whoLetsOneIn')}` : message;
    AppAlert.alert(t('alertNoticeTitle'), text, buttons);
  }
}
