/*
 * Keeps the list of unsold goods, the ticks on them and what an activity editor needs to begin:
 * references to goods and a range of dates. Paging and the rule come from SuggestionListStore.
 * Both ways of gathering goods, ticked or all matching, end in the same short reference.
 */
import dayjs from 'dayjs';
import type { ListParams } from '../../components/list/ListBaseStore';
import { Ticked } from '../../components/list/Ticked';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { captioned } from '../../core/texts/punctuation';
import type { PickedGoods } from '../../marketing/activities/ActivityEditStore';
import { type MarketGoods, OperationsSvc } from './OperationsSvc';
import { SuggestionListStore } from './SuggestionListStore';

const referenceTo = ({ tenantSpuId, name }: MarketGoods): PickedGoods => ({ tenantSpuId, name });

/** Goods that have rested for too long, to be put on offer. */
export class OAMarketGoodsStore extends SuggestionListStore<MarketGoods> {
  /**
   * Ticks go by the goods' id, so a row loaded again still counts as the same goods.
   */
  readonly ticked = new Ticked<MarketGoods>(({ tenantSpuId }) => tenantSpuId);

  constructor() {
    super('marketSpu');
  }

  /**
   * No tips until there is a rule; days missing from it are shown as 0.
   */
  get ruleTips() {
    if (!this.rule) return [];
    const { actPreSetDays = 0, unsalableWarningDays = 0 } = this.rule;
    return [
      captioned(t('actTime'), t('recentDays', { days: actPreSetDays })),
      captioned(t('discountGoods'), t('unsoldOverDays', { days: unsalableWarningDays })),
    ];
  }

  /** From today on, as long as the shop wants its offers to last. */
  get actDateRange() {
    const days = this.rule?.actPreSetDays;
    if (!days) return undefined;
    // Both ends count, hence one day less: 7 days from the 1st end on the 7th, and 1 day ends on
    // the day it starts.
    const endDate = DateUtl.dateStr(
      dayjs(shopNow())
        .add(days - 1, 'day')
        .toDate(),
    );
    return { startDate: DateUtl.currentDate(), endDate };
  }

  get selected(): PickedGoods[] {
    return this.ticked.rows.map(referenceTo);
  }

  executeRequest(params: ListParams) {
    return OperationsSvc.marketSpuList(params);
  }

  /** All that match, loaded or not. */
  async loadAllMatchedSpus(): Promise<PickedGoods[]> {
    // The list's own filters are kept, but the paging comes last in the object and so overrides
    // theirs. The loaded list isn't touched.
    const { data } = await this.executeRequest({ ...this.formData(), pageNo: 1, pageSize: 0 });
    return (data.rows ?? []).map(referenceTo);
  }
}
