import { NewbieTaskManager } from '../components/guide/newbie/NewbieTaskManager';
import { AppAlert } from '../components/popup/AppAlert';
import { Toast } from '../components/popup/Toast';
import { AppConfig } from '../core/AppConfig';
import { AppStorage } from '../core/AppStorage';
import { captureSession } from '../core/loading/captureSession';
import { loadAgain, loadInBackground } from '../core/loading/loadAgain';
import { loadSpecialGoods } from '../core/loadSpecialGoods';
import { AppMarketConfig } from '../core/market/AppMarketConfig';
import { saveParameter } from '../core/parameters/saveParameter';
import { UserParamKeys } from '../core/parameters/UserParamKeys';
import { StorageKeys } from '../core/StorageKeys';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { DbSyncCore } from '../db/DbSyncCore';
import { DbSyncSvc } from '../db/DbSyncSvc';
import { JumPages, QkH5Svc } from '../message/QkH5Svc';
import { navigationRef } from '../navigation/navigationRef';
import type { KZError } from '../net/KZError';
import { sdnSvc } from '../net/sdnSvc';
import { offerVipCardAgain } from '../settings/clearing/vipCardMark';
import { LocalRequireSettingSvc, SettingKeys } from '../settings/LocalRequireSettingSvc';

const LAST_USER_KEY = 'lastLoginUser';

function setLines(code: string, urls: string[]) {
  sdnSvc.setLinesByCode(
    urls.map((url) => sdnSvc.formatGroupUrl(url)),
    code,
  );
}

/** Prepares what the business screens expect, whenever a user enters a shop. */
export class Starter {
  private static readonly instance = new Starter();

  static shared() {
    return Starter.instance;
  }

  async start() {
    const { commonStore } = stores;
    const isSameSession = captureSession();
    await this.initDB();
    if (!isSameSession()) return;
    commonStore.registerCustomerServiceMessageChangedHandler();
    await this.openMarket();
    if (!isSameSession()) return;
    // The shop's details, its price types and the other shops came with the parameters.
    loadInBackground(() => stores.quickFuncStore.loadFavorites());
    loadInBackground(() => stores.messageCenterStore.syncUnreadMessageCount());
    loadInBackground(loadSpecialGoods);
    loadInBackground(this.checkNotice);
    loadInBackground(offerVipCardAgain);
    loadInBackground(() => this.resumePayments());
    this.setupPrintCenterUrl();
    this.setupOAUrl();
    await this.dataMigration();
    loadInBackground(() => NewbieTaskManager.shared().setup());
  }

  /** Opens the shop's own data and brings them up to date. */
  async initDB() {
    const isSameSession = captureSession();
    kzlog('-->开始连接数据库');
    try {
      await DbSyncCore.configureDB();
    } catch (error) {
      if (!isSameSession()) return;
      const { message } = error as Error;
      kzlog(`-->connect db error: ${message}`);
      AppAlert.alert(t('killAppReIn'), message);
      return;
    }
    if (!isSameSession()) return;
    kzlog('-->连接数据库成功');
    DbSyncSvc.startTimer(true);
    await this.checkIfNeedClearCustAndSupp();
    const isNew = await DbSyncCore.isWholeSync();
    const synced = this.syncTables(isNew);
    // Who has the goods on the device works with them meanwhile.
    if (isNew) await synced;
    else loadInBackground(() => stores.commonStore.getNoSizeColorItem());
  }

  private async syncTables(isAwaited: boolean) {
    const isSameSession = captureSession();
    if (isAwaited) Toast.loading(t('syncData'));
    try {
      await DbSyncCore.syncData();
    } catch (error) {
      if (isAwaited) Toast.dismiss();
      if (!isSameSession()) return;
      const { message } = error as KZError;
      // It goes on by itself: nobody who has the goods is stopped in the middle of a sale.
      if (!isAwaited) {
        Toast.mention(message);
        return;
      }
      AppAlert.alert(t('hint'), message, [
        { text: t('iKnow') },
        {
          text: t('retry'),
          onPress: () => {
            this.syncTables(true);
            loadAgain();
          },
        },
      ]);
      return;
    }
    if (isAwaited) Toast.success(t('syncFinish'));
    loadInBackground(() => stores.commonStore.getNoSizeColorItem());
    loadInBackground(() => this.checkStaffChange());
  }

  async openMarket() {
    if (!stores.commonStore.displayAppMarket) return;
    try {
      const result = await AppMarketConfig.open();
      kzlog(`应用市场开通${JSON.stringify(result)}`);
    } catch (error) {
      kzlog(`应用市场开通失败:${error}`);
    }
  }

  /** A notification that was tapped before the screens were there. */
  async checkNotice() {
    const key = StorageKeys.CLICK_REMOTE_NOTI;
    const message = await AppStorage.load({ key }).catch(() => undefined);
    if (!message) return;
    await AppStorage.remove({ key });
    await QkH5Svc.getInstance().jumpTo(JumPages.DIARY_REPORT, navigationRef, message);
  }

  /** Loaded here, because nothing else at the start needs the till. */
  private async resumePayments() {
    const { resumePayments } = await import('../bill/paying/settle/collectPayment');
    await resumePayments();
  }

  setupPrintCenterUrl() {
    setLines('printer', AppConfig.printCentreUrls);
  }

  setupOAUrl() {
    setLines('oa', AppConfig.oaUrls);
  }

  /** The print mode once belonged to the device; now it goes with the user. */
  async dataMigration() {
    const { print_userPrintMode: code } = UserParamKeys;
    const { userParams } = stores.commonStore;
    const settings = LocalRequireSettingSvc.shared();
    await settings.load();
    const isOn = settings.settings.get(SettingKeys.LOCAL_PRINT_M_SETTING);
    if (userParams[code] !== '' || typeof isOn !== 'boolean') return;
    await saveParameter(code, isOn).catch(() => undefined);
  }

  /** Once in each shop after the unit has changed which shops share their customers. */
  async checkIfNeedClearCustAndSupp() {
    const { unitId, shopId } = stores.commonStore;
    const key = `needClearCustAndSupp-${unitId}`;
    const cleared = await AppStorage.load({ key }).catch(() => undefined);
    if (!Array.isArray(cleared) || cleared.includes(shopId)) return;
    kzlog('数据同步-跨门店共享参数发生变更-需要清空客户和供应商数据库数据');
    try {
      await Promise.all(['sc_user_cust', 'sc_org_supp'].map(DbSyncCore.clearDataWithType));
      await AppStorage.save({ key, data: [...cleared, shopId] });
    } catch (error) {
      // The shop isn't marked, so the next start tries again.
      kzlog(`客户和供应商清空失败->${(error as Error).message}`);
    }
  }

  /** The staff that a user may see depends on who it is. */
  async checkStaffChange() {
    const { unitId, shopId, userId } = stores.commonStore;
    const place = `${unitId}-${shopId}`;
    const users = await AppStorage.load<Record<string, number>>({ key: LAST_USER_KEY }).catch(
      (): Record<string, number> => ({}),
    );
    if (users[place] && users[place] !== userId) {
      kzlog('当前门店登录员工变更，全量同步员工信息');
      await DbSyncCore.syncDataWithType('hr_staff', true);
    }
    await AppStorage.save({ key: LAST_USER_KEY, data: { ...users, [place]: userId } });
  }
}
