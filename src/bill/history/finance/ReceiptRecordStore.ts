import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { Features } from '../../../core/rights/Features';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { BillRecordType } from '../../BillRecordType';
import { BillType } from '../../BillType';
import type { SumBarItem } from '../BillHistoryFooterBar';
import type { BillHistoryRow } from '../BillHistoryRow';
import { BillQueryApi } from '../BillQueryApi';
import type { BillRow } from '../BillRow';
import { accountsOf, dealOriginalBillToShow } from '../dealOriginalBillToShow';
import { FilterConfig } from '../filter/FilterConfig';
import { seesOwnSalesOnly } from '../HistoryListStore';
import { FinanceRecordStore } from './FinanceRecordStore';

/** What customers paid back of their debts. */
export class ReceiptRecordStore extends FinanceRecordStore {
  protected get allFilters() {
    return FilterConfig.receipt(this.isOfOne);
  }

  protected override isOffered(key: string) {
    switch (key) {
      case 'compId': {
        const isBound = Boolean(this.passedFilterParam.compId);
        return !isBound && stores.commonStore.hasPermission(Features.customer.query);
      }
      case 'ownerId':
        return !seesOwnSalesOnly();
      default:
        return super.isOffered(key);
    }
  }

  override requestParams(): ListParams {
    return {
      ...super.requestParams(),
      srcType: BillRecordType.CollectionBill,
      ...(seesOwnSalesOnly() && { ownerId: stores.userStore.user?.userId }),
    };
  }

  executeRequest(params: ListParams): Promise<ListResponse<BillRow>> {
    return BillQueryApi.loadBill(params);
  }

  protected async requestAccountSummary(jsonParam: ListParams) {
    const { data } = await BillQueryApi.loadBillSum({ jsonParam });
    const rows = (data?.rows ?? []).map(({ acctId, acctName, shopName, money }) => ({
      accountId: acctId,
      accountName: acctName,
      shopNames: shopName ? [shopName] : [],
      money,
    }));
    return { rows };
  }

  override get dataSource(): BillHistoryRow[] {
    return Array.from(this.rowsByKey.values(), (receipt) => ({
      ...dealOriginalBillToShow(BillType.SALE, receipt, this.searchToken),
      showData: [
        [
          {
            title: t('receivedShort'),
            num: moneyText(receipt.payMoney ?? 0),
            subContent: accountsOf(receipt.payways),
          },
          { title: t('favorMoney'), num: moneyText(receipt.favorMoney ?? 0) },
        ],
      ],
    }));
  }

  get sumBarDataSource(): SumBarItem[] {
    const { payMoney, favorMoney } = this.sumInfo;
    return [
      { key: 'payMoney', title: t('receivedShort'), value: this.shown(payMoney) },
      { key: 'favorMoney', title: t('favorMoney'), value: this.shown(favorMoney) },
      ...this.accountSummaryOptions,
    ];
  }
}
