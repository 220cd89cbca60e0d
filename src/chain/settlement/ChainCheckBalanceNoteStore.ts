import { computed, makeObservable, observableRef } from 'mobx';
import type { FilterBarModel } from '../../components/filter/FilterBarModel';
import { optionFilter } from '../../components/filter/optionFilter';
import {
  ListBaseStore,
  type ListParams,
  type ListResponse,
  UNKNOWN_SUM,
} from '../../components/list/ListBaseStore';
import { sectionsByDay } from '../../components/list/sectionsByDay';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import type { StatementRow } from '../../customer/CustomerApiSvc';
import { CustomerBillType } from '../../customer/customerTypes';
import { operation, type Rows } from '../../net/operation';
import { purchaseMoneyText } from '../../purchase/purchasePrices';
import { chosenDays, dateFilter } from '../dateFilter';

interface HeadOffice {
  chainUniCode: string;
  name: string;
}

interface Note extends Rows<StatementRow> {
  supplier?: { id: number; name: string };
  chains?: HeadOffice[];
}

const FIRST_DAYS = 29;

const settleList = operation<Note>('vx-rofa-chain-settle-list');

/** What stands between the shop and its head office: each bill, and the balance after it. */
export class ChainCheckBalanceNoteStore extends ListBaseStore<StatementRow> {
  readonly kind = optionFilter('bizType', [
    { key: '', title: t('allCategories') },
    { key: String(CustomerBillType.purchase1), title: t('purchaseTitle') },
    { key: String(CustomerBillType.purchaseReturn), title: t('purchaseReturnTitle') },
    { key: String(CustomerBillType.purchasePay), title: t('payMoneyBill') },
  ]);
  readonly date = dateFilter(DateUtl.daysAgo(FIRST_DAYS), DateUtl.currentDate());
  /** Only where the shop has more than one. */
  headOffice?: FilterBarModel = undefined;
  /** The head office in the shop's own books. */
  supplier?: { id: number; name: string } = undefined;

  constructor() {
    super();
    makeObservable(this, {
      headOffice: observableRef,
      supplier: observableRef,
      sections: computed,
      summary: computed,
    });
  }

  get primaryFilters() {
    return this.headOffice ? [this.headOffice, this.kind] : [this.kind];
  }

  override formData(): ListParams {
    return {
      ...super.formData(),
      ...chosenDays('proDate', this.date),
      bizType: this.kind.currentSelectedKey,
      chainUniCode: this.headOffice?.currentSelectedKey,
    };
  }

  executeRequest(jsonParam: ListParams) {
    return settleList({ jsonParam });
  }

  override dealResponse(response: ListResponse<StatementRow>, isRefresh: boolean) {
    super.dealResponse(response, isRefresh);
    const { supplier, chains = [] } = (response.data ?? {}) as Note;
    const options = chains.map(({ chainUniCode: key, name: title }) => ({ key, title }));
    if (!this.headOffice && options.length > 1) {
      this.headOffice = optionFilter('chainUniCode', options);
    }
    this.supplier = supplier;
  }

  get sections() {
    return sectionsByDay(this.dataSource, ({ proDate }) => proDate);
  }

  /** The balance, or what the bills of one kind come to. */
  get summary() {
    const { currentSelectedKey: kind } = this.kind;
    const isPayment = kind === String(CustomerBillType.purchasePay);
    const [title, field] = kind
      ? [t('total'), isPayment ? 'payMoney' : 'totalMoney']
      : [t('periodEnd'), 'balance'];
    const isSeen = kind || PermissionSvc.hasGeneralPermission(Generals.providerBalance);
    const known = purchaseMoneyText(isSeen ? this.sumInfo[field] : undefined);
    return { title, value: this.isUnknown ? UNKNOWN_SUM : known };
  }
}
