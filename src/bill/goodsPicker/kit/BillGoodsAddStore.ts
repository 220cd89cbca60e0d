import { action, makeObservable, observable, observableRef } from 'mobx';
import type { FilterBarModel } from '../../../components/filter/FilterBarModel';
import { optionFilter } from '../../../components/filter/optionFilter';
import { ListBaseStore } from '../../../components/list/ListBaseStore';
import { t } from '../../../core/texts/i18n';
import type { BillEditStore } from './BillStoreContext';
import type { KitGoods } from './KitGoods';

export interface GoodsClass {
  id: number;
  name: string;
}

export const ALL_CLASSES = '-1';

/** The goods from which a bill is filled. Who owns them gives the request. */
export abstract class BillGoodsAddStore extends ListBaseStore<KitGoods> {
  override cellKey = 'tenantSpuId';
  searchToken = '';
  classItem = { key: ALL_CLASSES };
  classes: readonly GoodsClass[] = [];

  constructor(readonly editStore: BillEditStore) {
    super();
    makeObservable(this, {
      searchToken: observable,
      classItem: observableRef,
      classes: observableRef,
      updateSearchToken: action,
      chooseClass: action,
    });
  }

  updateSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  chooseClass(key: unknown) {
    this.classItem = { key: String(key ?? ALL_CLASSES) };
  }

  /** For the bar above the list; nothing where there is nothing to choose. */
  classFilter(): FilterBarModel[] {
    const { classes, classItem } = this;
    if (!classes.length) return [];
    const options = [
      { key: ALL_CLASSES, title: t('allClass') },
      ...classes.map(({ id, name }) => ({ key: String(id), title: name })),
    ];
    const chosen = options.find(({ key }) => key === classItem.key);
    return [optionFilter('class', options, chosen)];
  }

  /** Says whether every style is there by now. */
  async loadData(refresh = true) {
    await this.load(refresh);
    return this.isNoMoreData;
  }
}
