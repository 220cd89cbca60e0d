/*
 * Narrows the companies held by a LogisticsStore to those to be shown and passes loading and
 * switching on to it, so the list exists once and just the filter is kept here.
 */
import { makeAutoObservable } from 'mobx';
import type { LogisticsProvider, LogisticsStore } from './LogisticsStore';

/** The shop's companies as their page lists them. */
export class LogisticsChooseStore {
  showDisable = false;

  constructor(readonly logisticsStore: LogisticsStore) {
    // Left out here, as the LogisticsStore makes itself observable.
    makeAutoObservable(this, { logisticsStore: false });
  }

  get dataSource() {
    return this.logisticsStore.logisticsProviders.filter(
      ({ flag }) => this.showDisable || flag === 1,
    );
  }

  fetchLogistics() {
    return this.logisticsStore.fetchLogisticsProvider();
  }

  switchEnableState(provider: LogisticsProvider) {
    return this.logisticsStore.switchLogisticsEnableState(provider);
  }

  switchShowState() {
    this.showDisable = !this.showDisable;
  }
}
