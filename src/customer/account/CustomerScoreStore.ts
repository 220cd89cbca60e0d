import { action, makeObservable, observableRef } from 'mobx';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { minus } from '../../core/DecimalMath';
import { type TextKey, t } from '../../core/i18n';
import type { Json } from '../../core/Json';
import { NumberUtl } from '../../core/NumberUtl';
import { SaveKey } from '../../core/SaveKey';
import { stores } from '../../core/stores';
import { CustomerApiSvc } from '../CustomerApiSvc';

const CUSTOMER = 2;

/** What changes points, by the server's number. */
export const SCORE_KINDS: Record<string, TextKey> = {
  1112: 'salesBilling',
  6200: 'scoreImprove',
  6100: 'scoreExchange',
  7100: 'recharge',
  6120: 'rechargeGift',
  5801: 'initPoints',
};

/** Every change of one customer's points. */
export class CustomerScoreStore extends ListBaseStore<Json> {
  /** The filter panel as it was left, and what it asks of the server. */
  readonly panel = new SlideFilterStore();
  filterParams: ListParams = {};
  private readonly saveKey = new SaveKey();

  constructor(readonly custId: number) {
    super();
    makeObservable(this, { filterParams: observableRef, updateFilterParams: action });
  }

  updateFilterParams({ date, shopId, bizTypeIn }: Record<string, Json>) {
    this.filterParams = {
      ...(date?.start && { proDateGte: date.start }),
      ...(date?.end && { proDateLte: date.end }),
      ...(Number(shopId) > 0 && { shopId }),
      ...(bizTypeIn?.length && { bizTypeIn: [bizTypeIn].flat().join() }),
    };
  }

  get filterDataSource(): SlideFilterItem[] {
    const { enableCheckMutilShopBill, shops } = stores.commonStore;
    const own = shops.map(({ id, name }) => ({ key: String(id), title: name }));
    const date = { key: 'date', title: t('date'), filterType: FilterType.DateType, showExt: true };
    const shop = {
      ...{ key: 'shopId', title: t('shop'), filterType: FilterType.DropDownType },
      datas: [{ key: '-1', title: t('allShops') }, ...own],
    };
    const type = {
      ...{ key: 'bizTypeIn', title: t('billKind'), filterType: FilterType.MutilSelectType },
      datas: Object.entries(SCORE_KINDS).map(([key, title]) => ({ key, title: t(title) })),
    };
    return [date, ...(enableCheckMutilShopBill ? [shop] : []), type] as SlideFilterItem[];
  }

  override formData(): ListParams {
    const { enableCheckMutilShopBill, shopId } = stores.commonStore;
    return {
      ...{ traderKind: String(CUSTOMER), traderId: this.custId },
      ...this.filterParams,
      ...(!enableCheckMutilShopBill && { shopId }),
    };
  }

  executeRequest(params: ListParams) {
    return CustomerApiSvc.searchScoreList(params) as Promise<{ data: Json }>;
  }

  /** What the customer has now; rejects when nobody can say. */
  async loadScore(): Promise<number> {
    const { shopId } = stores.commonStore;
    const who = { traderKind: CUSTOMER, traderCap: 2, traderId: this.custId, shopId };
    const { score } = (await CustomerApiSvc.fetchScoreAndBalance(who)).data;
    if (score === undefined) throw new Error(t('listFailed'));
    return score;
  }

  /** Brings the customer from what he has to so many points. */
  async adjustScore(text: string, current: number) {
    if (!NumberUtl.isNumber(text)) throw new Error(t('enterMeaningfulPoints'));
    if (Number(text) < 0) throw new Error(t('pointsCantBeNegative'));
    const { shopId, userId, priceScale } = stores.commonStore;
    const score = NumberUtl.toFixed(minus(Number(text), current), priceScale);
    const change = { shopId, traderId: this.custId, traderKind: CUSTOMER, ownerId: userId, score };
    await this.saveKey.save((hashKey) =>
      CustomerApiSvc.saveScoreChange({ jsonParam: { ...change, hashKey } }),
    );
  }
}
