import {
  action,
  computed,
  makeObservable,
  observable,
  observableRef,
  reaction,
  runInAction,
} from 'mobx';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { NumberUtl } from '../../core/numbers/NumberUtl';
import { GO_ON } from '../../core/saving/asSeen';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { counted } from '../../core/texts/punctuation';
import { AppLogger } from '../../core/usage/AppLogger';
import type { GivenCoupon } from '../../marketing/coupons/held/GivenCoupon';
import { askTwice } from '../../net/askTwice';
import { cancelled } from '../../net/cancelled';
import type { KZError } from '../../net/KZError';
import { NetErrorType } from '../../net/NetErrorType';
import {
  CustomerApiSvc,
  type PaymentRecord,
  type PaymentReply,
  type RechargeCoupon,
  type RechargeGift,
} from '../CustomerApiSvc';
import { hasCard } from '../card/hasCard';
import { CustomerPayStore, numberOf, type PaidParty } from './CustomerPayStore';
import type { Entries } from './enterAgain';
import { partyBalance } from './partyBalance';

/** A tier of the shop's rule: what is paid, and what comes with it. */
export interface RechargeTier {
  num: number | string;
  value?: number | string;
  score?: number | string;
  desc?: string;
}

export interface ChosenTier {
  fixedRechargeRuleItem?: RechargeTier;
  /** The rule that the tier belongs to. */
  rechargeEventId?: number;
}

/** What the rule adds to the amount that is typed. */
interface Proposal {
  id?: number;
  money: number;
  score: number;
  /** What of the amount pays debts, and brings nothing. */
  paidDebt?: number;
  /** What brings him to the tier that he misses because of them. */
  moneyForTier?: number;
}

const NO_GIFT: RechargeGift = { flag: 0 };
const NOTHING: Proposal = { money: 0, score: 0 };
/** Where customers have no points, a rule that names some gives none. */
const scoreOf = ({ score }: { score?: number | string }) =>
  stores.commonStore.useScore ? numberOf(score) : 0;

/** Takes gift money back, and moves no other money. */
const GIFT_TAKEN_BACK = 3;

/** A customer pays in for later purchases, and gets something on top. */
export class RechargeStore extends CustomerPayStore {
  readonly kind = 'recharge';
  fixedRechargeRuleItem?: RechargeTier = undefined;
  /** What the shop gives for the amount, to whoever may have coupons. */
  private plannedCoupons: RechargeCoupon[] = [];
  enableGiftCoupon = true;
  private proposal: Proposal = NOTHING;
  /** What the user wrote over the proposal. */
  private ownMoney?: number = undefined;
  private ownScore?: number = undefined;
  private asking?: Promise<void>;
  /** Nobody knows what the rule adds to the amount. */
  private isGiftUnread = false;
  private areCouponsKnown = false;
  /** The amount of the edited bill, to which its gift belongs. */
  private savedMoney = 0;
  private isReadingAnew = false;
  private readonly proposals = new NewestRequest();
  private readonly couponPlans = new NewestRequest();

  constructor(party?: PaidParty, billId?: number, tier: ChosenTier = {}) {
    super(party, billId);
    this.followTier(tier);
    makeObservable<RechargeStore, 'plannedCoupons' | 'proposal' | 'ownMoney' | 'ownScore'>(this, {
      fixedRechargeRuleItem: observableRef,
      takeTier: action,
      plannedCoupons: observableRef,
      enableGiftCoupon: observable,
      proposal: observableRef,
      ownMoney: observable,
      ownScore: observable,
      giftMoney: computed,
      giftScore: computed,
      takeMoneyForTier: action,
      giftMoneyChange: action,
      giftScoreChange: action,
      giftCouponChange: action,
    });
  }

  private followTier({ fixedRechargeRuleItem: tier, rechargeEventId: id }: ChosenTier) {
    this.fixedRechargeRuleItem = tier;
    if (!tier) return;
    this.proposal = { ...this.proposal, id, money: numberOf(tier.value), score: scoreOf(tier) };
  }

  /** Another one is chosen: its amount is due where the former one stood, and the rest of the form stays. */
  takeTier(tier: ChosenTier) {
    const [place, ...others] = this.accounts.filled;
    this.touch();
    this.followTier(tier);
    this.ownMoney = undefined;
    this.ownScore = undefined;
    this.accounts.close();
    this.accounts.open();
    if (place && !others.length) this.accounts.tap(place.account.id);
  }

  get giftMoney() {
    return this.ownMoney ?? this.proposal.money;
  }

  get giftScore() {
    return this.ownScore ?? this.proposal.score;
  }

  get totalMoneyAndGiftMoney() {
    return plus(this.totalMoney, this.giftMoney);
  }

  protected override get creditedMoney() {
    return this.totalMoneyAndGiftMoney;
  }

  /** What he owes is paid first, where the server does it so. */
  get paidDebt() {
    return Math.max(0, Math.min(this.totalMoney, numberOf(this.proposal.paidDebt)));
  }

  /** The rest, which alone brings something. */
  get rechargedMoney() {
    return minus(this.totalMoney, this.paidDebt);
  }

  /** What has to be paid for the tier that he misses because of his debts. */
  get moneyForTier() {
    return numberOf(this.proposal.moneyForTier);
  }

  takeMoneyForTier() {
    const { accounts, moneyForTier, totalMoney } = this;
    const account = accounts.filled[0]?.account ?? accounts.usual;
    const added = minus(moneyForTier, totalMoney);
    if (account) this.setAmount(plus(accounts.amountOn(account), added), account);
  }

  get submitBtnTitle() {
    const { giftMoney } = this;
    const bonus = giftMoney ? counted(t('includeBonus') + moneyText(giftMoney)) : '';
    return `${t('confirmRecharge')} ${moneyText(this.totalMoneyAndGiftMoney)}${bonus}`;
  }

  /** Only the amount of the chosen tier can be paid. */
  get isOffTier() {
    const { fixedRechargeRuleItem: tier } = this;
    return Boolean(tier) && this.totalMoney !== Number(tier?.num);
  }

  override get refusal() {
    if (this.isOffTier) return t('paymentAmountMustMatchSelectedTier');
    // The rest is no tier.
    if (this.fixedRechargeRuleItem && this.paidDebt)
      return t('debtBeforeTier', { money: moneyText(this.paidDebt) });
    // What was recharged may lie apart from them.
    return stores.commonStore.keepsDebtApart ? undefined : super.refusal;
  }

  /** What the edited bill brought its customer. */
  get billGivenCoupons(): GivenCoupon[] {
    return this.editData?.billGivenCoupons ?? [];
  }

  /** Some were taken back meanwhile. What is typed stays. */
  async reloadGivenCoupons() {
    const { billGivenCoupons } = await this.loadBill(Number(this.billId));
    runInAction(() => {
      if (this.editData) this.editData = { ...this.editData, billGivenCoupons };
    });
  }

  private get mayHaveCoupons() {
    const isForAll = stores.commonStore.businessParams.rofa_coupon_owner_mode === '1';
    return isForAll || hasCard(this.balanceInfo);
  }

  get complimentaryCouponEnable() {
    return this.rechargedMoney > 0 && this.mayHaveCoupons;
  }

  get coupons() {
    return this.mayHaveCoupons ? this.plannedCoupons : [];
  }

  /** Only a member card is missing for them. */
  get missesCoupons() {
    const isKnown = Boolean(this.balanceInfo);
    return isKnown && !this.mayHaveCoupons && this.plannedCoupons.length > 0;
  }

  /** Whether all is booked as gift money; an edited bill keeps its way. */
  private get isAllIn() {
    const { rechargeMoney } = this.editData?.main ?? {};
    if (rechargeMoney === undefined) {
      return stores.commonStore.businessParams.recharge_allin_give_account === '1';
    }
    return !numberOf(rechargeMoney) && Boolean(this.editData?.payways?.length);
  }

  protected override get fixedMoney() {
    const { fixedRechargeRuleItem: tier } = this;
    return tier && numberOf(tier.num);
  }

  /** From now on gift and coupons follow the amount. A loaded bill keeps its own until it changes. */
  setupObs() {
    return [
      reaction(
        () => [this.totalMoney, this.party?.id].join(),
        () => {
          if (!this.isReadingAnew) this.asking = this.applyForRechargeMoney();
        },
        // An amount can be there already: people type while the accounts load.
        { fireImmediately: !this.isEdit },
      ),
      reaction(
        () => [this.rechargedMoney, this.proDate, this.complimentaryCouponEnable],
        () => this.loadCoupon(),
        { fireImmediately: true },
      ),
    ];
  }

  protected loadBalance(custId: number) {
    return this.customerBalance(custId);
  }

  protected async loadBill(id: number) {
    return (
      await CustomerApiSvc.searchRechargeMoneyDetail({ wrapper: true, id, jsonParam: { id } })
    ).data;
  }

  protected override takeOver(bill: PaymentRecord) {
    super.takeOver(bill);
    this.savedMoney = this.totalMoney;
    const { giftsMoney, giftsScore, rechargeEventId, paidDebt } = bill.main;
    const money = numberOf(giftsMoney) - (this.isAllIn ? this.totalMoney : 0);
    const score = numberOf(giftsScore);
    const isByRule = Boolean(rechargeEventId);
    const byRule = isByRule ? { id: Number(rechargeEventId), money, score } : NOTHING;
    this.proposal = { ...byRule, paidDebt };
    this.ownMoney = isByRule ? undefined : money || undefined;
    this.ownScore = isByRule ? undefined : score || undefined;
    this.enableGiftCoupon = Number(bill.giveCoupons) === 1;
  }

  /** What the rule adds follows the amount, and isn't entered. */
  protected override get entries(): Entries {
    const { ownMoney, ownScore, enableGiftCoupon } = this;
    return {
      ...super.entries,
      giftMoney: {
        name: t('giftMoneyShort'),
        value: ownMoney,
        text: moneyText(this.giftMoney),
        enter: () => {
          this.ownMoney = ownMoney;
        },
      },
      giftScore: {
        name: t('giftPoints'),
        value: ownScore,
        text: String(this.giftScore),
        enter: () => {
          this.ownScore = ownScore;
        },
      },
      coupons: {
        name: t('giveCoupons'),
        value: enableGiftCoupon,
        enter: () => {
          this.enableGiftCoupon = enableGiftCoupon;
        },
      },
    };
  }

  protected override async readAnew() {
    this.isReadingAnew = true;
    try {
      const news = await super.readAnew();
      // Both people's amounts together bring something else.
      if (this.totalMoney !== this.savedMoney) await this.applyForRechargeMoney();
      return news === GO_ON && this.isGiftUnread ? [] : news;
    } finally {
      this.isReadingAnew = false;
    }
  }

  giftMoneyChange(text: string) {
    this.touch();
    this.ownMoney = NumberUtl.toFixed(numberOf(text), stores.commonStore.priceScale);
  }

  giftScoreChange(text: string) {
    this.touch();
    this.ownScore = numberOf(text);
  }

  giftCouponChange(isOn: boolean) {
    this.touch();
    this.enableGiftCoupon = isOn;
  }

  async loadCoupon() {
    const { rechargedMoney: money, proDate } = this;
    const isOffered = money > 0 && !this.billGivenCoupons.length;
    const request = isOffered
      ? askTwice(() => CustomerApiSvc.getGiftsCoupon(money, proDate))
      : Promise.resolve([]);
    this.areCouponsKnown = false;
    try {
      await this.couponPlans.apply(request, (coupons) => {
        this.areCouponsKnown = true;
        this.plannedCoupons = coupons;
      });
    } catch (error) {
      AppLogger.logDefault(`客户充值->送券加载失败 ${(error as Error).message}`);
    }
  }

  /** Asks what the shop's rule adds, and what he owes. What the user wrote himself stays. */
  async applyForRechargeMoney() {
    const { totalMoney } = this;
    const main = { ...this.head(), rechargeMoney: totalMoney };
    const fin = { balance: totalMoney };
    const jsonParam = { isPend: '0', main, payways: this.paywaysItems, fin };
    const ask = () => CustomerApiSvc.applyForRechargeMoney({ jsonParam });
    const failed = (error: KZError) => {
      AppLogger.logDefault(`客户充值-> 按规则加载赠金金额失败 ${error.message}`);
      return error.type === NetErrorType.BusinessError ? { data: NO_GIFT } : undefined;
    };
    // Money that is paid out takes along what it had brought.
    const request = totalMoney
      ? ask()
          .catch((error) => failed(error) ?? ask())
          .catch(failed)
      : Promise.resolve({ data: NO_GIFT });
    await this.proposals.apply(request, (reply) => {
      const data = reply?.data ?? NO_GIFT;
      const { paidDebt, moneyForTier } = data;
      if (this.fixedRechargeRuleItem) {
        this.proposal = { ...this.proposal, paidDebt };
        return;
      }
      this.isGiftUnread = !reply;
      const isGiven = Number(data?.flag) === 1;
      const gift = isGiven
        ? { id: data.id, money: numberOf(data.cashMoney), score: scoreOf(data) }
        : NOTHING;
      this.proposal = { ...gift, paidDebt, moneyForTier };
    });
  }

  /** The gift belongs to the amount. */
  override async settled() {
    await this.asking;
    if (this.isGiftUnread) await this.applyForRechargeMoney();
  }

  override async submit() {
    await this.settled();
    const isOwn = this.ownMoney !== undefined && this.ownScore !== undefined;
    if (this.isGiftUnread && !isOwn) {
      const goesOn = await asyncConfirmAlert({
        message: t('giftUnread'),
        confirmBtnTxt: t('continue'),
        showCancelBtn: true,
      });
      if (!goesOn) throw cancelled();
    }
    const saved = await super.submit();
    EventBus.emit(EventTypes.SYNC_RECHARGE_BILL, { billId: saved.data.val });
    return saved;
  }

  protected override resultOf(reply: PaymentReply) {
    const result = super.resultOf(reply);
    // What comes online isn't there yet.
    if (reply.balance === undefined || this.waiting.length) return result;
    const { balance, storedBalance, giftBalance } = reply;
    const balanceInfo = { ...this.balanceInfo, balance, storedBalance, giftBalance };
    return Object.assign(result, { balance: partyBalance({ kind: this.kind, balanceInfo }) });
  }

  protected check() {
    const { giftMoney, giftScore, refusal } = this;
    if (refusal) throw new Error(refusal);
    if (!this.paywaysItems.length && !giftMoney && !giftScore) {
      throw new Error(t('enterAmountFirst'));
    }
  }

  formData(hashKey: string, savedId?: number) {
    const { totalMoney, giftMoney, giftScore, proposal, isAllIn, paywaysItems: payways } = this;
    const isByRule = giftMoney === proposal.money && giftScore === proposal.score;
    const main = {
      ...this.head(savedId),
      hashKey,
      rechargeMoney: isAllIn ? 0 : totalMoney,
      giftsMoney: isAllIn ? this.totalMoneyAndGiftMoney : giftMoney,
      giftsScore: giftScore,
      ...(giftMoney < 0 && !payways.length && { srcType: GIFT_TAKEN_BACK }),
      ...(isByRule && proposal.id && { rechargeEventId: proposal.id }),
    };
    // The server knows the plans too: where they can't be learnt in time, it decides alone.
    const mayBring = this.areCouponsKnown
      ? this.coupons.length > 0
      : this.complimentaryCouponEnable;
    const givesCoupons = this.enableGiftCoupon && (this.isEdit || mayBring);
    const fin = { balance: this.totalMoneyAndGiftMoney };
    return {
      isPend: '0',
      main,
      payways,
      fin,
      ...this.answers,
      ...(givesCoupons && { giveCoupons: 1 }),
    };
  }

  protected send(hashKey: string, savedId?: number) {
    return CustomerApiSvc.payForRechargeMoney({ jsonParam: this.formData(hashKey, savedId) });
  }
}
