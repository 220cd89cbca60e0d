import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import type { FilterBarModel } from '../../components/filter/FilterBarModel';
import { SlideFilterStore } from '../../components/filter/SlideFilterStore';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { wordsIn } from '../../core/texts/searchable';
import { hasSeveralCards } from '../card/hasSeveralCards';
import { memberCardApi } from '../card/memberCardApi';
import type { PartyFilter } from '../PartyList';
import { TargetType } from '../TargetType';
import {
  barItem,
  type PartyStart,
  rankItem,
  rankOptions,
  selectedOption,
  smartItem,
} from './partyFilterBar';
import { conditionsOf, customerFilterItems, supplierFilterItems } from './partyFilterPanel';

const ALL = '-1';

const all = (displayName: string) => ({ key: ALL, displayName });

/** What one kind of party is asked by. */
interface Conditions {
  bar: FilterBarModel[];
  panel: PartyFilter;
  search: string;
}

function shopItem() {
  const shops = (stores.commonStore.shops ?? []).map(({ id, name }) => ({
    key: id,
    displayName: name,
  }));
  return barItem('shop', t('allShops'), [all(t('allShops')), ...shops]);
}

/** The conditions above the two lists of a page: its customers and its suppliers. */
export class CustomerIndexStore {
  unbindCardCustomerCount = 0;

  /** The panels beside the lists; they outlive a look at the other list, as their conditions do. */
  readonly panels = { customer: new SlideFilterStore(), supplier: new SlideFilterStore() };
  readonly panelItems = { customer: customerFilterItems(), supplier: supplierFilterItems() };

  private conditions: Record<TargetType, Conditions>;

  /** The page may be opened for the customers of a rank, or with a choice of its list. */
  constructor(rank?: string | number, start?: PartyStart) {
    const customerBar = [smartItem('smart', true, start), rankItem([], rank), shopItem()];
    const supplierBar = [smartItem('suppSmart', false, start), shopItem()];
    this.conditions = {
      customer: { bar: customerBar, panel: {}, search: '' },
      supplier: { bar: supplierBar, panel: {}, search: '' },
    };
    makeAutoObservable<CustomerIndexStore, 'conditions'>(
      this,
      {
        panels: false,
        panelItems: false,
        conditions: observableRef,
      },
      { autoBind: true },
    );
  }

  get editorStore() {
    return stores.partyLists;
  }

  /** Shops are no choice where each has parties of its own. */
  get filterBarDataSource() {
    const { targetType } = this.editorStore;
    const { clientSearchDiffbyShop, suppSearchDiffByShop } = stores.commonStore;
    const isApart =
      targetType === TargetType.customer ? clientSearchDiffbyShop : suppSearchDiffByShop;
    return this.conditions[targetType].bar.filter(({ key }) => !isApart || key !== 'shop');
  }

  get containUnbindCustomer() {
    return this.unbindCardCustomerCount > 0;
  }

  /** Whatever was chosen meanwhile stays. */
  async loadRanks() {
    const options = await rankOptions();
    const { bar } = this.conditions.customer;
    const { currentSelectedKey } = bar.find(({ key }) => key === 'rank') as FilterBarModel;
    const rank = rankItem(options, currentSelectedKey);
    const changed = bar.map((item) => (item.key === 'rank' ? rank : item));
    runInAction(() => this.change(TargetType.customer, { bar: changed }));
  }

  setupFilterParam(type: TargetType, values: PartyFilter) {
    this.change(type, { panel: conditionsOf(values) });
  }

  setupSearchParam(searchToken: string) {
    const { targetType } = this.editorStore;
    if (this.conditions[targetType].search === searchToken) return;
    this.change(targetType, { search: searchToken });
  }

  async loadUnbindCardCustomer() {
    const [cardId, isOneOfSeveral] = await Promise.all([
      stores.commonStore.getShopCardId(),
      hasSeveralCards(),
    ]);
    const { data } = await memberCardApi.fetchUnbindCustomer({
      pageSize: 1,
      bindFlag: 0,
      sellerShopId: stores.commonStore.shopId,
      ...(isOneOfSeveral && { cardId }),
    });
    runInAction(() => {
      this.unbindCardCustomerCount = data?.total ?? 0;
    });
  }

  private change(type: TargetType, changed: Partial<Conditions>) {
    this.conditions = {
      ...this.conditions,
      [type]: { ...this.conditions[type], ...changed },
    };
  }

  /** Whether the panel leaves anybody out. */
  isFiltered(type: TargetType) {
    return Object.keys(this.conditions[type].panel).length > 0;
  }

  /** What the server is asked for. */
  queryOf(type: TargetType): PartyFilter {
    const { bar, panel, search } = this.conditions[type];
    const chosen = (key: string) => {
      const value = bar.find((item) => item.key === key)?.currentSelectedKey ?? ALL;
      return String(value) === ALL ? undefined : value;
    };
    const smart = selectedOption(bar[0]);
    return {
      flag: 1,
      ...smart?.rule,
      // The first level is 0.
      ...(chosen('rank') !== undefined && { rank: chosen('rank') }),
      ...(chosen('shop') && { shopId: chosen('shop') }),
      ...panel,
      ...(search.trim() && { searchToken: wordsIn(search).join(' ') }),
    };
  }
}
