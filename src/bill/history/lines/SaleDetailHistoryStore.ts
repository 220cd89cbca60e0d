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
import { seesOwnSalesOnly } from '../HistoryListStore';
import type { LineDetail } from './LineHistoryRow';
import { LineHistoryStore } from './LineHistoryStore';

const maySeeSuppliers = () => stores.commonStore.hasGeneralPermission(Generals.provider);

/** What was sold, piece by piece; or everything that one customer bought. */
export class SaleDetailHistoryStore extends LineHistoryStore {
  readonly partyTitle = 'customer';

  protected get allFilters() {
    return FilterConfig.sale_details();
  }

  protected get maySeeParty() {
    return stores.commonStore.hasPermission(Features.customer.query);
  }

  protected get maySeePrices() {
    return true;
  }

  protected override isOffered(key: string) {
    return key === 'ownerId' ? !seesOwnSalesOnly() : super.isOffered(key);
  }

  override requestParams(): ListParams {
    const { orderByCompId, orderBy, ...params } = super.requestParams();
    return { ...params, orderBy: orderByCompId ? `compId desc,${orderBy}` : orderBy };
  }

  executeRequest(params: BillListParams): Promise<ListResponse<BillLineRow>> {
    return BillQueryApi.loadSaleDetailBill(params);
  }

  protected override suppliersOf(
    { vxCaption }: BillLineRow,
    entry: (key: string, title: string, value: unknown) => LineDetail,
  ) {
    return [entry('suppId', t('provider'), maySeeSuppliers() ? vxCaption?.suppId : HIDDEN)];
  }

  get sumBarDataSource(): SumBarItem[] {
    const { num = 0, actualMoney = 0, compNum = 0 } = this.sumInfo;
    const isOpen = stores.commonStore.hasPermission(Features.homePage.saleSum);
    const shown = (value: number | string) => (isOpen ? value : HIDDEN);
    return [
      { key: 'num', title: t('num'), value: shown(num), unit: stores.goodPropsStore.defUnit },
      { key: 'money', title: t('saleMoney'), value: shown(moneyText(actualMoney)) },
      { key: 'compNum', title: t('customerCount'), value: shown(compNum), unit: t('personUnit') },
    ];
  }
}
