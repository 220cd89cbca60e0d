import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { PopupHost } from '../../components/popup/PopupHost';
import { Toast } from '../../components/popup/Toast';
import { AppConfig } from '../../core/AppConfig';
import { AppStorage } from '../../core/AppStorage';
import { NEWS_SEEN, newFeatures } from '../../core/parameters/newFeatures';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import {
  captureDuoSessionOwner,
  DUO_STALE_SESSION_RESULT,
  isDuoSessionOwnerCurrent,
  isDuoSessionOwnerValid,
  isDuoStaleSessionResult,
} from '../../duo/DuoSessionOwner';
import { isDuoNavigatorCapableAtLaunch } from '../../duo/isDuoNavigatorCapableAtLaunch';
import { navigationRef } from '../../navigation/navigationRef';
import { isRefusal } from '../../net/isRefusal';
import type { KZError } from '../../net/KZError';
import { device } from '../../platform/device';
import { leaveApplication } from '../../platform/leaveApplication';
import { documents } from '../documents';
import { enterApp } from '../enterApp';
import { LOGIN_ACCOUNT, LOGIN_TYPE_KEY, STORAGE_AGREEMENT_KEY } from '../LoginStore';
import { checkSession } from '../sessionSvc';
import { applyDeviceLanguage } from './applyDeviceLanguage';
import { delayInit } from './delayInit';
import { getCusLanguage } from './getCusLanguage';
import { OnceAgreePrivacyModal } from './OnceAgreePrivacyModal';

const CONSENT_KEY = 'ONCESTORAGEARGEEMENTKEY';

/** After a failure; until the user does something else. */
const NEXT_ATTEMPT_MS = 3000;

const load = (key: string) => AppStorage.load({ key }).catch(() => undefined);

const captureOwner = () =>
  isDuoNavigatorCapableAtLaunch ? captureDuoSessionOwner(stores) : undefined;

/** Finds out whether the session of the last start goes on. */
export class LaunchStore {
  /** What ended the last attempt. */
  syncError?: KZError = undefined;
  /** The language of whoever starts it is known. */
  hasWords = false;
  private isOpen = true;
  private attempt?: Promise<unknown> = undefined;
  private nextAttempt?: ReturnType<typeof setTimeout> = undefined;

  constructor() {
    makeAutoObservable<this, 'isOpen' | 'attempt' | 'nextAttempt'>(this, {
      syncError: observableRef,
      isOpen: false,
      attempt: false,
      nextAttempt: false,
    });
  }

  async start() {
    await applyDeviceLanguage();
    runInAction(() => {
      this.hasWords = true;
    });
    // The store of that system asks for the consent itself.
    return device.os === 'ios' ? this.syncData() : this.checkOnceAgreePrivacy();
  }

  async checkOnceAgreePrivacy() {
    const type = await load(LOGIN_TYPE_KEY);
    const account = type && (await load(`${LOGIN_ACCOUNT}|${type}`));
    const hasLoggedIn = account && account !== AppConfig.demoAccount;
    if (hasLoggedIn || (await load(CONSENT_KEY))) await this.syncData();
    else this.showAgreeModal();
  }

  showAgreeModal() {
    const backHandler = () => this.showAgreeModal();
    const popup = PopupHost.show(
      <OnceAgreePrivacyModal
        jumpDetailAction={async (isAgreement) => {
          await popup.close();
          if (isAgreement) {
            navigationRef.navigate('ServiceAgreementScreen', { type: 1, backHandler });
            return;
          }
          navigationRef.navigate('InitWebScreen', {
            url: documents.privacyPolicy,
            title: t('productPrivacyPolicy'),
            hideCloseBtn: true,
            backHandler,
          });
        }}
        agreeAction={async (agreed) => {
          if (!agreed) {
            leaveApplication();
            return;
          }
          await popup.close();
          await AppStorage.save({ key: CONSENT_KEY, data: true });
          // The login asks for nothing else.
          await AppStorage.save({ key: STORAGE_AGREEMENT_KEY, data: true });
          await this.syncData();
        }}
      />,
      // It may come back while the page that it led to is still closing, and mustn't go with that one.
      { unique: true, maskClosable: false, belongsTo: 'nobody' },
    );
  }

  /** Gives the stale marker where another session has taken over. */
  syncData(): Promise<unknown> {
    clearTimeout(this.nextAttempt);
    this.attempt ??= this.goOn().finally(() => {
      this.attempt = undefined;
    });
    return this.attempt;
  }

  private async goOn() {
    kzconsole.log('App进入LaunchScreen-->开始加载session缓存信息');
    try {
      await stores.loadCache();
    } catch (error) {
      if (isDuoStaleSessionResult(error)) return error;
      navigationRef.navigate('AuthStack');
      // On a new device nothing is news.
      if (!(await load(LOGIN_TYPE_KEY))) {
        AppStorage.save({ ...NEWS_SEEN, data: newFeatures.version }).catch(() => undefined);
      }
      return;
    }
    // The shop's screens come while the server is asked.
    import('../../navigation/DrawerScreen').catch(() => undefined);
    let owner = captureOwner();
    let hasAnswered = false;
    const assertValid = () => {
      // Whoever went to the login meanwhile stays there.
      if (!this.isOpen) throw DUO_STALE_SESSION_RESULT;
      if (owner !== undefined && !isDuoSessionOwnerValid(owner, stores)) {
        throw DUO_STALE_SESSION_RESULT;
      }
    };
    try {
      kzconsole.log('App进入LaunchScreen-->开始校验session缓存信息');
      const record = await checkSession();
      if (!this.isOpen) return;
      hasAnswered = true;
      assertValid();
      stores.userStore.saveUser(record);
      getCusLanguage();
      owner = captureOwner();
      await enterApp(assertValid);
      delayInit();
    } catch (error) {
      if (owner !== undefined) {
        const isOurs = hasAnswered ? isDuoSessionOwnerValid : isDuoSessionOwnerCurrent;
        if (isDuoStaleSessionResult(error) || !isOurs(owner, stores)) {
          return DUO_STALE_SESSION_RESULT;
        }
      }
      if (!this.isOpen) return;
      if (!error) this.enterToLogin();
      else {
        runInAction(() => {
          this.syncError = error as KZError;
        });
        // Whoever waits for the line needn't touch anything.
        if (!isRefusal(error)) {
          this.nextAttempt = setTimeout(() => this.syncData(), NEXT_ATTEMPT_MS);
        }
      }
    }
  }

  async syncDataWithLoading() {
    Toast.loading();
    const result = await this.syncData();
    if (!isDuoStaleSessionResult(result)) Toast.dismiss();
  }

  /** Whoever went on to the login isn't fetched back by an answer that comes late. */
  leave() {
    this.isOpen = false;
    clearTimeout(this.nextAttempt);
  }

  enterToLogin() {
    stores.userStore.clearCache();
    applyDeviceLanguage();
    navigationRef.navigate('AuthStack');
  }
}
