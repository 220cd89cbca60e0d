import { action, makeObservable, observable } from 'mobx';
import { BillRecordType } from '../../bill/BillRecordType';
import { askWhereMoneyGoes } from '../../bill/paying/change/askWhereMoneyGoes';
import { mostChange } from '../../bill/sale/mostChange';
import { isLetOffMeant } from '../../components/popup/confirmDeepDiscount';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { Generals } from '../../core/rights/Generals';
import { mayWipeChangeOff } from '../../core/rights/mayWipeChangeOff';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { cancelled } from '../../net/cancelled';
import { CustomerApiSvc, type PaymentRecord, type PaymentReply } from '../CustomerApiSvc';
import { freeBalance } from '../heldMoney';
import { CustomerPayStore, numberOf, type PaidParty } from './CustomerPayStore';
import type { Entries } from './enterAgain';

/** A customer pays his debts, of which the shop may let some off. */
export class CollectionStore extends CustomerPayStore {
  readonly kind = 'receipt';
  favorMoney = 0;
  /** What he leaves with the shop of the notes that he has handed over. */
  private left = 0;

  constructor(party?: PaidParty, billId?: number) {
    super(party, billId);
    makeObservable(this, { favorMoney: observable, setFavorMoney: action });
  }

  get submitBtnTitle() {
    return `${t('confirmCollection')} ${moneyText(this.totalMoney)}`;
  }

  /** What was let off was another one's debt. */
  override setParty(party: PaidParty) {
    if (!this.isEdit && this.party && this.party.id !== party.id) this.favorMoney = 0;
    super.setParty(party);
  }

  setFavorMoney(text: string) {
    this.touch();
    this.favorMoney = NumberUtl.toFixed(numberOf(text), stores.commonStore.priceScale);
  }

  protected loadBalance(custId: number) {
    return this.customerBalance(custId);
  }

  protected async loadBill(id: number) {
    const form = { wrapper: true, jsonParam: { id, isPend: 0 } };
    const { data } = await CustomerApiSvc.searchCollectMoneyDetail(form);
    return data;
  }

  protected override takeOver(bill: PaymentRecord) {
    super.takeOver(bill);
    this.favorMoney = numberOf(bill.main.favorMoney);
  }

  protected override get entries(): Entries {
    const { favorMoney } = this;
    const enter = () => {
      this.favorMoney = favorMoney;
    };
    const favor = { name: t('favorMoney'), value: favorMoney, text: moneyText(favorMoney), enter };
    return { ...super.entries, favor };
  }

  /** Who may not see balances would read one here. */
  protected override get owedMoney() {
    const { balance } = this;
    return balance === undefined ? 0 : Math.max(0, minus(-balance, this.favorMoney));
  }

  /** As it was before a new payment. */
  private get balance() {
    return this.isEdit ? undefined : this.balanceNow;
  }

  /** Where the user may see it. The deposit of an order pays no debt. */
  private get balanceNow() {
    const isSeen = PermissionSvc.hasGeneralPermission(Generals.customerBalance);
    const { balanceInfo: held } = this;
    return isSeen && held?.balance !== undefined ? freeBalance(held) : undefined;
  }

  /** What pays debts: a changed payment may bring what it had brought, and what is still owed. */
  private get dueMoney() {
    const { editData, balanceNow } = this;
    if (!editData) return this.owedMoney;
    const { payways = [], main } = editData;
    const booked = plus(numberOf(main.favorMoney), ...payways.map(({ money }) => numberOf(money)));
    if (balanceNow === undefined || balanceNow >= booked) return 0;
    return minus(plus(booked, Math.max(0, -balanceNow)), this.favorMoney);
  }

  override async submit() {
    this.check();
    if (!(await this.isFavorMeant())) throw cancelled();
    await this.giveChange();
    return super.submit();
  }

  /** One press lets off the whole rest of a debt. How much of it that is can be said only where it is known. */
  private isFavorMeant() {
    const { favorMoney, balance = 0, isInDoubt } = this;
    const debt = isInDoubt ? 0 : -balance;
    const off = Math.min(favorMoney, debt);
    return off <= 0 || isLetOffMeant(off, debt, 3, 'deepDebtCutConfirm');
  }

  /** Whoever hands over more notes than he owes gets change, unless he leaves it with the shop. */
  private async giveChange() {
    const { cash, change = 0 } = this.changeAbove(this.dueMoney) ?? {};
    if (!cash || change === this.left) return;
    const answer = await askWhereMoneyGoes({
      money: change,
      name: this.party?.name,
      question: 'cashAboveDue',
      giveBack: `${t('giveChange')} ${moneyText(change)}`,
    });
    if (!answer) throw cancelled();
    if (answer === 'given') this.setAmount(minus(cash.value, change), cash.account);
    else this.left = change;
  }

  /** What somebody else let off can be read by who may not change it. */
  get mayLetOff() {
    return mayWipeChangeOff();
  }

  /** What he still owes once he has paid so much. */
  get restToWipe() {
    const { totalMoney, knownDebt } = this;
    return this.mayLetOff && totalMoney > 0 ? Math.max(0, minus(knownDebt, totalMoney)) : 0;
  }

  protected check() {
    if (this.favorMoney < 0) throw new Error(t('amountCantBeNegative'));
    this.checkFavorMoney();
    if (!this.paywaysItems.length && !this.favorMoney) throw new Error(t('enterAmountFirst'));
  }

  /** Only an owner gives more than is owed, or than the shop lets one wipe off a sale. */
  private checkFavorMoney() {
    const { favorMoney, balance, editData } = this;
    if (stores.userStore.isBoss() || favorMoney <= numberOf(editData?.main.favorMoney)) return;
    const limit = Number(stores.commonStore.systemParam.favor_money_ceil) || 0;
    const most = mostChange(limit, plus(Math.max(0, this.totalMoney), favorMoney));
    if (favorMoney > most) throw new Error(t('wipeZeroAtMost', { num: moneyText(most) }));
    if (balance === undefined) return;
    const left = Math.max(0, minus(-balance, Math.max(0, this.totalMoney)));
    if (favorMoney > left) throw new Error(t('letOffAtMost', { money: moneyText(left) }));
  }

  protected send(hashKey: string, savedId?: number) {
    const { totalMoney, favorMoney, paywaysItems: payways } = this;
    const main = {
      ...this.head(savedId),
      hashKey,
      srcType: BillRecordType.CollectionBill,
      totalNum: 0,
      totalMoney: 0,
      mainDiscount: 1,
      favorMoney,
      payways: totalMoney,
    };
    const fin = { balance: plus(totalMoney, favorMoney) };
    const form = { isPend: '0', main, details: [], payways, fin };
    return CustomerApiSvc.payForCollectMoney({ jsonParam: { ...form, ...this.answers } });
  }

  protected override resultOf(reply: PaymentReply) {
    return Object.assign(super.resultOf(reply), { favorMoney: this.favorMoney });
  }
}
