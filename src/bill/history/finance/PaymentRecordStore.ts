import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { Features } from '../../../core/rights/Features';
import { Generals } from '../../../core/rights/Generals';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { operation, type Rows } from '../../../net/operation';
import { BillType } from '../../BillType';
import type { SumBarItem } from '../BillHistoryFooterBar';
import type { BillHistoryRow } from '../BillHistoryRow';
import type { BillRow } from '../BillRow';
import { dealOriginalBillToShow } from '../dealOriginalBillToShow';
import { FilterConfig } from '../filter/FilterConfig';
import { type AccountSummaryRow, FinanceRecordStore } from './FinanceRecordStore';

interface PaymentPage extends Rows<BillRow> {
  accountSummary?: { rows: AccountSummaryRow[] };
}

const list = operation<PaymentPage>('vx-mdm-payMoneyList');

/** What the shop paid to its suppliers. */
export class PaymentRecordStore extends FinanceRecordStore {
  protected get allFilters() {
    return FilterConfig.payment(this.isOfOne);
  }

  protected override isOffered(key: string) {
    return key === 'compId'
      ? stores.commonStore.hasGeneralPermission(Generals.provider)
      : super.isOffered(key);
  }

  protected override get maySeeSums() {
    const { commonStore } = stores;
    return (
      commonStore.hasPermission(Features.homePage.purchaseSum) &&
      commonStore.hasGeneralPermission(Generals.purprice)
    );
  }

  executeRequest(params: ListParams): Promise<ListResponse<BillRow>> {
    return list(params);
  }

  protected async requestAccountSummary(jsonParam: ListParams) {
    const first = { pageNo: 1, pageSize: 1, wrapper: true };
    const { data } = await list({ ...first, accountSummary: 1, jsonParam });
    return data?.accountSummary ?? { rows: [] };
  }

  override get dataSource(): BillHistoryRow[] {
    return Array.from(this.rowsByKey.values(), (payment) => {
      const row = dealOriginalBillToShow(BillType.PURCHASE, payment, this.searchToken);
      // Beside what was due, which a payment hasn't got, stands what was paid.
      const [[, paid]] = row.showData;
      return { ...row, showData: [[paid]] };
    });
  }

  get sumBarDataSource(): SumBarItem[] {
    const { payMoney } = this.sumInfo;
    return [
      { key: 'payMoney', title: t('actualPaying'), value: this.shown(payMoney) },
      ...this.accountSummaryOptions,
    ];
  }
}
