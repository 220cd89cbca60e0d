import { action, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { type TextKey, t } from '../../core/i18n';
import { ActGroupFlag } from '../activities/ActivityApi';
import { type FlashSale, SecondKillApi } from './SecondKillApi';

const TABS: [title: TextKey, groupFlag?: ActGroupFlag][] = [
  ['all'],
  ['activityNotStarted', ActGroupFlag.notStarted],
  ['activityInProgress', ActGroupFlag.inProgress],
  ['alreadyEnd', ActGroupFlag.ended],
];

/** The flash sales of the shop by where they stand in time. */
export class SecondKillListStore extends ListBaseStore<FlashSale> {
  tabActiveIdx = 0;

  constructor() {
    super();
    makeObservable(this, { tabActiveIdx: observable, setTab: action });
  }

  get tabItems() {
    return TABS.map(([title]) => ({ key: title, item: { title: t(title) } }));
  }

  setTab(index: number) {
    if (index !== this.tabActiveIdx) this.datas.clear();
    this.tabActiveIdx = index;
  }

  /** When the next one on show begins or ends: it changes its tab then. */
  nextChange(now = Date.now()): number | undefined {
    const times = this.dataSource
      .flatMap(({ startDate, endDate }) => [startDate, endDate])
      .map((time) => new Date(time.replace(' ', 'T')).getTime())
      .filter((time) => time > now);
    return times.length ? Math.min(...times) : undefined;
  }

  override formData(): ListParams {
    const [, groupFlag] = TABS[this.tabActiveIdx];
    return { jsonParam: { groupFlag } };
  }

  executeRequest(params: ListParams) {
    return SecondKillApi.page(params);
  }
}
