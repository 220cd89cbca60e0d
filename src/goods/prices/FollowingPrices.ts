import { showError } from '../../components/popup/showError';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { SystemParamKeys } from '../../core/parameters/SystemParamKeys';
import { stores } from '../../core/stores';
import { GoodsApi, type PriceQuery } from '../GoodsApi';
import { propsOf } from '../props/propsOf';
import type { PriceTypeProps, StoredRule } from './rules/storedRule';

/** Prices that follow from typed ones, as the server works them out. What is typed meanwhile stays. */
export abstract class FollowingPrices {
  /** Of one question the newest answer counts. */
  private readonly requests = new Map<string, NewestRequest>();
  /** Which question, or whose typing, set a price last: an earlier one leaves it alone. */
  private readonly setIn = new Map<string, number>();
  private turns = 0;
  private running: Promise<unknown> = Promise.resolve();

  protected abstract takeOver(key: string, price: number, fromScan: boolean): void;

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

  protected get followsScheme() {
    return this.calBySuppEnable || this.provinceProxyEnable || this.calByClassEnable;
  }

  protected get isLocked() {
    return false;
  }

  /** The first price and the purchase price have others that follow from them by their own rules. */
  commonCalPrice(key: string, value?: number, fromScan = false) {
    if (this.followsScheme || this.isLocked) return;
    const query = ruleQuery(key, value);
    if (query) this.calculate(query, fromScan);
  }

  /** A save waits until the prices that it sends are there. */
  settled() {
    return this.running;
  }

  /** What is being worked out meanwhile comes too late for it. */
  noteTyped(key: string) {
    this.turns += 1;
    this.setIn.set(key, this.turns);
  }

  protected calculate(query: PriceQuery, fromScan = false) {
    const asked = this.dynamicCalPrice(query, fromScan).catch(showError);
    this.running = Promise.all([this.running, asked]);
  }

  async dynamicCalPrice(jsonParam: PriceQuery, fromScan = false): Promise<void> {
    const question = Object.keys(jsonParam).join();
    const newest = this.requests.get(question) ?? new NewestRequest();
    this.requests.set(question, newest);
    this.turns += 1;
    const turn = this.turns;
    await newest.apply(GoodsApi.calculatePrices({ jsonParam }), ({ data }) => {
      for (const [key, price] of Object.entries(data ?? {})) {
        if ((this.setIn.get(key) ?? 0) > turn) continue;
        this.setIn.set(key, turn);
        this.takeOver(key, Number(price), fromScan);
      }
    });
  }
}

/** The purchase price and the first one have others that follow from them by their own rules. */
export function ruleQuery(key: string, value?: number): PriceQuery | undefined {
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
