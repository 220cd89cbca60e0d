import { action, computed, makeObservable, observableRef } from 'mobx';
import type { DateBounds } from '../../components/filter/dateBounds';
import { FilterType } from '../../components/filter/FilterType';
import type { SlideFilterItem } from '../../components/filter/SlideFilterItem';
import type { ListParams } from '../../components/list/ListBaseStore';
import { SearchedListStore } from '../../components/list/SearchedListStore';
import type { Sort } from '../../components/ranking/SortItem';
import { type TextKey, t } from '../../core/texts/i18n';
import { rewardTexts } from './RewardSettingsStore';
import { REWARD_TYPE, type RewardRecord, referralApi } from './referralApi';

/** A reward's state, and how its tag looks. */
export const REWARD_STATES: { flag: number; title: TextKey; status: string }[] = [
  { flag: 0, title: 'waitingReward', status: 'orange' },
  { flag: 1, title: 'issuedReward', status: 'success' },
  { flag: -1, title: 'cancelledReward', status: 'default' },
];

interface Filter {
  date?: DateBounds;
  key?: string[];
  flag?: string[];
}

/** Every reward with its bill and both customers, or those of one referrer. */
export class RewardRecordsStore extends SearchedListStore<RewardRecord> {
  slideFilterParams: ListParams = {};
  sort: Sort = { sortField: 'issueDate', sortOrder: 'desc' };

  constructor(readonly referrerId?: number) {
    super();
    makeObservable(this, {
      slideFilterParams: observableRef,
      sort: observableRef,
      slideFilterChanged: action,
      setSort: action,
      slideFilterDataSource: computed,
    });
  }

  get sortDataSource() {
    return [
      { key: 'issueDate', title: t('rewardDate') },
      { key: 'giftMoney', title: t('givenGiftMoney') },
    ];
  }

  get slideFilterDataSource(): SlideFilterItem[] {
    const options = FilterType.MultiSelectType as const;
    return [
      { key: 'date', title: t('rewardDate'), filterType: FilterType.DateType },
      {
        key: 'key',
        title: t('rewardKind'),
        filterType: options,
        options: Object.values(REWARD_TYPE).map((key) => ({
          key,
          title: t(rewardTexts[key].title),
        })),
      },
      {
        key: 'flag',
        title: t('state'),
        filterType: options,
        options: REWARD_STATES.map(({ flag, title }) => ({ key: String(flag), title: t(title) })),
      },
    ];
  }

  slideFilterChanged({ date, key, flag }: Filter) {
    this.slideFilterParams = {
      ...(date?.start && { issueDateGte: date.start }),
      ...(date?.end && { issueDateLte: date.end }),
      ...(key?.length && { key: key.join() }),
      ...(flag?.length && { flag: flag.join() }),
    };
  }

  setSort(sort: Sort) {
    this.sort = sort;
  }

  override formData(): ListParams {
    const { referrerId, sort } = this;
    const searchToken = this.searchToken.trim();
    return {
      jsonParam: {
        ...this.slideFilterParams,
        ...(searchToken && { searchToken }),
        ...(referrerId && { referrerId }),
      },
      orderBy: sort.sortField,
      orderByDesc: sort.sortOrder === 'desc',
    };
  }

  executeRequest(params: ListParams) {
    return referralApi.getReferralListRewards(params);
  }
}
