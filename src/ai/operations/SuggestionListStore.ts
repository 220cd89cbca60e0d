import { action, makeObservable, observable, observableRef, runInAction } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { loadInBackground } from '../../core/loading/loadAgain';
import { stores } from '../../core/stores';
import {
  type GoodsReportValues,
  goodsReportFilters,
  goodsReportParams,
} from '../../statistics/goods/goodsReportFilters';
import { OperationsSvc, type Strategy } from './OperationsSvc';
import type { SuggestionKind } from './suggestionKinds';

/** Goods of the shop that something is suggested for, and the rule by which they were found. */
export abstract class SuggestionListStore<Row, Shown = Row> extends ListBaseStore<Row, Shown> {
  searchToken = '';
  slideFilterParams: ListParams = {};
  rule?: Strategy = undefined;

  constructor(readonly type: SuggestionKind) {
    super();
    makeObservable(this, {
      searchToken: observable,
      slideFilterParams: observableRef,
      rule: observableRef,
      setSearchToken: action,
      slideFilterChanged: action,
    });
  }

  /** In words, above the list. */
  abstract get ruleTips(): string[];

  /** Whoever reads the list again has the rule that he lacks as well. */
  override reload() {
    if (!this.rule) loadInBackground(() => this.loadRule());
    return super.reload();
  }

  async loadRule() {
    const rule = await OperationsSvc.strategy(this.type);
    runInAction(() => {
      this.rule = rule;
    });
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  get slideFilterDataSource() {
    return goodsReportFilters({}, false);
  }

  slideFilterChanged(values: GoodsReportValues) {
    const { marketDateGte, marketDateLte, ...others } = goodsReportParams(values);
    this.slideFilterParams = {
      ...others,
      ...(marketDateGte && { marketDateGte: marketDateGte.slice(0, 10) }),
      ...(marketDateLte && { marketDateLte: marketDateLte.slice(0, 10) }),
    };
  }

  override formData(): ListParams {
    const { searchToken, slideFilterParams } = this;
    const { shopId } = stores.commonStore;
    return { jsonParam: { ...(searchToken && { searchToken }), shopId, ...slideFilterParams } };
  }
}
