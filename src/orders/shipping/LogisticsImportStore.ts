import { makeAutoObservable } from 'mobx';
import { divide, plus, round } from '../../core/numbers/DecimalMath';
import type { LogisticsStore } from './LogisticsStore';

export const DEFAULT_PAGE_SIZE = 15;

/** The standard companies, of which a shop takes over what it uses. */
export class LogisticsImportStore {
  constructor(readonly logisticsStore: LogisticsStore) {
    makeAutoObservable(this, { logisticsStore: false });
  }

  get dataSource() {
    return [...this.logisticsStore.stdLogisticsProviders.values()];
  }

  /** A short page is the last one, and so is a full one that completes what there is. */
  get isNoMoreData() {
    const { length } = this.dataSource;
    const { stdTotal } = this.logisticsStore;
    return length % DEFAULT_PAGE_SIZE !== 0 || (stdTotal !== undefined && length >= stdTotal);
  }

  loadStdLogistics() {
    const page = { pageNo: 1, pageSize: DEFAULT_PAGE_SIZE };
    return this.logisticsStore.fetchStdLogisticsProviderInfo(true, page);
  }

  async loadMoreStdLogistic() {
    if (this.isNoMoreData) return;
    const pageNo = plus(round(divide(this.dataSource.length, DEFAULT_PAGE_SIZE), 0), 1);
    const page = { pageNo, pageSize: DEFAULT_PAGE_SIZE };
    await this.logisticsStore.fetchStdLogisticsProviderInfo(false, page);
  }

  importStdLogistic() {
    const chosen = this.dataSource.filter(({ isSelected }) => isSelected);
    const jsonParam = chosen.map(({ name, code }) => ({ logiName: name, logiCode: code }));
    return this.logisticsStore.importStdLogisticsProviderInfo({ jsonParam });
  }
}
