import { computed, makeObservable, observableRef, runInAction } from 'mobx';
import { optionFilter } from '../../components/filter/optionFilter';
import { ListBaseStore, type ListParams, UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { purchaseMoneyText } from '../../purchase/purchasePrices';
import { chosenDays, dateFilter } from '../dateFilter';
import { DistributionSvc, type Pickup, type TeamMember } from './DistributionSvc';

const FIRST_DAYS = 29;

const everybodyIn = (team: readonly TeamMember[]): TeamMember[] =>
  team.flatMap((member) => [member, ...everybodyIn(member.subData ?? [])]);

const shopFilter = (team: readonly TeamMember[] = []) =>
  optionFilter('inShopId', [
    { key: '', title: t('allShops') },
    ...everybodyIn(team).flatMap(({ shopId, name }) =>
      shopId ? [{ key: String(shopId), title: name }] : [],
    ),
  ]);

/** What the distributors below the shop have received, and what it is worth. */
export class DistributionReconciliationStore extends ListBaseStore<Pickup> {
  readonly date = dateFilter(DateUtl.daysAgo(FIRST_DAYS), DateUtl.currentDate());
  shop = shopFilter();

  constructor() {
    super();
    makeObservable(this, { shop: observableRef, summary: computed });
  }

  async loadShops() {
    const { data } = await DistributionSvc.team();
    runInAction(() => {
      this.shop = shopFilter(data.rows);
    });
  }

  override formData(): ListParams {
    return {
      ...super.formData(),
      ...chosenDays('bizDate', this.date),
      inShopId: this.shop.currentSelectedKey,
    };
  }

  executeRequest(jsonParam: ListParams) {
    return DistributionSvc.settlements({ jsonParam });
  }

  get summary() {
    const { totalMoney } = this.sumInfo;
    return this.isUnknown ? UNKNOWN_SUM : purchaseMoneyText(totalMoney);
  }
}
