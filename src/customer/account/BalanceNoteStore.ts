import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { ListBaseStore, type ListParams, UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { sectionsByDay } from '../../components/list/sectionsByDay';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { fileAddress } from '../../net/fileAddress';
import { operation } from '../../net/operation';
import { balanceInWords } from '../balanceFigure';
import { CustomerApiSvc, type StatementRow } from '../CustomerApiSvc';
import type { PaidParty } from '../pay/CustomerPayStore';
import { TargetType } from '../TargetType';

/** Papers list the bills, or their goods too. */
export const BalanceNoteOrderType = { Num: 'num', Detail: 'detail' } as const;

export type BalanceNoteOrderType = (typeof BalanceNoteOrderType)[keyof typeof BalanceNoteOrderType];

const FIRST_DAYS = 29;

/** A sale and a payment may have the same number. */
const keyOf = ({ id, ...row }: StatementRow) => `${'bizType' in row ? row.bizType : ''} ${id}`;

const paper = operation<{ val: string }>('vx-mdm-selectedPDFNote');

/** What stands between the shop and one party in a time: each bill, and the balances around them. */
export class BalanceNoteStore extends ListBaseStore<StatementRow> {
  party?: PaidParty = undefined;
  startDate = DateUtl.daysAgo(FIRST_DAYS);
  endDate = DateUtl.currentDate();
  /** Only what was paid by scan. */
  isScanPayOnly = false;
  searchToken = '';
  /** Unset for all shops. */
  shopItem?: { id: number; name: string } = undefined;
  override cellKey = 'key';

  constructor(
    readonly targetType: TargetType,
    party?: PaidParty,
  ) {
    super();
    this.party = party;
    makeObservable(this, {
      party: observableRef,
      startDate: observable,
      endDate: observable,
      isScanPayOnly: observable,
      searchToken: observable,
      shopItem: observableRef,
      sumItems: computed,
      sections: computed,
      setParty: action,
      updateSearchDate: action,
      setScanPayOnly: action,
      setSearchToken: action,
      setShopItem: action,
    });
  }

  get isSupplier() {
    return this.targetType === TargetType.supplier;
  }

  /** What a supplier is owed for his goods tells what they cost. */
  get maySeeMoney() {
    return !this.isSupplier || seesCosts();
  }

  get maySeeBalance() {
    const { providerBalance, customerBalance } = Generals;
    const balance = this.isSupplier ? providerBalance : customerBalance;
    return this.maySeeMoney && PermissionSvc.hasGeneralPermission(balance);
  }

  setParty(party: PaidParty) {
    this.party = party;
  }

  updateSearchDate(startDate: string, endDate: string) {
    [this.startDate, this.endDate] = [startDate, endDate].sort();
  }

  setScanPayOnly(isOnly: boolean) {
    this.isScanPayOnly = isOnly;
  }

  setShopItem(shop?: { id: number; name: string }) {
    this.shopItem = shop;
  }

  get shopName() {
    return this.shopItem?.name ?? t('allShops');
  }

  setSearchToken(text: string) {
    this.searchToken = text.trim();
  }

  /** Which statement it is, for the list and for papers alike. */
  params(): ListParams {
    const { enableCheckMultiShopBill, shopId: ownShop } = stores.commonStore;
    const shopId = enableCheckMultiShopBill ? this.shopItem?.id : ownShop;
    return {
      compId: this.party?.id,
      proDateGte: this.startDate,
      proDateLte: this.endDate,
      hasOnlinePay: this.isScanPayOnly ? 1 : 0,
      ...(shopId && { shopId }),
      ...(this.searchToken && { searchToken: this.searchToken }),
    };
  }

  override formData(): ListParams {
    return { ...this.params(), orderBy: 'proDate desc, createdDate desc' };
  }

  async executeRequest(params: ListParams) {
    if (!this.party) return { data: { rows: [] } };
    const { searchSupplierBalanceNoteList, searchCustomerBalanceNoteList } = CustomerApiSvc;
    const list = this.isSupplier ? searchSupplierBalanceNoteList : searchCustomerBalanceNoteList;
    const { data } = await list(params);
    const { sum, beginMoney, endMoney, initBalance, ...rest } = data;
    const rows = data.rows?.map((row) => ({ ...row, key: keyOf(row) }));
    return { data: { ...rest, rows, sum: { ...sum, beginMoney, endMoney, initBalance } } };
  }

  get sections() {
    return sectionsByDay(this.dataSource, ({ proDate }) => proDate);
  }

  get sumItems() {
    const { isSupplier, sumInfo, targetType } = this;
    const open = (key: string, title: string, say = moneyText) => ({
      title,
      value: this.isUnknown || !this.party ? UNKNOWN_SUM : say(Number(sumInfo[key]) || 0),
    });
    const seen = (isSeen: boolean) => (key: string, title: string, say?: typeof moneyText) =>
      isSeen ? open(key, title, say) : { title, value: HIDDEN };
    const inWords = (money: number) => balanceInWords(money, targetType);
    const money = seen(this.maySeeMoney);
    const balance = seen(this.maySeeBalance);
    return [
      money('totalMoney', t(isSupplier ? 'purchasedMoney' : 'soldMoney')),
      money('payMoney', t(isSupplier ? 'paidMoney' : 'moneyReceived')),
      // Where debts are kept apart, a statement is about these alone.
      ...(isSupplier || (!this.isUnknown && sumInfo.rechargeMoney === undefined)
        ? []
        : [balance('rechargeMoney', t('rechargeMoney'))]),
      ...(Number(sumInfo.prepaid) ? [balance('prepaid', t('orderDeposit'))] : []),
      ...(Number(sumInfo.otherShopsMoney) ? [open('otherShopsMoney', t('otherBills'))] : []),
      balance('beginMoney', t('periodBegin'), inWords),
      balance('endMoney', t('periodEnd'), inWords),
      balance('initBalance', t('startBalance'), inWords),
      ...(!isSupplier && stores.commonStore.hasTimesCards
        ? [open('timesCardDeductionMoney', t('timesCardDeduction'))]
        : []),
    ];
  }

  /** The same statement for a paper. */
  paperParams(orderType: BalanceNoteOrderType) {
    return { jsonParam: { ...this.params(), targetType: this.targetType, orderType } };
  }

  /** The address of the statement as a file. */
  async paperAddress(orderType: BalanceNoteOrderType) {
    return fileAddress((await paper(this.paperParams(orderType))).data);
  }
}
