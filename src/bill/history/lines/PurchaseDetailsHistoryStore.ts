import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { Features } from '../../../core/rights/Features';
import { Generals } from '../../../core/rights/Generals';
import { stores } from '../../../core/stores';
import { HIDDEN } from '../../../core/texts/hidden';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import type { SumBarItem } from '../BillHistoryFooterBar';
import { type BillListParams, BillQueryApi } from '../BillQueryApi';
import type { BillLineRow } from '../BillRow';
import { FilterConfig } from '../filter/FilterConfig';
import { LineHistoryStore } from './LineHistoryStore';

/** What was bought and sent back, piece by piece. */
export class PurchaseDetailsHistoryStore extends LineHistoryStore {
  readonly partyTitle = 'provider';

  protected get allFilters() {
    return FilterConfig.purchase_details();
  }

  protected get maySeeParty() {
    return stores.commonStore.hasGeneralPermission(Generals.provider);
  }

  protected get maySeePrices() {
    return stores.commonStore.hasGeneralPermission(Generals.purprice);
  }

  protected override isOffered(key: string) {
    return key === 'compId' ? this.maySeeParty : super.isOffered(key);
  }

  override requestParams(): ListParams {
    return { ...super.requestParams(), showStock: true };
  }

  executeRequest(params: BillListParams): Promise<ListResponse<BillLineRow>> {
    return BillQueryApi.loadPurchaseDetailBill(params);
  }

  get sumBarDataSource(): SumBarItem[] {
    const { num = 0, money = 0 } = this.sumInfo;
    const isOpen = stores.commonStore.hasPermission(Features.homePage.purchaseSum);
    return [
      {
        key: 'totalNum',
        title: t('num'),
        value: isOpen ? num : HIDDEN,
        unit: stores.goodPropsStore.defUnit,
      },
      {
        key: 'money',
        title: t('subtotal'),
        value: isOpen && this.maySeePrices ? moneyText(money) : HIDDEN,
      },
    ];
  }
}
