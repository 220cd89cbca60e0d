import { compareShallow, reaction, runInAction } from 'mobx';
import { Dimensions } from 'react-native';
import { AppAlert } from '../../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../../components/popup/asyncConfirmAlert';
import { mentionError } from '../../../components/popup/mentionError';
import { showError } from '../../../components/popup/showError';
import { withLoading } from '../../../components/popup/withLoading';
import { onMoneyMoved } from '../../../core/events/onMoneyMoved';
import { BusinessParamKeys } from '../../../core/parameters/BusinessParamKeys';
import { LocalEventKeys, LocalSettings } from '../../../core/parameters/LocalSettings';
import { mayUsePriceType } from '../../../core/rights/mayUsePriceType';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { AppLogger } from '../../../core/usage/AppLogger';
import { customerProviderLookup } from '../../../customer/customerProviderLookup';
import type { GoodsItem } from '../../../db/GoodsItem';
import { isDuoNavigatorCapableAtLaunch } from '../../../duo/isDuoNavigatorCapableAtLaunch';
import { duoDisplayOf } from '../../../duo/useDuoDisplay';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { KZError } from '../../../net/KZError';
import { NetErrorType } from '../../../net/NetErrorType';
import { StaffSelectStore } from '../../../staff/picker/StaffSelectStore';
import { BillType } from '../../BillType';
import { BillEditorSession } from '../../editor/BillEditorSession';
import { type BillDraft, logDraftError } from '../../editor/billDraft';
import type { LoadedBill } from '../../editor/LoadedBill';
import type { SettledBills } from '../../editor/SettledBills';
import { goodsKeyOf } from '../../editor/styleMap';
import { EntryQueue } from '../../grid/EntryQueue';
import { prefetchForOnlinePay } from '../../payment/prefetchForOnlinePay';
import type { SaleEditorStore } from '../SaleEditorStore';
import { addScannedPiece } from './addScannedPiece';
import { afterPause } from './afterPause';
import { setDate } from './changeBusinessDate';
import { onCheckCustomerEnableHandler, takeScannedCard } from './chooseCustomer';
import { watchStock } from './missingStock';
import { OfferReading } from './OfferReading';
import type { SaleEditor, SaleEditorParams } from './SaleEditor';
import { startSaleTracking } from './startSaleTracking';
import { TermsWatch } from './TermsWatch';
import { tellPriceChanges } from './tellPriceChanges';
import { priceTypeTitle } from './usablePriceTypes';
import { watchSuspendedBills } from './watchSuspendedBills';

const PAY_SHEET_FROM = 1024;
/** On a slow line goods are scanned before the offers are there. */
const OFFERS_WAIT_MS = 1000;

/** The editor of a sale or sale order: with promotions, price types, and what the server works out. */
export class SaleEditorSession
  extends BillEditorSession<SaleEditorStore, SaleEditorParams>
  implements SaleEditor
{
  readonly staffStore = new StaffSelectStore();
  readonly lineEntries = new EntryQueue();
  private readonly offers = new OfferReading(() => !this.isClosed);
  private readonly terms = new TermsWatch(this);

  constructor(
    navigation: ScreenProps['navigation'],
    route: ScreenProps<SaleEditorParams | undefined>['route'],
  ) {
    super(stores.saleEditorStore, navigation, route);
  }

  protected override begin() {
    this.followParams();
    prefetchForOnlinePay();
    // Another till may have changed the rules that give coupons.
    stores.commonStore.renewCouponPlans();
    if (isDuoNavigatorCapableAtLaunch) {
      import('../../paying/sheet/SaleBillPayScreen').catch(() => undefined);
    }
    this.cleanups.push(this.watchCalculation(), this.terms.start(), watchStock(this.store));
    this.cleanups.push(onMoneyMoved(this.followMoney));
    if (!this.mayBegin()) return false;
    this.cleanups.push(this.watchRight());
    if (stores.commonStore.businessParams[BusinessParamKeys.rofa_sales_pend_bill_notify] === '1') {
      this.cleanups.push(watchSuspendedBills(this));
    }
    return true;
  }

  /** The customer may pay or fetch something beside the sale. What this one moves itself counts for the next. */
  private followMoney = () => {
    const { customer, buyer, sent } = this.store;
    if (customer && !sent) buyer.renewBalance(customer.id);
  };

  /** Every sale begins at the shop's usual price. Who may not sell at it is told so, and leaves. */
  private mayBegin() {
    const { sellingPriceType } = stores.commonStore;
    if (mayUsePriceType(sellingPriceType)) return true;
    const leave = () => {
      this.store.reset();
      this.navigation.goBack();
    };
    this.removeSmartScanObs();
    const message = t('noRightForBill', { name: priceTypeTitle(sellingPriceType) });
    AppAlert.alert(t('reminder'), message, [{ text: t('confirm'), onPress: leave }]);
    return false;
  }

  /** The shop may change that price while the page waits for its next sale. One that has begun is finished. */
  private watchRight() {
    const { store, navigation } = this;
    return reaction(
      () => mayUsePriceType(stores.commonStore.sellingPriceType),
      () => {
        const waits = store.isEmpty && !store.isFilling && !store.sent && navigation.isFocused();
        // Without a user there are no rights either.
        if (waits && this.isSameSession()) this.mayBegin();
      },
    );
  }

  protected override setDate(date: string) {
    return setDate(this, date);
  }

  /** Offers end overnight, and others begin: nobody pays another sum than the one that he was told. */
  override async isDateMeant() {
    const { store } = this;
    const { date, billPageTotalMoney: former } = store;
    if (!(await super.isDateMeant())) return false;
    if (store.date === date) return true;
    await withLoading(() => store.promotions.settle()).catch(showError);
    const money = store.billPageTotalMoney;
    if (money === former) return this.hasOffers();
    AppAlert.alert(t('sumOfToday', { former: moneyText(former), money: moneyText(money) }));
    return false;
  }

  protected override followParams() {
    runInAction(() => {
      this.store.isOrder = Boolean(this.params.isOrder);
    });
  }

  protected override isSameKind({ isOrder = false }: SaleEditorParams) {
    return isOrder === this.store.isOrder;
  }

  /** Goods that came back with their sale would be paid for once more. Others that are taken for them go along there. */
  protected override async isDoneElsewhere({ data }: SaleEditorParams) {
    const { store } = this;
    const { lastSale, isFilling, sent, totalNum, type } = store;
    if (!lastSale.followed || isFilling || sent) return false;
    await lastSale.leaveTo(data?.details);
    const isExchanged = lastSale.opened && type === 'add' && store.totalNum !== totalNum;
    if (!isExchanged || !data?.main.isFromCopy) return store.isEmpty;
    // What comes back has found its sale.
    lastSale.reset();
    const { main, details = [], draftNotes } = store.asAnother;
    const { compId, compName } = store.customer ? main : data.main;
    Object.assign(data, {
      main: { ...main, ...data.main, compId, compName },
      details: [...data.details, ...details],
      draftNotes,
    });
    return true;
  }

  /** The customer was told a sum with her coupons, which don't wait. */
  protected override async suspend() {
    const hasCoupons = this.store.promotions.usedCoups.length > 0;
    const isSuspended = await super.suspend();
    if (isSuspended && hasCoupons) AppAlert.alert(t('openBillSuspendedCoupons'));
    return isSuspended;
  }

  // --- Loading the bill

  /** Another sale may be begun on an open page. */
  override async setup() {
    if (this.mayBegin()) await super.setup();
  }

  /** Prepares the bill with the shop's defaults and the promotions of today. */
  protected override async prepare() {
    const { store, params } = this;
    store.setDefaultPriceType();
    store.resetDate();
    store.setDefaultDiscount();
    const pause = new Promise((resolve) => setTimeout(resolve, OFFERS_WAIT_MS));
    await withLoading(() => Promise.race([this.readOffers(params.type !== 'edit'), pause]));
  }

  readOffers(isNew = true) {
    const { store } = this;
    return this.offers.begin([
      () => store.promotions.load('fullReduction'),
      () => store.promotions.load('countLimit'),
      () => store.promotions.load('buyXFreeY'),
      () => store.promotions.load('common'),
      () => store.vouchers.loadPlatforms(),
      ...(isNew ? [() => store.promotions.load('timeLimit')] : []),
    ]);
  }

  /** A saved bill and a draft say which offers they leave out. */
  protected override async beforeContent() {
    await withLoading(() => this.offers.settled);
  }

  /** Asked before the payment: without its offers a sale may cost too much. */
  async hasOffers() {
    const { store } = this;
    const { promotions, billPageTotalMoney: former } = store;
    const { acts, couponKeys } = promotions;
    await this.terms.settle();
    const areKnown = async () =>
      (await this.offers.isComplete()) &&
      (await promotions.areKnown()) &&
      store.formerDeals.areKnown;
    const isKnown = await withLoading(areKnown);
    await withLoading(() => promotions.settle()).catch(() => undefined);
    const areOthers =
      acts !== promotions.acts || couponKeys.length !== promotions.couponKeys.length;
    if (areOthers) this.tellNewSum(former, store.billPageTotalMoney);
    return (
      isKnown ||
      asyncConfirmAlert({
        message: t('offersUnread'),
        confirmBtnTxt: t('continue'),
        showCancelBtn: true,
      })
    );
  }

  protected override async startNewBill() {
    const { custId } = this.params;
    if (!custId) return;
    const customer = await customerProviderLookup.fetchCustomerItem(custId);
    await this.store.buyer.choose(customer, undefined, onCheckCustomerEnableHandler);
  }

  protected override loaded() {
    const { saleTrackingMode: mode, saleTrackingEntry: entry } = this.params;
    startSaleTracking(this.store, { mode, entry });
  }

  protected override async tellChanges(draft?: BillDraft) {
    const { store } = this;
    const taken = this.params.data;
    const isTold = await tellPriceChanges(store);
    const [former, left = former] = [taken, draft?.formCacheData].map(
      (bill) => bill && Math.abs(Number(bill.main.totalMoney)),
    );
    if (isTold || store.type !== 'pending' || store.sent || !taken || !former) return isTold;
    // It was taken up before, and changed.
    if (left !== former) return false;
    // Its offers may have ended since it was suspended.
    if (!(await this.offers.isComplete())) return false;
    await store.promotions.match();
    const isKnown = (await store.promotions.areKnown()) && this.isStill(taken);
    return isKnown && this.tellNewSum(former, store.totalMoney);
  }

  /** On a slow line somebody may have changed the bill before it could be compared. */
  private isStill({ main, details = [] }: LoadedBill) {
    const { customer, detailItems, giftDetails } = this.store;
    const lines = [...detailItems, ...giftDetails.values()];
    const goods = lines.map(({ goodsItem, num }) => [goodsItem.key, num].join());
    const former = details.map((line) => [goodsKeyOf(line), Number(line.num)].join());
    const isSameCustomer = Number(customer?.id ?? 0) === Number(main.compId ?? 0);
    return isSameCustomer && goods.sort().join() === former.sort().join();
  }

  private tellNewSum(former: number, money: number) {
    if (money === former) return false;
    AppAlert.alert(t('sumByNewOffers', { former: moneyText(former), money: moneyText(money) }));
    return true;
  }

  protected override opened(isPicking: boolean) {
    const { settles, ...params } = this.params;
    // Once only: whatever opens the page anew is for another bill.
    this.params = params;
    const { customer, sent } = this.store;
    if (settles && customer && !sent && !this.hasGoods) return this.settle(settles);
    if (isPicking) this.openGoodsPicker();
    else this.goSelectGoods();
  }

  private get hasGoods() {
    return this.store.details.size + this.store.giftDetails.size > 0;
  }

  /** Goes on to the payment at once, and back to where it was asked for if nobody pays. */
  private settle(settles: SettledBills) {
    const { store, navigation } = this;
    const { hashkey } = store;
    runInAction(() => {
      store.verifySaleInfo = settles;
    });
    const stop = navigation.addListener('focus', () => {
      stop();
      if (store.hashkey !== hashkey || this.hasGoods || store.sent) return;
      store.dropDraft().catch(logDraftError);
      store.reset();
      navigation.goBack();
    });
    this.cleanups.push(stop);
    return this.openPayment();
  }

  override billAgainHandler = async () => {
    const { store } = this;
    // Something else was saved above a sale that isn't finished.
    if (this.hasContent || !this.mayBegin()) return;
    store.setDefaultPriceType();
    store.setDefaultDiscount();
    store.resetDate();
    startSaleTracking(store);
    await this.readOffers();
  };

  /** Where the window has room beside the bill, it is paid over it, with number keys. */
  protected override get paymentScreen() {
    const { width } = Dimensions.get('window');
    const hasRoom = duoDisplayOf(width).isInner && width >= PAY_SHEET_FROM;
    return hasRoom && !this.store.isOrder ? 'SaleBillPayScreen' : super.paymentScreen;
  }

  openSuspendedBills(custId: number) {
    this.navigation.navigate('BillPendingScreen', { billType: BillType.SALE, custId });
  }

  // --- What the server works out

  private watchCalculation() {
    const { store } = this;
    const calculation = afterPause(() => {
      const { promotions } = store;
      const { usedCoups } = promotions;
      const news = promotions.calculate().then(() => this.terms.follow());
      news.catch((error: KZError) => {
        AppLogger.logDefault(error.message);
        const isRefused = error.type === NetErrorType.BusinessError && usedCoups.length > 0;
        if (!isRefused || promotions.usedCoups !== usedCoups || store.sent) return;
        promotions.dropRefused();
        mentionError(error);
      });
      store.formerDeals.loadGoodsRepFlags();
    });
    const stop = reaction(
      () => {
        const { totalMoney, totalNum, date, promotions, customer, prices } = store;
        const { matchActs, usedCoups } = promotions;
        const { listMoney } = prices;
        return [totalMoney, totalNum, listMoney, date, matchActs, usedCoups, customer?.id];
      },
      calculation.ask,
      { equals: compareShallow },
    );
    return () => {
      stop();
      calculation.cancel();
    };
  }

  // --- Goods

  protected override async addScanned(goodsItem: GoodsItem) {
    await addScannedPiece(this.store, goodsItem, 'add', 'scanner');
    this.store.promotions.matchSoon();
  }

  protected override takeOtherCode(code: string) {
    return takeScannedCard(this.store, code);
  }

  protected override get startsWithGoods() {
    return LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.SALE_JUMP_PAGE) === 'goods';
  }

  /** Leads on to the goods where the user wants every new sale to start with them. */
  goSelectGoods(force = false) {
    const { type = 'add', data } = this.params;
    if (isDuoNavigatorCapableAtLaunch && force) return this.openGoodsPicker();
    if (this.startsWithGoods && type === 'add' && !data && this.navigation.isFocused()) {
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
