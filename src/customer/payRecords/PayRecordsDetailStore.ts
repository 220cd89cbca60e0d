import { makeAutoObservable, observableRef } from 'mobx';
import type { ChangedModel } from '../../bill/changes/SaleBillModifyRecordStore';
import type { BillFullPayWay } from '../../bill/details/BillFullRecord';
import type { BillResult } from '../../bill/editor/BillResult';
import { onlinePayIcon } from '../../bill/payment/onlinePayIcon';
import { isOnline, isWaiting } from '../../bill/payment/onlineWays';
import { RechargeBillSrcType } from '../../bill/RechargeBillSrcType';
import type { AccountIconType } from '../../components/icons/AccountIcons';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { DateUtl } from '../../core/numbers/DateUtl';
import { plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seenCustomer } from '../../core/rights/seenCustomer';
import { stores } from '../../core/stores';
import { couponsText } from '../../core/texts/couponsText';
import { HIDDEN } from '../../core/texts/hidden';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { GivenCoupon } from '../../marketing/coupons/held/GivenCoupon';
import { CustomerApiSvc, type PaymentRecord } from '../CustomerApiSvc';
import { canShowRecharge } from '../pay/canShowRecharge';
import type { MoneyKind } from '../pay/tellMoneyChanged';
import type { CustomerPayRecordsType } from './CustomerPayRecordsType';

export interface DetailRow {
  title: string;
  value: string;
  /** Leads to the customer or supplier. */
  isParty?: boolean;
  isMoney?: boolean;
  /** Leads to the coupons that came with the recharge. */
  isCoupons?: boolean;
  /** Of the wallet from which the money came. */
  icon?: AccountIconType;
}

const { customer, provider } = Features;

/** Recharges that nobody made: what they are, and that they aren't changed by hand. */
const GIVEN_BY_RULES: Record<number, { name: TextKey; refusal: TextKey } | undefined> = {
  [RechargeBillSrcType.referralReward]: { name: 'referralGift', refusal: 'noEditReferralReward' },
  [RechargeBillSrcType.billedCash]: { name: 'moneyRebate', refusal: 'billedCashNoEdit' },
};

const kinds: Record<
  CustomerPayRecordsType,
  {
    kind: Exclude<MoneyKind, 'time_card' | 'OPEN_SVIP'>;
    name: TextKey;
    edit: string;
    load: typeof loadRecharge;
    /** As what its changes are noted, where they are. */
    changes?: ChangedModel;
  }
> = {
  RECHARGE: {
    kind: 'recharge',
    name: 'billRecharge',
    load: loadRecharge,
    edit: customer.chargeEdit,
    changes: 'recharge_bill',
  },
  COLLECTMONEY: {
    kind: 'receipt',
    name: 'receiptBill',
    edit: customer.receiveMoney,
    changes: 'sales_bill',
    load: (id) =>
      CustomerApiSvc.searchCollectMoneyDetail({ wrapper: true, jsonParam: { id, isPend: 0 } }),
  },
  PAYMONEY: {
    kind: 'pay',
    name: 'billPayment',
    edit: provider.payingMoney,
    load: (id) => CustomerApiSvc.payMoneyDetail({ wrapper: true, id, jsonParam: { id } }),
  },
};

function loadRecharge(id: number) {
  return CustomerApiSvc.searchRechargeMoneyDetail({ wrapper: true, id, jsonParam: { id } });
}

/** One payment between the shop and somebody, and what can still be done with it. */
export class PayRecordsDetailStore {
  billDetail?: PaymentRecord = undefined;
  private readonly loads = new NewestRequest();

  constructor(
    readonly billType: CustomerPayRecordsType,
    readonly billId: number,
  ) {
    makeAutoObservable<PayRecordsDetailStore, 'loads'>(this, {
      billDetail: observableRef,
      loads: false,
    });
  }

  load() {
    return this.loads.apply(kinds[this.billType].load(this.billId), ({ data }) => {
      this.billDetail = data;
    });
  }

  get kind() {
    return kinds[this.billType].kind;
  }

  get changes() {
    return kinds[this.billType].changes;
  }

  get main(): Partial<PaymentRecord['main']> {
    return this.billDetail?.main ?? {};
  }

  get isCurrentShopBill() {
    return String(this.main.shopId) === String(stores.commonStore.shopId);
  }

  private get onlineWays(): BillFullPayWay[] {
    return (this.billDetail?.payways ?? []).filter(isOnline);
  }

  get isOnlinePay() {
    return this.onlineWays.length > 0;
  }

  /** What the customer hasn't paid yet. */
  get openMoney() {
    const open = this.onlineWays.filter(isWaiting);
    return plus(0, ...open.map(({ money }) => Number(money)));
  }

  get isCancellation() {
    return this.main.flag === -1;
  }

  /** It can be changed and cancelled here; whoever may not do it hears on the attempt who can. */
  get isOpen() {
    return Boolean(this.billDetail) && !this.isCancellation && this.isCurrentShopBill;
  }

  get editRight() {
    return kinds[this.billType].edit;
  }

  get billGivenCoupons(): GivenCoupon[] {
    return this.billDetail?.billGivenCoupons ?? [];
  }

  /** What the customer got, gift money included. */
  get creditedMoney() {
    const { rechargeMoney, giftsMoney } = this.main;
    return plus(Number(rechargeMoney) || 0, Number(giftsMoney) || 0);
  }

  get canShowOrderShowcase() {
    const isInForce = Boolean(this.billDetail) && !this.isCancellation;
    const isRecharge = this.kind === 'recharge';
    return isRecharge && isInForce && canShowRecharge(this.creditedMoney, this.main.proDate ?? '');
  }

  private get givenByRule() {
    return this.kind === 'recharge' ? GIVEN_BY_RULES[Number(this.main.srcType)] : undefined;
  }

  /** What forbids to change it, whoever asks. */
  get editRefusal(): TextKey | undefined {
    if (this.kind !== 'recharge') return undefined;
    if (this.givenByRule) return this.givenByRule.refusal;
    const { isFixedMoney, scoreTimesFlag } = this.main;
    const reasons: [boolean, TextKey][] = [
      [Boolean(isFixedMoney), 'fixedTierRechargeNoEdit'],
      [stores.commonStore.systemParam.recharge_rule_fixed_money === '1', 'fixedRechargeRuleNoEdit'],
      [Boolean(scoreTimesFlag), 'mulScoreBillCantEdit'],
    ];
    return reasons.find(([holds]) => holds)?.[1];
  }

  /** The saved bill as those know it who wait for its money. */
  get result() {
    const { id: val, billNo, compId: customerID } = this.main;
    return { val, billNo, customerID } as BillResult;
  }

  /** The rows of the page, in groups. */
  get items(): DetailRow[][] {
    if (!this.billDetail) return [];
    const { billNo = '', proDate, rem, vxCaption = {}, createdDate } = this.main;
    const isSupplier = this.kind === 'pay';
    const seesParty = !isSupplier || PermissionSvc.hasGeneralPermission(Generals.provider);
    const supplier = seesParty ? (vxCaption.compId ?? '') : HIDDEN;
    const { compPhone } = this.billDetail.vxCaption ?? {};
    return [
      [
        { title: t('billKind'), value: t(this.givenByRule?.name ?? kinds[this.billType].name) },
        { title: t('billno'), value: billNo },
        {
          title: t(isSupplier ? 'provider' : 'customer'),
          value: isSupplier ? supplier : seenCustomer(vxCaption.compId),
          isParty: seesParty,
        },
        ...(compPhone && seesParty ? [{ title: t('phone'), value: compPhone }] : []),
      ],
      [...this.moneyRows, ...this.wayRows],
      [
        { title: t('shop'), value: vxCaption.shopId ?? '' },
        { title: t('operator'), value: vxCaption.ownerId ?? '' },
        { title: t('businessTime'), value: DateUtl.dateText(proDate) },
        { title: t('createdTime'), value: DateUtl.dateTimeText(createdDate) },
        { title: t('remark'), value: rem ?? '' },
      ],
    ];
  }

  private get moneyRows(): DetailRow[] {
    const { rechargeMoney, giftsMoney, giftsScore, favorMoney } = this.main;
    const money = (title: TextKey, value: unknown) => ({
      title: t(title),
      value: moneyText(Number(value) || 0),
      isMoney: true,
    });
    const { payMoney } = this.billDetail ?? {};
    if (this.kind === 'pay') return payMoney === undefined ? [] : [money('actualPaying', payMoney)];
    if (this.kind === 'receipt') {
      const received = (this.billDetail?.payways ?? []).map((way) => Number(way.money));
      return [money('receivedShort', plus(0, ...received)), money('favorMoney', favorMoney)];
    }
    const coupons = this.billGivenCoupons.length;
    return [
      money('rechargeMoney', rechargeMoney),
      money('giftMoneyShort', giftsMoney),
      ...(Number(giftsScore) ? [{ title: t('giftPoints'), value: String(giftsScore) }] : []),
      ...(coupons
        ? [{ title: t('giveCoupons'), value: couponsText(coupons), isCoupons: true }]
        : []),
    ];
  }

  private get wayRows(): DetailRow[] {
    return (this.billDetail?.payways ?? []).map((way) => {
      const { vxCaption, money, payFlag } = way;
      const state = payFlag === 1 ? '' : ` (${t(payFlag === 2 ? 'isRefund' : 'notPaidYet')})`;
      return {
        title: vxCaption?.accountId ?? t('payway'),
        value: moneyText(Number(money)) + state,
        icon: onlinePayIcon([way]),
      };
    });
  }
}
