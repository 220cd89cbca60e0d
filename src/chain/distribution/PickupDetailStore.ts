/*
 * Supplies the list of pickups under three filters: days, received state and search text. formData
 * lays them over the parameters of the base store, and executeRequest hands the whole set to
 * DistributionSvc, so a filter missing from formData has no effect on the request.
 */
import { action, makeObservable, observable } from 'mobx';
import { optionFilter } from '../../components/filter/optionFilter';
import { ListBaseStore, type ListParams } from '../../components/list/ListBaseStore';
import { t } from '../../core/texts/i18n';
import { chosenDays, dateFilter } from '../dateFilter';
import { DistributionSvc, type Pickup } from './DistributionSvc';

/** The goods that the shop has handed on to the distributors below it. */
export class PickupDetailStore extends ListBaseStore<Pickup> {
  searchToken = '';
  readonly date = dateFilter();
  readonly state = optionFilter('inOutFlag', [
    { key: '', title: t('all') },
    { key: '1', title: t('notReceivedYet') },
    { key: '2', title: t('receivedGoods') },
  ]);

  constructor() {
    super();
    makeObservable(this, { searchToken: observable, setSearchToken: action });
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  /**
   * The own keys come after those of the base store, so they win where a name is the same.
   */
  override formData(): ListParams {
    return {
      ...super.formData(),
      ...chosenDays('bizDate', this.date),
      inOutFlag: this.state.currentSelectedKey,
      searchToken: this.searchToken,
    };
  }

  executeRequest(jsonParam: ListParams) {
    return DistributionSvc.pickups({ jsonParam });
  }
}
