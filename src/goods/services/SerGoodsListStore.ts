import { action, computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { FilterBarModel } from '../../components/filter/FilterBarModel';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DictSvc } from '../../db/DictSvc';
import { GoodsApi } from '../GoodsApi';
import type { GoodsRow } from '../GoodsRow';

const ALL_CLASSES = '-1';

export interface ServClass {
  codeValue: number;
  codeName: string;
}

/** The services that the shop sells: alterations, cleaning and the like. */
export class SerGoodsListStore extends ListBaseStore<GoodsRow> {
  searchToken = '';
  slideFilterParams: { flag?: 0 } = {};
  serClassItems: ServClass[] = [];
  servClassItem?: { key: string | number; displayName: string } = undefined;

  constructor() {
    super();
    makeObservable(this, {
      searchToken: observable,
      slideFilterParams: observableRef,
      serClassItems: observableRef,
      servClassItem: observableRef,
      filterDataSource: computed,
      setSearchToken: action,
      slideFilterChanged: action,
      filterChanged: action,
    });
  }

  async loadClasses() {
    const items = await DictSvc.getServClassItems();
    runInAction(() => {
      this.serClassItems = items;
    });
  }

  get filterDataSource(): FilterBarModel[] {
    const { serClassItems, servClassItem } = this;
    const classes = serClassItems.map(({ codeValue, codeName }) => ({
      key: codeValue,
      displayName: codeName,
    }));
    return [
      Object.assign(new FilterBarModel(), {
        key: 'servClass',
        type: 'one',
        defaultKey: ALL_CLASSES,
        currentSelectedKey: servClassItem?.key ?? ALL_CLASSES,
        displayName: servClassItem?.displayName ?? t('allProducts'),
        dataSource: [{ key: ALL_CLASSES, displayName: t('allProducts') }, ...classes],
      }),
    ];
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    return [{ key: 'flag', title: t('onlyShowStopServ'), filterType: FilterType.CheckBoxType }];
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  slideFilterChanged({ flag }: { flag?: unknown }) {
    this.slideFilterParams = flag ? { flag: 0 } : {};
  }

  filterChanged({ currentSelectedKey }: Pick<FilterBarModel, 'currentSelectedKey'>) {
    const item = this.serClassItems.find(
      ({ codeValue }) => String(codeValue) === String(currentSelectedKey),
    );
    this.servClassItem = item && { key: item.codeValue, displayName: item.codeName };
  }

  override formData(): ListParams {
    const { searchToken, servClassItem, slideFilterParams } = this;
    const { shopId } = stores.commonStore;
    return {
      servFlag: 1,
      flag: 1,
      shopId,
      ownerShopId: shopId,
      ...slideFilterParams,
      ...(servClassItem && { servClass: servClassItem.key }),
      ...(searchToken && { searchToken }),
    };
  }

  override executeRequest(jsonParam: ListParams) {
    return GoodsApi.loadGoods({ jsonParam });
  }
}
