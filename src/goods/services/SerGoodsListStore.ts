import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { FilterBarModel } from '../../components/filter/FilterBarModel';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import { DictSvc } from '../../db/DictSvc';
import { GoodsApi } from '../GoodsApi';
import type { GoodsRow } from '../GoodsRow';

export const ALL_CLASSES = '-1';

export interface ServClass {
  codeValue: number;
  codeName: string;
}

/** The services that the shop sells: alterations, cleaning and the like. */
export class SerGoodsListStore extends ListBaseStore<GoodsRow> {
  searchToken = '';
  filterParams: { flag?: 0 | 1 } = {};
  serClassItems: ServClass[] = [];
  servClassItem?: { key: string | number; displayName: string } = undefined;

  constructor() {
    super();
    makeObservable(this, {
      searchToken: observable,
      filterParams: observableRef,
      serClassItems: observableRef,
      servClassItem: observableRef,
      filterBarItems: computed,
      setSearchToken: action,
      updateFilterParams: action,
      chooseClass: action,
    });
  }

  async loadClasses() {
    const items = await DictSvc.getServClassItems();
    runInAction(() => {
      this.serClassItems = items;
    });
  }

  get filterBarItems(): FilterBarModel[] {
    const { serClassItems, servClassItem } = this;
    const classes = serClassItems.map(({ codeValue, codeName }) => ({
      ...{ key: codeValue, displayName: codeName },
    }));
    return [
      Object.assign(new FilterBarModel(), {
        ...{ key: 'servClass', type: 'one', defaultKey: ALL_CLASSES },
        currentSelectedKey: servClassItem?.key ?? ALL_CLASSES,
        displayName: servClassItem?.displayName ?? t('allProducts'),
        dataSource: [{ key: ALL_CLASSES, displayName: t('allProducts') }, ...classes],
      }),
    ];
  }

  get filterDataSource(): SlideFilterItem[] {
    return [{ key: 'flag', title: t('onlyShowStopServ'), filterType: FilterType.CheckBoxType }];
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  updateFilterParams({ flag }: { flag?: unknown }) {
    this.filterParams = { flag: flag ? 0 : 1 };
  }

  chooseClass(key: string | number = ALL_CLASSES) {
    const item = this.serClassItems.find(({ codeValue }) => String(codeValue) === String(key));
    this.servClassItem = item && { key: item.codeValue, displayName: item.codeName };
  }

  override formData(): ListParams {
    const { searchToken, servClassItem, filterParams } = this;
    return {
      ...{ servFlag: 1, flag: 1, shopId: stores.commonStore.shopId },
      ...filterParams,
      ...(servClassItem && { servClass: servClassItem.key }),
      ...(searchToken && { searchToken }),
    };
  }

  override executeRequest(jsonParam: ListParams) {
    return GoodsApi.loadGoods({ jsonParam });
  }
}
