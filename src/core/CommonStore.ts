import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { DictItem } from '../db/tables/DictItem';
import {
  advanceDuoHydrationCommonOwner,
  assertDuoAuthHydrationCurrent,
  type DuoHydrationToken,
  readDuoOwnedAuthCache,
} from '../duo/DuoAuthHydration';
import type { Line } from '../net/LineSwitcher';
import { NetClient } from '../net/NetClient';
import { sdnSvc } from '../net/sdnSvc';
import { customerService } from '../platform/customerService';
import type { Activity } from './Activity';
import { ActivitySvc } from './ActivitySvc';
import { AppStorage } from './AppStorage';
import { CommonSvc, type Currency, type GoodUIConfig, type SpecialGoods } from './CommonSvc';
import { sessionKey } from './loading/lazyLoadRequest';
import { loadInBackground } from './loading/loadAgain';
import { loadForSession } from './loading/loadForSession';
import { NewestAnswer } from './loading/NewestAnswer';
import { NewestRequest } from './loading/NewestRequest';
import { Mall } from './market/Mall';
import { OnlinePay } from './onlinePay/OnlinePay';
import { ParameterSvc } from './parameters/ParameterSvc';
import { type ParameterFields, standardFields } from './parameters/parameters';
import { Features } from './rights/Features';
import { type General, Generals, generalDefaults } from './rights/Generals';
import type { ShopDetailItem } from './ShopDetailItem';
import { StorageKeys } from './StorageKeys';
import { keep } from './saving/keep';
import { stores } from './stores';
import { i18n, isChineseLocale, t } from './texts/i18n';
import { productCode } from './texts/productCode';

declare module './stores' {
  interface Stores {
    commonStore: CommonStore;
  }
}

/** Values by parameter code. A code that the server doesn't know is absent. */
type ParameterMap = Record<string, string | undefined>;

const CURRENT_ACTS = { groupFlag: 1, incDetails: 1, pageSize: 0 };

// Holds until a session or the server's address says otherwise.
NetClient.setCommonParams({ productCode: productCode() });

/** The session and the shop: who works where, with which parameters, rights and switches. */
export class CommonStore implements ParameterFields {
  // Session
  unitId = 0;
  clusterId = 0;
  mobile = '';
  mockToken = '';
  isSaas = false;
  hasIndustry = false;
  screenInit = false;

  // Parameters and rights
  systemParam: ParameterMap = {};
  businessParams: ParameterMap = {};
  tenantParams: ParameterMap = {};
  userParams: ParameterMap = {};
  userBizParams: ParameterMap = {};
  roleParams: ParameterMap = {};
  roleForbidModifyFavorMoney = false;
  features: { id: string }[] = [];
  generals: { colAlias: string; mode: number | string }[] = [];
  isSpecialAccount = standardFields.isSpecialAccount;

  // Shops
  shops: ShopDetailItem[] = [];
  shopsBySN: { id: number }[] = [];
  shopDetail?: ShopDetailItem = undefined;
  shopCardId = 0;
  isChainShop = false;
  private readonly chainReads = new NewestRequest();
  private newestChainRead?: Promise<unknown>;
  useChainScore = false;

  // Money, numbers and limits
  priceScale = standardFields.priceScale;
  moneyUnitData?: Currency = undefined;
  maxCountOfBillCommitDetails = standardFields.maxCountOfBillCommitDetails;
  defaultNameLengthMax = 50;
  salesEndDateCount = 0;
  noticeWarningShow = false;

  // Goods
  specNames = standardFields.specNames;
  noColorItem: Partial<DictItem> = {};
  noSizeItem: Partial<DictItem> = {};
  goodUIConfig: GoodUIConfig = {};
  goodsSelectionMode: 'SKU' | 'SPU' = standardFields.goodsSelectionMode;
  defaultPriceType = standardFields.defaultPriceType;
  enableMultiplePrice = standardFields.enableMultiplePrice;
  enableLastPrice = standardFields.enableLastPrice;
  searchGoodsWithBarcode = standardFields.searchGoodsWithBarcode;
  enableProvinceProxy = standardFields.enableProvinceProxy;
  rofaInvWarningMode = standardFields.rofaInvWarningMode;
  salesPrintSizehead = standardFields.salesPrintSizehead;
  showMallInvNum = standardFields.showMallInvNum;
  specialGoods: SpecialGoods[] = [];
  videoUploadSign = '';

  // Bills
  discountMode = standardFields.discountMode;
  fullReductionModel = standardFields.fullReductionModel;
  minusPreferentialMoney = standardFields.minusPreferentialMoney;
  salesRoundoffMode = standardFields.salesRoundoffMode;
  salesPriceRoundoffMode = standardFields.salesPriceRoundoffMode;
  salesDetailRoundoffMode = standardFields.salesDetailRoundoffMode;
  salesSecondsaleCheck = standardFields.salesSecondsaleCheck;
  salesCheckBackNum = standardFields.salesCheckBackNum;
  salesBackmatSecondsaleAllowinput = standardFields.salesBackmatSecondsaleAllowinput;
  salesBackMatExpireDaysAllowInput = standardFields.salesBackMatExpireDaysAllowInput;
  salesShowHisrecByColorSize = standardFields.salesShowHisrecByColorSize;
  billShowDiscount = standardFields.billShowDiscount;
  enableKPIAverage = standardFields.enableKPIAverage;
  storedPayFirst = standardFields.storedPayFirst;
  invinoutChecknum = standardFields.invinoutChecknum;
  moveSumPrice = standardFields.moveSumPrice;
  autoFillSalesDeliver = standardFields.autoFillSalesDeliver;
  showLogistics = standardFields.showLogistics;
  securityCode = standardFields.securityCode;
  visitorUrl = standardFields.visitorUrl;
  unreached = standardFields.unreached;
  enableElectronTicket = standardFields.enableElectronTicket;
  salesWarningDays = standardFields.salesWarningDays;
  salesVerifyOvershop = standardFields.salesVerifyOvershop;
  salesClientScoreShare = standardFields.salesClientScoreShare;
  clientSearchDiffbyShop = standardFields.clientSearchDiffbyShop;

  // Points, members and marketing
  useScore = standardFields.useScore;
  scoreDeductionRuleStore?: { money: number; score: number } = undefined;
  scoreGenerateStore?: 'sale' | 'recharge' | 'null' = undefined;
  enableFullReduction = standardFields.enableFullReduction;
  currentRFRuleAndSpuId?: Activity = undefined;
  hasConsumeCouponRule = false;
  hasConsumeRatioCouponRule = false;
  hasRechargeCouponRule = false;
  vipColors: [color: string, darkColor: string][] = [];
  vipCardLimitFree = standardFields.vipCardLimitFree;

  // Online payment, the mall and the app market
  onlinePay = new OnlinePay();
  mall = new Mall();
  scanStorageOrderEnableToPay = standardFields.scanStorageOrderEnableToPay;
  canOpenMall = standardFields.canOpenMall;
  mallNewPriceMode = standardFields.mallNewPriceMode;
  displayAppMarket = standardFields.displayAppMarket;

  // Printing, codes and servers
  usingPzcode = 0;
  pzCodeTemplateId = 0;
  /** Whether the shop's server keeps templates that the shop makes itself. */
  makesGoodsCodeTemplates = false;
  showPzcode = standardFields.showPzcode;
  enablePCPrint = standardFields.enablePCPrint;
  printerPrefixMap: Record<string, string> = {};
  scanQrCodeAnalyzeStrategy: unknown[] = [];
  hotSearch: unknown[] = [];
  attendanceVersion = 'h5';
  cloudDeviceNetConfigModelsRaw = '';
  thirdPartyServerUrl: { printerUrl?: string } = {};
  docURL = '';
  docCenterURL = '';
  scrollsToTopDisableVersion = '';
  showClawBind = false;
  ETMiniProgramGhID = '';
  unreadCustomerServiceMessageCount = 0;
  enableAuthWithoutMobile = standardFields.enableAuthWithoutMobile;
  enableShowSearchHistory = true;

  constructor() {
    makeAutoObservable(this, {
      shops: observableRef,
      shopsBySN: observableRef,
      shopDetail: observableRef,
      onlinePay: observableRef,
      mall: observableRef,
      features: observableRef,
      generals: observableRef,
      hasPermission: false,
      hasGeneralPermission: false,
    });
  }

  // --- Who and where ---------------------------------------------------------------------------

  get shopId(): number {
    return stores.userStore?.user?.shopId ?? 0;
  }

  get userId(): number {
    return stores.userStore?.user?.userId ?? 0;
  }

  /** Restores the lines and the unit of the last start; rejects when none are stored. */
  async initialSetup(owner: DuoHydrationToken | null = null) {
    const read = async <Kept>(key: string) => {
      const value = await readDuoOwnedAuthCache<Kept>(AppStorage, { key });
      assertDuoAuthHydrationCurrent(owner, stores);
      return value;
    };
    const urls = await read<string | Line[]>('BASEURL');
    if (!urls.length) return Promise.reject();
    const unitId = await read<number>('UNITID');
    if (!unitId) return Promise.reject();
    const clusterId = await AppStorage.load<number>({ key: 'CLUSTERID' }).catch(() => 0);
    // The product code goes with the session check, which comes next.
    const isSaas = await AppStorage.load({ key: StorageKeys.PRO_IS_SAAS }).catch(() => false);
    assertDuoAuthHydrationCurrent(owner, stores);
    this.setBaseUrl(typeof urls === 'string' ? [sdnSvc.formatGroupUrl(urls)] : urls, clusterId);
    this.setUnitId(unitId);
    this.setIsSaas(Boolean(isSaas));
    advanceDuoHydrationCommonOwner(owner, stores, unitId);
  }

  setBaseUrl(urls: Line[], clusterId?: number) {
    sdnSvc.setLinesByCode(urls, 'base');
    keep('BASEURL', urls);
    this.setClusterId(clusterId);
  }

  setUnitId(unitId: number) {
    this.unitId = unitId;
    keep('UNITID', unitId);
  }

  setClusterId(clusterId = 0) {
    this.clusterId = clusterId || 0;
    keep('CLUSTERID', this.clusterId);
  }

  setMobile(mobile: string) {
    this.mobile = mobile;
  }

  setMockToken(token: string) {
    this.mockToken = token;
  }

  setIsSaas(isSaas: boolean) {
    this.isSaas = isSaas;
    keep(StorageKeys.PRO_IS_SAAS, isSaas);
    NetClient.setCommonParams({ productCode: productCode(isSaas) });
  }

  /** "款式|杯型": how the unit calls the two dimensions of its goods. */
  setSpecName(text = '') {
    this.specNames = text;
  }

  /** Forgets the former user and shop. What holds for the whole device stays. */
  endSession() {
    const { unitId, isSaas, mobile, mockToken, screenInit, docURL, docCenterURL } = this;
    const kept = { unitId, isSaas, mobile, mockToken, screenInit, docURL, docCenterURL };
    Object.assign(this, new CommonStore(), kept);
  }

  // --- Rights ----------------------------------------------------------------------------------

  private get featureIds() {
    return new Set(this.features.map(({ id }) => id));
  }

  private get visibleGenerals() {
    return new Set(
      Object.values(Generals).filter((general) => {
        const rows = this.generals.filter(({ colAlias }) => colAlias === general);
        // One of several positions is enough.
        return rows.length ? rows.some(({ mode }) => Number(mode) === 1) : generalDefaults[general];
      }),
    );
  }

  hasPermission(feature: string) {
    return stores.userStore.isBoss() || this.featureIds.has(feature);
  }

  hasGeneralPermission(general: string) {
    return stores.userStore.isBoss() || this.visibleGenerals.has(general as General);
  }

  // --- What follows from other values ----------------------------------------------------------

  get isClothesIndustry() {
    const industry = stores.userStore?.user?.extProps?.commonIndustry;
    return !industry || industry === 1;
  }

  /** No more pieces may go out than the shop has. */
  get checksStock() {
    return this.invinoutChecknum;
  }

  /** The number of the price at which the shop sells, unless a bill has another one. */
  get sellingPriceType() {
    return (this.enableMultiplePrice && Number(this.defaultPriceType)) || 1;
  }

  /** That at which its shops pass goods on; 0 is what they cost. */
  get transferPriceType() {
    const type = Number(this.moveSumPrice) || 0;
    return this.enableMultiplePrice ? type : Math.min(type, 1);
  }

  /** The discount is a matter of the goods, not of who buys them. */
  get discountsByGoods() {
    return this.discountMode === '2';
  }

  /** What customers have recharged pays none of their debts by itself. */
  get keepsDebtApart() {
    return this.systemParam.rofa_enable_verification === '1';
  }

  /** Customers may owe a part of what they buy, or leave money with the shop. */
  get keepsBalances() {
    return this.businessParams.sales_bill_allow_balance === '1';
  }

  get hasTimesCards() {
    return this.businessParams.rofa_times_card_enabled === '1';
  }

  get spec1() {
    return specName(this.specNames, 0);
  }

  get spec2() {
    return specName(this.specNames, 1);
  }

  get enableCheckMultiShopBill() {
    return this.hasPermission(Features.other.checkMultiShopBill);
  }

  get salesDiffClientByinvid() {
    return this.clientSearchDiffbyShop;
  }

  get suppSearchDiffByShop() {
    const separated = this.businessParams.supp_search_diffby_shop;
    if (!separated || separated === '0') return this.salesDiffClientByinvid;
    return separated === '1';
  }

  get curMoneyUnit() {
    const { unit = '元', abbr = 'CNY' } = this.moneyUnitData ?? {};
    if (isChineseLocale() || i18n.locale === 'ja') return unit;
    // Not every server has it in the reader's language.
    return ` ${/\p{Script=Han}/u.test(unit) ? abbr : unit}`;
  }

  /** WeChat and the lunar calendar are for who uses them. */
  get isChinese() {
    return isChineseLocale() || (this.moneyUnitData?.abbr ?? 'CNY') === 'CNY';
  }

  get curMoneySymbol() {
    return this.moneyUnitData?.symbol ?? '¥';
  }

  get scanPayClosed() {
    return Boolean(this.unreached.bank) || this.tenantParams.rofa_close_scan_pay === '1';
  }

  get scoreDeductionRule() {
    return this.scoreDeductionRuleStore;
  }

  get scoreGenerateRule() {
    return this.scoreGenerateStore;
  }

  // --- Loaders ---------------------------------------------------------------------------------

  loadPriceUnit() {
    const key = currencyKey();
    return loadForSession(CommonSvc.currency(), ({ code, data }) => {
      if (code !== 0) return;
      this.moneyUnitData = data;
      keep(key, data);
    });
  }

  /** What was known last, until the server says more. */
  async restoreLastKnown() {
    const currency = AppStorage.load<Currency>({ key: currencyKey() }).catch(() => undefined);
    await Promise.all([
      this.onlinePay.restore(),
      loadForSession(currency, (known) => {
        this.moneyUnitData ??= known;
      }),
    ]);
    // Whoever is here for the first time sees no other shop's currency before his own.
    if (!this.moneyUnitData) await this.loadPriceUnit().catch(() => undefined);
  }

  /** Every activity that runs now. */
  async getActiveActs(): Promise<Activity[]> {
    const params = { pageNo: 0, jsonParam: CURRENT_ACTS };
    const answers = await Promise.all([
      ActivitySvc.fullReductions(params),
      ActivitySvc.fullCountPrices(params),
      ActivitySvc.fullExempts(params),
      ActivitySvc.commonActivities(params),
      ActivitySvc.timeLimitDiscounts(params),
    ]);
    return answers.flatMap(({ data }) => data?.rows ?? []);
  }

  async getFullReductionRuleAndSpuId() {
    if (!this.enableFullReduction) return;
    const request = ActivitySvc.fullReductions({ jsonParam: CURRENT_ACTS });
    const { data } = await loadForSession(request, (answer) => {
      this.currentRFRuleAndSpuId = answer.data?.rows?.[0];
    });
    return data?.rows?.[0];
  }

  async fetchGoodsCodeSetting() {
    const response = await loadForSession(CommonSvc.printCode(), ({ code, data }) => {
      if (code !== 0) return;
      this.usingPzcode = data?.usingPzcode || 0;
      this.pzCodeTemplateId = data?.templateId || 0;
      this.makesGoodsCodeTemplates = Boolean(data?.makesTemplates);
    });
    if (response.code !== 0) throw new Error(response.msg);
    return response;
  }

  loadGoodsDefaultNameLengthMax() {
    const request = ParameterSvc.ofTenant({
      ownerId: stores.userStore.user?.tenantId ?? '',
      codes: 'rofa_spu_name_length',
    });
    return loadForSession(request, ({ code, data }) => {
      const length = data?.rofa_spu_name_length;
      if (code === 0 && length) this.defaultNameLengthMax = Number(length) || 20;
    });
  }

  async fetchChainShopUseChainScore() {
    await loadForSession(CommonSvc.usesChainScore(), ({ data }) => {
      this.useChainScore = Boolean(data?.val);
    });
  }

  async loadScoreGenerateRules() {
    await pointsReads.apply(CommonSvc.scoreRules(), ({ data }) => {
      const isOn = (rule: number) => Boolean(data?.[rule]?.flag && data[rule].scoreFlag);
      if (isOn(21)) this.scoreGenerateStore = 'sale';
      else this.scoreGenerateStore = isOn(23) ? 'recharge' : 'null';
      const { money, score } = data?.[22] ?? {};
      if (money && score) this.scoreDeductionRuleStore = { money, score };
    });
  }

  async getShopCardId() {
    const { data } = await loadForSession(CommonSvc.shopCard(), (answer) => {
      this.shopCardId = answer.data?.val || 0;
    });
    return data?.val || 0;
  }

  /** Whoever asks has the newest answer then, also where somebody else has asked meanwhile. */
  async fetchIsChainShop() {
    const read = loadInBackground(readIsChainShop);
    this.newestChainRead = read;
    await read;
    await this.newestChainRead;
  }

  readIsChainShop() {
    return this.chainReads.apply(CommonSvc.isChainShop(), ({ data }) => {
      this.isChainShop = Boolean(data?.val);
    });
  }

  /** Which plans give coupons by themselves. */
  findActOpenRecords() {
    return planReads.apply(CommonSvc.couponPlans(), ({ data }) => {
      this.hasConsumeCouponRule = Boolean(data?.billedCoupsPlan);
      this.hasConsumeRatioCouponRule = Boolean(data?.billRatioCoupPlan);
      this.hasRechargeCouponRule = Boolean(data?.rechargeCoupsPlan);
    });
  }

  /** Each sale asks for them, and goes on without an answer. */
  renewCouponPlans() {
    return loadInBackground(readCouponPlans);
  }

  loadGoodUIConfig() {
    return loadForSession(CommonSvc.goodUIConfig(), ({ data }) => {
      this.goodUIConfig = data ?? {};
    });
  }

  async loadETMiniProgramGhID() {
    if (this.ETMiniProgramGhID) return this.ETMiniProgramGhID;
    const request = ParameterSvc.ofSystem('et_mini_program_gh_id');
    const { data } = await loadForSession(request, (answer) => {
      this.ETMiniProgramGhID = answer.data?.et_mini_program_gh_id ?? '';
    });
    return data?.et_mini_program_gh_id ?? '';
  }

  registerCustomerServiceMessageChangedHandler() {
    customerService.onUnreadCountChange((count) => {
      runInAction(() => {
        this.unreadCustomerServiceMessageCount = count;
      });
    });
  }

  /** The uniform colour and size, which goods without these dimensions have. */
  async getNoSizeColorItem() {
    const { GoodsSvc } = await import('../db/GoodsSvc');
    const items = Promise.all([GoodsSvc.getNoColorItem(), GoodsSvc.getNoSizeItem()]);
    await loadForSession(items, ([color, size]) => {
      this.noColorItem = color;
      this.noSizeItem = size;
    });
  }
}

function specName(names: string, index: 0 | 1) {
  const standard = index ? t('size') : t('color');
  const name = names.includes('|') ? names.split('|')[index] : standard;
  return { name, isDefault: name === standard };
}

// The same function each time: what fails often is asked for again once. As a field, `endSession` would replace it
// by that of another store.
const readIsChainShop = () => stores.commonStore.readIsChainShop();
const readCouponPlans = () => stores.commonStore.findActOpenRecords();

// Nor does a new store know what the former one has asked.
const planReads = new NewestAnswer();
const pointsReads = new NewestAnswer();

const currencyKey = () => sessionKey('PriceUnit', stores.userStore.user);
