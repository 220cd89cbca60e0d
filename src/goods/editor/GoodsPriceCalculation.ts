/*
 * Keeps the prices in the goods editor in step with the supplier, the brand or the class they
 * follow from. A MobX reaction watches the query built from the form and starts a calculation when
 * it changes to another complete one, unless the prices are locked. Results come back through
 * `takeOver`, which writes them to the form or, for goods with prices by colour and size, to
 * `stashPrices`. If a brand's calculation fails for a reason other than a business error, the
 * prices are worked out here from the brand's ratios.
 */
import { reaction, runInAction } from 'mobx';
import { Toast } from '../../components/popup/Toast';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import { GoodsApi, type PriceQuery } from '../GoodsApi';
import { derivedPrice } from '../prices/derivedPrice';
import { FollowingPrices, ruleQuery } from '../prices/FollowingPrices';
import { propsOf } from '../props/propsOf';
import type { PriceField, Prices } from './GoodsDetail';
import type { GoodsEditStore } from './GoodsEditStore';
import type { PropertyValue, RowValue } from './goodsProperties';
import { skuPriceKey } from './skuKey';

/**
 * Takes exactly one digit after "stdprice"; `tagPrice` is not among these fields.
 */
const isPriceField = (key: string): key is PriceField => /^(purPrice|stdprice\d)$/.test(key);

/** Prices of goods that follow from others, or from the supplier, the brand or the class. */
export class GoodsPriceCalculation extends FollowingPrices {
  /**
   * Disposer of the running reaction, undefined while nothing is watched.
   */
  private stopFollowing?: () => void;

  constructor(private readonly store: GoodsEditStore) {
    super();
  }

  /** What the prices follow from; nothing while a part of it is missing. */
  private queryOf(purPrice: RowValue): PriceQuery | undefined {
    const value = (key: string) => this.store.getPropertyFormValue(key);
    // A price of 0 counts as missing too: supplier 5 with `purPrice` 0 gives no query.
    const complete = (query: PriceQuery) =>
      Object.values(query).every(Boolean) ? query : undefined;
    // The first enabled way decides, even when its query is incomplete. With the supplier way on
    // and no supplier chosen, the class isn't tried instead.
    if (this.calBySuppEnable) return complete({ suppId: value('orgSuppId'), purPrice });
    if (this.provinceProxyEnable) {
      // The right to `brandId` matters only when the goods aren't being edited.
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

  /**
   * Goods that are only looked at are locked, and so are a chain's existing goods while
   * `autoSyncPrice` is on.
   */
  protected override get isLocked() {
    const { type, isChain, autoSyncPrice } = this.store;
    return type === 'check' || (isChain && type !== 'add' && autoSyncPrice);
  }

  /** From now on the prices follow what is entered. */
  addPriceChangeObs() {
    // Ends a former reaction first, or one change would be calculated twice.
    this.removePriceChangeObs();
    if (this.store.type === 'check') return;
    // Each evaluation builds a new object, so the text is compared and only changed contents
    // count. A reaction skips its first value, which leaves the prices alone at the start. The
    // lock is read in the effect and so isn't tracked: unlocking alone starts no calculation.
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

  /** What follows from a price that is entered for some colours and sizes only. */
  pricesFrom = async (field: PriceField, price: number): Promise<Prices> => {
    // Under a scheme only a `purPrice` leads further, and the given price stands in for the one in
    // the form. Otherwise `ruleQuery` decides. The form isn't touched: the caller gets the prices,
    // or {} where nothing follows.
    const isScheme = this.followsScheme && field === 'purPrice' && !this.provinceProxyEnable;
    const query = isScheme ? this.queryOf(price) : !this.followsScheme && ruleQuery(field, price);
    if (!query) return {};
    const { data } = await GoodsApi.calculatePrices({ jsonParam: query });
    return data ?? {};
  };

  protected override calculate(query: PriceQuery, fromScan = false) {
    super.calculate(query, fromScan);
    // They stand on a page of their own.
    if (this.store.hasSkuPrices) {
      // The hint waits until the calculation has settled, but `calculate` itself doesn't wait for
      // it.
      this.settled().then(() => Toast.show(t('Please note that prices are subject to change')));
    }
  }

  override async dynamicCalPrice(jsonParam: PriceQuery, fromScan = false): Promise<void> {
    try {
      // Without the `await` a rejection would pass by the `catch` below.
      await super.dynamicCalPrice(jsonParam, fromScan);
    } catch (error) {
      // A brand's ratios are known here too.
      if (!('brandId' in jsonParam) || (error as KZError).type === NetErrorType.BusinessError)
        throw error;
      // The failure ends here, so the caller goes on as after a normal calculation.
      const { properties } = this.store;
      this.updatePrice(properties.get('brandId') ?? {}, properties.get('tagPrice'));
    }
  }

  protected override takeOver(key: string, price: number, fromScan: boolean) {
    const { store } = this;
    const { scanOriginalData } = store.handBack;
    const current = store.getPropertyFormValue(key);
    // A price typed in the bill's preview stays while the form still shows it: entered 50 and
    // current 50 returns, current 60 is overwritten. An entry of 0 counts as none.
    if (fromScan && scanOriginalData) {
      const entered = scanOriginalData.customEditItem?.[key] ?? 0;
      if (entered && Number(entered) === Number(current)) return;
    } else if (store.hasSkuPrices && isPriceField(key)) {
      // Each colour is paired with each size, so 2 colours and 3 sizes get 6 entries, and the
      // form's own price stays as it was.
      for (const { codeValue: colorId } of store.colors) {
        for (const { codeValue: sizeId } of store.sizes) {
          store.stashPrices.set(skuPriceKey(key, { colorId, sizeId }), price);
        }
      }
      return;
    }
    // Compared as numbers, so "66" and 66 are equal and nothing is written. An undefined value is
    // always filled, even with 0.
    if (Number(current) !== price || current === undefined) store.setProperty(key, price);
  }

  /** Works the prices out from the ratios of an entry. */
  updatePrice(entry: { props?: string }, base?: PropertyValue) {
    // What is left after taking out the rounding entries is looked up by price field below.
    const { priceIntegerMethod: method, mantissa, ...ratios } = propsOf(entry);
    const price = Number(base?.codeValue);
    if (!stores.commonStore.enableProvinceProxy || !method || this.store.type === 'check') return;
    const { priceScale } = stores.commonStore;
    // One action for all rows, so that reactions see the new prices together and not one by one.
    runInAction(() => {
      for (const { key } of this.store.layout.originalUIDataSource) {
        const ratio = isPriceField(key) && Number(ratios[key]);
        // A missing or zero ratio, or a base that is zero or no number, leaves the present price
        // standing.
        if (!ratio || !price) continue;
        this.store.setProperty(key, derivedPrice(price, { ratio, method, mantissa }, priceScale));
      }
    });
  }
}
