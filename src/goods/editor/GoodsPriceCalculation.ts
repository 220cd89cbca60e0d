import { reaction, runInAction } from 'mobx';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { SystemParamKeys } from '../../core/parameters/SystemParamKeys';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { GoodsApi, type PriceQuery } from '../GoodsApi';
import { derivedPrice } from '../prices/derivedPrice';
import type { PriceTypeProps, StoredRule } from '../prices/rules/storedRule';
import { propsOf } from '../props/propsOf';
import type { PriceField, Prices } from './GoodsDetail';
import type { GoodsEditStore } from './GoodsEditStore';
import type { PropertyValue, RowValue } from './goodsProperties';
import { skuPriceKey } from './skuKey';

const isPriceField = (key: string): key is PriceField => /^(purPrice|stdprice\d)$/.test(key);

/** Prices that follow from others: the server works them out, by the supplier, the brand or the class. */
export class GoodsPriceCalculation {
  /** Of one question the newest answer counts. */
  private readonly requests = new Map<string, NewestRequest>();
  /** Which question, or whose typing, set a price last: an earlier one leaves it alone. */
  private readonly setIn = new Map<string, number>();
  private turns = 0;
  private running: Promise<unknown> = Promise.resolve();
  private stopFollowing?: () => void;

  constructor(private readonly store: GoodsEditStore) {}

  get calBySuppEnable() {
    return stores.commonStore.systemParam[SystemParamKeys.init_price_from_supp_purprice] === '1';
  }

  get provinceProxyEnable() {
    return stores.commonStore.enableProvinceProxy;
  }

  get calByClassEnable() {
    const { systemParam } = stores.commonStore;
    return systemParam[SystemParamKeys.init_price_from_spu_class_price_rule] === '1';
  }

  /** What the prices follow from; nothing while a part of it is missing. */
  private queryOf(purPrice: RowValue): PriceQuery | undefined {
    const value = (key: string) => this.store.getPropertyFormValue(key);
    const complete = (query: PriceQuery) =>
      Object.values(query).every(Boolean) ? query : undefined;
    if (this.calBySuppEnable) return complete({ suppId: value('orgSuppId'), purPrice });
    if (this.provinceProxyEnable) {
      const isAllowed = this.store.type === 'edit' || PermissionSvc.filterHandler('brandId');
      const query = { brandId: value('brandId'), tagPrice: value('tagPrice') };
      return isAllowed ? complete(query) : undefined;
    }
    if (this.calByClassEnable) return complete({ classId: value('classId'), purPrice });
    return undefined;
  }

  private get query() {
    return this.queryOf(this.store.getPropertyFormValue('purPrice'));
  }

  private get followsScheme() {
    return this.calBySuppEnable || this.provinceProxyEnable || this.calByClassEnable;
  }

  private get isLocked() {
    const { type, isChain, autoSyncPrice } = this.store;
    return type === 'check' || (isChain && type !== 'add' && autoSyncPrice);
  }

  /** From now on the prices follow what is entered. */
  addPriceChangeObs() {
    this.removePriceChangeObs();
    if (this.store.type === 'check') return;
    this.stopFollowing = reaction(
      () => JSON.stringify(this.query),
      (query) => {
        if (query && !this.isLocked) this.calculate(JSON.parse(query));
      },
    );
  }

  removePriceChangeObs() {
    this.stopFollowing?.();
    this.stopFollowing = undefined;
  }

  /** The first price and the purchase price have others that follow from them by their own rules. */
  commonCalPrice(key: string, value?: number, fromScan = false) {
    if (this.followsScheme || this.isLocked) return;
    const query = ruleQuery(key, value);
    if (query) this.calculate(query, fromScan);
  }

  /** What follows from a price that is entered for some colours and sizes only. */
  pricesFrom = async (field: PriceField, price: number): Promise<Prices> => {
    const isScheme = this.followsScheme && field === 'purPrice' && !this.provinceProxyEnable;
    const query = isScheme ? this.queryOf(price) : !this.followsScheme && ruleQuery(field, price);
    if (!query) return {};
    const { data } = await GoodsApi.calculatePrices({ jsonParam: query });
    return data ?? {};
  };

  /** A save waits until the prices that it sends are there. */
  settled() {
    return this.running;
  }

  /** What is being worked out meanwhile comes too late for it. */
  noteTyped(key: string) {
    this.turns += 1;
    this.setIn.set(key, this.turns);
  }

  private calculate(query: PriceQuery, fromScan = false) {
    const asked = this.dynamicCalPrice(query, fromScan).catch(showError);
    this.running = Promise.all([this.running, asked]);
    // They stand on a page of their own.
    if (this.store.hasSkuPrices) {
      this.running.then(() => Toast.show(t('Please note that prices are subject to change'), 2));
    }
  }

  async dynamicCalPrice(jsonParam: PriceQuery, fromScan = false): Promise<void> {
    const question = Object.keys(jsonParam).join();
    const newest = this.requests.get(question) ?? new NewestRequest();
    this.requests.set(question, newest);
    this.turns += 1;
    const turn = this.turns;
    try {
      await newest.apply(GoodsApi.calculatePrices({ jsonParam }), ({ data }) => {
        for (const [key, price] of Object.entries(data ?? {})) {
          if ((this.setIn.get(key) ?? 0) > turn) continue;
          this.setIn.set(key, turn);
          this.takeOver(key, Number(price), fromScan);
        }
      });
    } catch (error) {
      // A brand's ratios are known here too.
      if (!('brandId' in jsonParam) || (error as KZError).type === NetErrorType.BusinessError)
        throw error;
      const { properties } = this.store;
      this.updatePrice(properties.get('brandId') ?? {}, properties.get('tagPrice'));
    }
  }

  private takeOver(key: string, price: number, fromScan: boolean) {
    const { store } = this;
    const { scanOriginalData } = store.handBack;
    const current = store.getPropertyFormValue(key);
    if (fromScan && scanOriginalData) {
      const entered = scanOriginalData.customEditItem?.[key] ?? 0;
      if (entered && Number(entered) === Number(current)) return;
    } else if (store.hasSkuPrices && isPriceField(key)) {
      for (const { codeValue: colorId } of store.colors) {
        for (const { codeValue: sizeId } of store.sizes) {
          store.stashPrices.set(skuPriceKey(key, { colorId, sizeId }), price);
        }
      }
      return;
    }
    if (Number(current) !== price || current === undefined) store.setProperty(key, price);
  }

  /** Works the prices out from the ratios of an entry. */
  updatePrice(entry: { props?: string }, base?: PropertyValue) {
    const { priceIntegerMethod: method, mantissa, ...ratios } = propsOf(entry);
    const price = Number(base?.codeValue);
    if (!stores.commonStore.enableProvinceProxy || !method || this.store.type === 'check') return;
    const { priceScale } = stores.commonStore;
    runInAction(() => {
      for (const { key } of this.store.layout.originalUIDataSource) {
        const ratio = isPriceField(key) && Number(ratios[key]);
        if (!ratio || !price) continue;
        this.store.setProperty(key, derivedPrice(price, { ratio, method, mantissa }, priceScale));
      }
    });
  }
}

/** The purchase price and the first one have others that follow from them by their own rules. */
function ruleQuery(key: string, value?: number): PriceQuery | undefined {
  const isSource = key === 'purPrice' || key === 'stdprice1';
  const sources = key === 'purPrice' ? ['0'] : ['0', '1'];
  return isSource && value && hasTypeFrom(sources) ? { [key]: value } : undefined;
}

/** Whether some price type follows from one of these: "0" is the purchase price, "1" the first one. */
function hasTypeFrom(sources: string[]) {
  const isFrom = ({ srcPriceType }: StoredRule) => sources.includes(String(srcPriceType || 0));
  return stores.priceTypeStore.priceList.some((priceType) => {
    const props = propsOf<PriceTypeProps>(priceType);
    if (!Object.keys(props).length) return false;
    const rules = Array.isArray(props.shopRules) ? props.shopRules : [];
    return rules.length ? rules.some(isFrom) : isFrom(props);
  });
}
