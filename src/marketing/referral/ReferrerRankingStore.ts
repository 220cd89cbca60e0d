import { action, makeObservable, observable, observableRef } from 'mobx';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import type { Sort } from '../../components/ranking/SortItem';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { type Referrer, referralApi } from './referralApi';

/** Who brought how many customers, and what he got for it. */
export class ReferrerRankingStore extends ListBaseStore<Referrer> {
  searchToken = '';
  proDateGte = '';
  proDateLte = '';
  sort: Sort = { sortField: 'referralsNum', sortOrder: 'desc' };

  constructor() {
    super();
    makeObservable(this, {
      searchToken: observable,
      proDateGte: observable,
      proDateLte: observable,
      sort: observableRef,
      updateSearchToken: action,
      updateProDateGte: action,
      updateProDateLte: action,
      setSort: action,
    });
  }

  get sortDataSource() {
    return [
      { key: 'referralsNum', title: t('referredCount') },
      { key: 'giftMoney', title: t('givenGiftMoney') },
      { key: 'score', title: t('sendScore') },
      { key: 'couponNum', title: t('giftCoupon') },
    ];
  }

  updateSearchToken(text: string) {
    this.searchToken = text;
  }

  updateProDateGte(date: string) {
    this.proDateGte = DateUtl.dateStr(date);
  }

  updateProDateLte(date: string) {
    this.proDateLte = DateUtl.dateStr(date);
  }

  setSort(sort: Sort) {
    this.sort = sort;
  }

  /** What is empty or false isn't sent. */
  override formData(): ListParams {
    const { proDateGte, proDateLte, sort } = this;
    const params = {
      searchToken: this.searchToken.trim(),
      proDateGte,
      proDateLte,
      orderBy: sort.sortField,
      orderByDesc: sort.sortOrder !== 'asc',
    };
    return { jsonParam: Object.fromEntries(Object.entries(params).filter(([, value]) => value)) };
  }

  executeRequest(params: ListParams) {
    return referralApi.getListReferrer(params);
  }
}
