import { action, makeObservable, observable } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { shopNow } from '../../core/numbers/DateUtl';
import { type TextKey, t } from '../../core/texts/i18n';
import { ActGroupFlag } from '../activities/ActivityApi';
import { type FlashSale, SecondKillApi } from './SecondKillApi';

const TABS: [title: TextKey, groupFlag?: ActGroupFlag][] = [
  ['all'],
  ['activityNotStarted', ActGroupFlag.notStarted],
  ['activityInProgress', ActGroupFlag.inProgress],
  ['alreadyEnd', ActGroupFlag.ended],
];

const LONGEST_TIMER_MS = 2 ** 31 - 1;
const RETRY_MS = 30_000;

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
    if (index !== this.tabActiveIdx) this.rowsByKey.clear();
    this.tabActiveIdx = index;
  }

  /**
   * When the next one on show begins or ends: it changes its tab then. The server's clock says when that
   * is, so by this device's it may have passed already.
   */
  get nextChange(): number | undefined {
    const times = this.dataSource
      .filter(({ groupFlag }) => groupFlag !== ActGroupFlag.ended)
      .map(({ groupFlag, startDate, endDate }) =>
        groupFlag === ActGroupFlag.notStarted ? startDate : endDate,
      )
      .map((time) => new Date(time.replace(' ', 'T')).getTime());
    return times.length ? Math.min(...times) : undefined;
  }

  /** Asks anew at the next change, and again until the server has come that far. Answers how to stop. */
  watchNextChange(): () => void {
    const { nextChange } = this;
    if (!nextChange) return () => undefined;
    let timer: ReturnType<typeof setTimeout>;
    const wait = () => {
      const left = nextChange + 1000 - shopNow().getTime();
      timer = setTimeout(renew, left > 0 ? Math.min(left, LONGEST_TIMER_MS) : RETRY_MS);
    };
    const renew = () => {
      this.reloadShown().catch(() => undefined);
      wait();
    };
    wait();
    return () => clearTimeout(timer);
  }

  override formData(): ListParams {
    const [, groupFlag] = TABS[this.tabActiveIdx];
    return { jsonParam: { groupFlag } };
  }

  executeRequest(params: ListParams) {
    return SecondKillApi.page(params);
  }
}
