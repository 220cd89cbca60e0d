import type { ListParams, ListResponse } from '../../../components/list/ListBaseStore';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import { operation, type Rows } from '../../../net/operation';
import { BillType } from '../../BillType';
import type { SumBarItem } from '../BillHistoryFooterBar';
import type { BillHistoryRow } from '../BillHistoryRow';
import type { BillRow } from '../BillRow';
import { accountsOf, dealOriginalBillToShow } from '../dealOriginalBillToShow';
import { FilterConfig } from '../filter/FilterConfig';
import { payTag, placeOf, stateOf } from '../scanPayStates';
import { type AccountSummaryRow, FinanceRecordStore } from './FinanceRecordStore';

interface Summary {
  rows: AccountSummaryRow[];
  /** What was paid by scan, by the state of the payment. */
  scanPayRows: { payFlag: number; money: number }[];
}

interface RechargeRow extends BillRow {
  rechargeMoney?: number;
  giftsMoney?: number;
}

interface RechargePage extends Rows<RechargeRow> {
  accountSummary?: Summary;
}

const list = operation<RechargePage>('vx-rofa-finInVipRechargeBill-listWithPayWays');

/** What customers paid in advance, with what the shop gave on top. */
export class RechargeRecordStore extends FinanceRecordStore<Summary, RechargeRow> {
  protected get allFilters() {
    return FilterConfig.recharge(this.isOfOne);
  }

  executeRequest(params: ListParams): Promise<ListResponse<RechargeRow>> {
    return list(params);
  }

  protected async requestAccountSummary(jsonParam: ListParams) {
    const { data } = await list({ pageNo: 1, pageSize: 1, accountSummary: 1, jsonParam });
    const summary = data?.accountSummary;
    if (!summary?.scanPayRows) throw new Error(t('rechargeSummaryMissing'));
    return summary;
  }

  override get dataSource(): BillHistoryRow[] {
    return Array.from(this.rowsByKey.values(), (recharge) => this.rowOf(recharge));
  }

  private rowOf(recharge: RechargeRow): BillHistoryRow {
    const row = dealOriginalBillToShow(BillType.SALE, recharge, this.searchToken);
    return {
      ...row,
      footerTags:
        row.containOnlinePay && Number(recharge.onlinePayFlag) === 1
          ? [payTag(1), ...row.footerTags]
          : row.footerTags,
      showData: [
        [
          { title: t('rechargeMoney'), num: moneyText(recharge.rechargeMoney ?? 0) },
          { title: t('giftMoneyShort'), num: moneyText(recharge.giftsMoney ?? 0) },
        ],
        [
          {
            title: t('receivedShort'),
            num: moneyText(recharge.payMoney ?? 0),
            subContent: accountsOf(recharge.payways),
          },
        ],
      ],
    };
  }

  get scanPayOptions(): SumBarItem[] {
    const rows = this.accountSummary?.scanPayRows ?? [];
    return [...rows]
      .sort((a, b) => placeOf(a.payFlag) - placeOf(b.payFlag))
      .map(({ payFlag, money }) => ({
        key: `scan-pay:${payFlag}`,
        title: `${t('scanPay')}·${t(stateOf(payFlag))}`,
        value: this.shown(money),
      }));
  }

  get sumBarDataSource(): SumBarItem[] {
    const { rechargeMoney, giftsMoney } = this.sumInfo;
    return [
      { key: 'rechargeMoney', title: t('rechargeMoney'), value: this.shown(rechargeMoney) },
      { key: 'giftsMoney', title: t('giftMoneyShort'), value: this.shown(giftsMoney) },
      ...this.accountSummaryOptions,
      ...this.scanPayOptions,
    ];
  }
}
