import { CommonActions } from '@react-navigation/native';
import { compareShallow, makeObservable, observable, reaction, runInAction } from 'mobx';
import { AppAlert } from '../../../components/popup/AppAlert';
import { PopupHost } from '../../../components/popup/PopupHost';
import { showError } from '../../../components/popup/showError';
import { Toast } from '../../../components/popup/Toast';
import { withLoading } from '../../../components/popup/withLoading';
import { AppLogger } from '../../../core/AppLogger';
import { BusinessParamKeys } from '../../../core/BusinessParamKeys';
import { captureSession } from '../../../core/captureSession';
import { EventBus } from '../../../core/EventBus';
import { EventTypes } from '../../../core/EventTypes';
import { t } from '../../../core/i18n';
import { LocalEventKeys, LocalSettings } from '../../../core/LocalSettings';
import { stores } from '../../../core/stores';
import { customerProviderLookup } from '../../../customer/customerProviderLookup';
import { DbSvcV3 } from '../../../db/DbSvcV3';
import { SmartScannerAddGoodsSvc } from '../../../devices/SmartScannerAddGoodsSvc';
import { isDuoNavigatorCapableAtLaunch } from '../../../duo/isDuoNavigatorCapableAtLaunch';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { StaffSelectStore } from '../../../staff/picker/StaffSelectStore';
import { BillType } from '../../BillType';
import { prefetchForOnlinePay } from '../../payment/prefetchForOnlinePay';
import { addScannedGoods } from './addScannedGoods';
import { afterPause } from './afterPause';
import { watchNewDay } from './changeBusinessDate';
import { onCheckCustomerEnableHandler } from './chooseCustomer';
import { goOnWhenSaved } from './goOnWhenSaved';
import { loadTotalSumGuideViewState } from './loadTotalSumGuideViewState';
import { mayUsePriceType, priceTypeTitle } from './priceTypeRight';
import type { SaleEditor, SaleEditorParams } from './SaleEditor';
import { startSaleTracking } from './startSaleTracking';
import { watchSuspendedBills } from './watchSuspendedBills';

let openEditor: SaleEditorSession | undefined;

/** The sale editor from its opening to its closing. The bill itself lies in the long-lived store. */
export class SaleEditorSession implements SaleEditor {
  readonly store = stores.saleEditorStore;
  readonly staffStore = new StaffSelectStore();
  readonly routeKey: string;
  params: SaleEditorParams;
  readonly scannerSvc = new SmartScannerAddGoodsSvc();
  /** The bill is loaded. */
  isReady = false;

  private readonly isSameSession = captureSession();
  private isInitializing = false;
  private cleanups: (() => void)[] = [];
  private isClosed = false;

  constructor(
    readonly navigation: ScreenProps['navigation'],
    route: ScreenProps<SaleEditorParams | undefined>['route'],
  ) {
    this.routeKey = route.key;
    this.params = route.params ?? {};
    makeObservable(this, { isReady: observable });
  }

  // --- From opening to closing

  async open() {
    const { store, navigation } = this;
    if (!(await this.takeOver())) {
      navigation.goBack();
      return;
    }
    if (this.isClosed) return;
    store.lock(this);
    runInAction(() => {
      store.isOrder = Boolean(this.params.isOrder);
      store.mode = stores.commonStore.goodsSelectionMode;
    });
    prefetchForOnlinePay();
    this.cleanups.push(
      this.watchCalculation(),
      watchNewDay(store, () => this.hasContent),
    );
    store.addUpdateObs();

    const { defaultPriceType, businessParams } = stores.commonStore;
    if (!mayUsePriceType(defaultPriceType)) {
      const message = t('noRightForBill', { name: priceTypeTitle(defaultPriceType) });
      const buttons = [{ text: t('confirm'), onPress: () => navigation.goBack() }];
      AppAlert.alert(t('reminder'), message, buttons);
      return;
    }
    this.scannerSvc.betweenCodes(() => this.setup());
    EventBus.on(EventTypes.BILL_AGAIN, this.billAgainHandler);
    if (navigation.isFocused()) this.onEditorFocus();
    this.cleanups.push(
      () => EventBus.off(EventTypes.BILL_AGAIN, this.billAgainHandler),
      navigation.addListener('focus', this.onEditorFocus),
      navigation.addListener('blur', this.removeSmartScanObs),
    );
    if (businessParams[BusinessParamKeys.rofa_sales_pend_bill_notify] === '1') {
      this.cleanups.push(watchSuspendedBills(this));
    }
  }

  close() {
    if (this.isClosed) return;
    this.isClosed = true;
    if (openEditor === this) openEditor = undefined;
    this.removeSmartScanObs();
    for (const cleanup of this.cleanups) cleanup();
    // Nobody waits for the bill any more.
    if (!this.isReady) Toast.dismiss();
    if (!this.store.unlock(this)) return;
    // Who was logged out in the middle of a bill finds it again. Otherwise it was left on purpose.
    if (this.isReady && this.isSameSession()) this.store.forceCleanCache();
    this.store.reset();
  }

  /** `navigate` has returned to this editor, perhaps with another bill or customer. */
  async reopen(params: SaleEditorParams = {}) {
    if (!params.data && !params.custId) return;
    if (this.hasContent && !(await this.mayDropBill())) return;
    const { store } = this;
    this.params = params;
    this.scannerSvc.betweenCodes(async () => {
      await store.forceCleanCache();
      runInAction(() => {
        this.isReady = false;
        store.isOrder = Boolean(params.isOrder);
      });
      store.reset();
      await this.setup();
    });
  }

  /**
   * There is one bill. An editor beneath, whose bill isn't finished, gives way only on wish; one that
   * is just leaving the screen is done with.
   */
  private async takeOver() {
    const { navigation } = this;
    const former = openEditor;
    const isFormer = ({ key }: { key: string }) => key === former?.routeKey;
    if (navigation.getState().routes.some(isFormer)) {
      if (this.hasContent && !(await this.mayDropBill())) return false;
      openEditor = this;
      navigation.dispatch((state) => {
        const routes = state.routes.filter((route) => !isFormer(route));
        return CommonActions.reset({ ...state, routes, index: routes.length - 1 });
      });
    }
    former?.close();
    openEditor = this;
    return true;
  }

  private mayDropBill() {
    return this.confirm(t('backEvenNotSave'), t('continue'));
  }

  private confirm(question: string, yes: string) {
    return new Promise<boolean>((resolve) => {
      const buttons = [
        { text: t('cancel'), onPress: () => resolve(false) },
        { text: yes, onPress: () => resolve(true) },
      ];
      const onSuppressed = () => resolve(false);
      AppAlert.alert(t('alertNoticeTitle'), question, buttons, { onSuppressed });
    });
  }

  private get hasContent() {
    const { SPUDetails, giftSPUDetails, unconfirmedSPUDetails, customer, shop } = this.store;
    const count = SPUDetails.size + giftSPUDetails.size + unconfirmedSPUDetails.size;
    return Boolean(count || customer || shop);
  }

  // --- Loading the bill

  /** Prepares the bill with the shop's defaults and the promotions of today, then loads it. */
  async setup() {
    const { store, params } = this;
    store.setDefaultPriceType();
    store.resetDate();
    await withLoading(async () => {
      store.setDefaultDiscount();
      await store.loadEnableActs();
      await store.loadCountLimitActs();
      await store.loadBuyXFreeYActs();
      await store.loadCommonActs();
      if (params.type !== 'edit' && !params.isOrder) await store.loadTimeLimitDiscountActs();
      await store.loadFavorPlatforms();
    }).catch((error) => {
      if (!this.isClosed) showError(error);
    });
    if (!this.isClosed) await this.initialData();
  }

  private async initialData() {
    const { store, params } = this;
    const { data, type = 'add', custId, saleTrackingMode, saleTrackingEntry } = params;
    this.isInitializing = true;
    let isPicking = false;
    try {
      // Right after the start the shop's goods may not be at hand yet.
      await DbSvcV3.getInstance().init();
      // Saved here, it would take the goods and the money from this shop.
      if (type === 'edit' && data?.main.shopId && data.main.shopId !== stores.commonStore.shopId) {
        throw new Error(t('pleaseSwitchShopToControl'));
      }
      if (data) await store.loadEditor(data, type);
      else {
        isPicking = await this.loadDraft();
        if (custId && !this.hasContent) {
          const customer = await customerProviderLookup.fetchCustomerItem(custId);
          await store.setCustomer(customer, undefined, onCheckCustomerEnableHandler);
        }
      }
      startSaleTracking(store, { mode: saleTrackingMode, entry: saleTrackingEntry });
    } catch (error) {
      if (this.isClosed) return;
      showError(error);
      // What was half loaded must not be saved in the place of the whole bill.
      store.reset();
      if (data) {
        this.isInitializing = false;
        this.navigation.goBack();
        return;
      }
      this.billAgainHandler();
    } finally {
      this.isInitializing = false;
    }
    if (this.isClosed) return;
    runInAction(() => {
      this.isReady = true;
    });
    this.cleanups.push(loadTotalSumGuideViewState(store, type === 'pending'));
    if (await goOnWhenSaved(this)) return;
    if (isPicking) this.openGoodsPicker();
    else this.goSelectGoods();
  }

  /** Goes on with what the application was working on when it was killed, if anything. */
  private async loadDraft() {
    const { store } = this;
    const { formCacheData, originData, stashData } = await store.loadCacheData();
    const { unconfirmedSPUDetails, unconfimedGiftSPUDetails } = stashData;
    const isPicking = Boolean(unconfirmedSPUDetails || unconfimedGiftSPUDetails);
    if (formCacheData) await store.loadDraft(formCacheData, originData);
    else await store.loadEditor(null);
    store.loadEditorWithStash(unconfirmedSPUDetails, unconfimedGiftSPUDetails);
    if (formCacheData || isPicking) Toast.show(t('draftRestored'));
    return isPicking;
  }

  /** Another bill follows the one that was saved. */
  billAgainHandler = async () => {
    const { store } = this;
    // Something else was saved above a sale that isn't finished.
    if (this.hasContent) return;
    store.setDefaultPriceType();
    store.setDefaultDiscount();
    store.resetDate();
    store.startTimer();
    startSaleTracking(store);
    try {
      await Promise.all([
        store.loadEnableActs(),
        store.loadCountLimitActs(),
        store.loadBuyXFreeYActs(),
        store.loadCommonActs(),
        store.loadFavorPlatforms(),
        !store.isOrder && store.loadTimeLimitDiscountActs(),
      ]);
      // Goods may be on the bill already, at prices without promotions.
      if (store.details.size) store.updatePrice();
    } catch (error) {
      showError(error);
    }
  };

  // --- What the server works out

  private watchCalculation() {
    const { store } = this;
    const calculation = afterPause(() => {
      store.loadSerCalcuSum().catch((error: Error) => AppLogger.logDefault(error.message));
      store.loadGoodsRepFlags();
    });
    const stop = reaction(
      () => {
        const { totalMoney, totalNum, proDate, matchActs, usedCoups, customer } = store;
        return [totalMoney, totalNum, proDate, matchActs, usedCoups, customer?.id];
      },
      calculation.ask,
      { equals: compareShallow },
    );
    return () => {
      stop();
      calculation.cancel();
    };
  }

  // --- Scanners

  onEditorFocus = () => this.addSamrtScanObs();

  addSamrtScanObs() {
    this.scannerSvc.start(async (goodsItem) => {
      // The bill for which the code was read has gone.
      if (this.isClosed) throw new Error();
      await addScannedGoods(this.store, goodsItem, 'add', 'scanner');
    });
  }

  removeSmartScanObs = () => this.scannerSvc.stop();

  // --- Ways out and on

  get hasUnsavedWork() {
    return openEditor === this && (this.isInitializing || this.hasContent);
  }

  /** Asked before the page closes, whatever would close it. */
  mayLeave = async () => {
    if (this.isInitializing) return false;
    await PopupHost.hide();
    if (await goOnWhenSaved(this)) return false;
    return this.confirm(t(this.store.sent ? 'leaveUnclearBill' : 'backEvenNotSave'), t('back'));
  };

  /** Leads on to the goods where the user wants every new sale to start with them. */
  goSelectGoods(force = false) {
    const { type = 'add', data } = this.params;
    if (isDuoNavigatorCapableAtLaunch && force) return this.openGoodsPicker();
    const startsWithGoods =
      LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.SALE_JUMP_PAGE) === 'goods';
    if (startsWithGoods && type === 'add' && !data && this.navigation.isFocused()) {
      this.openGoodsPicker();
    }
  }

  openGoodsPicker = () => {
    this.navigation.navigate('GoodsAddScreenV2', {
      billType: BillType.SALE,
      saleTrackingSource: 'browse',
    });
  };
}
