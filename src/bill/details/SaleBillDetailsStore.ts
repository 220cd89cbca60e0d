import { action, computed, makeObservable, observable, observableRef, when } from 'mobx';
import type { AccountIconType } from '../../components/icons/AccountIcons';
import { NewestRequest } from '../../core/loading/NewestRequest';
import { minus, plus, times } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { bracketed, captioned, counted } from '../../core/texts/punctuation';
import { BillRecordType } from '../BillRecordType';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import {
  BillCopyAsOptions,
  type CopyAsOption,
  SaleBillCopyAsOptions,
} from '../copyAs/BillCopyAsOptions';
import { copiedLines, DELETED } from '../copyAs/copiedLines';
import { copyAsTargets } from '../copyAs/copyAsTargets';
import { giftsBack } from '../giftsBack';
import { UN_PAY_ONLINE_TYPEID } from '../PayTypes';
import { OnlinePayModel } from '../payment/OnlinePayModel';
import { OnlinePayType } from '../payment/OnlinePayType';
import { onlinePayIcon } from '../payment/onlinePayIcon';
import { isOnline, isPaidOnline, isWaiting, onlineWayOf } from '../payment/onlineWays';
import { payWayName } from '../payWayName';
import { receivedMoney } from '../receivedMoney';
import type { CancellableBill } from '../refund/cancelSavedBill';
import { isExchange, isReturn } from '../returnTags';
import { BillDetailsSvc } from './BillDetailsSvc';
import type { BillFullPayWay, BillFullRecord } from './BillFullRecord';
import {
  type BillDetailsFooterOption,
  BillDetailsFooterOptions,
  type BillDetailsNavOption,
  BillDetailsNavOptions,
} from './billOptions';
import { linesByStyle } from './linesByStyle';

/** An amount of the bill with what it consists of. */
export interface SummaryBlock {
  title: string;
  value: number | string;
  items?: (string | SummaryRow)[];
  /** Shown highlighted. */
  hl?: boolean;
}

export interface SummaryRow {
  title: string;
  value?: number | string;
  hl?: boolean;
  accountIconType?: AccountIconType;
}

const VOUCHER_PLATFORM = 'DYLK';
/** An order that a customer made himself. */
const ORDER_OF_CUSTOMER = 1112;

const paid = (way: string, money: unknown) => captioned(way, moneyText(Number(money)), ':');

/** One saved sale: everything that its page shows and offers. */
export class SaleBillDetailsStore {
  billItem?: BillFullRecord = undefined;
  private readonly loads = new NewestRequest();

  constructor(
    readonly billId: number,
    readonly finIoId?: number,
  ) {
    makeObservable(this, {
      billItem: observableRef,
      billId: observable,
      spuData: computed,
      navOptions: computed,
      footerOptions: computed,
      copyAsOptions: computed,
      setBillItem: action,
    });
  }

  load() {
    return this.loads.apply(BillDetailsSvc.load(this.billId, this.finIoId), (record) =>
      this.setBillItem(record),
    );
  }

  /** Waits for an answer that is under way: until then the bill is shown as it was. */
  readToEnd() {
    return when(() => !this.loads.isRunning);
  }

  /** After a change that was made elsewhere. */
  updateBillItem() {
    return this.load();
  }

  setBillItem(record: BillFullRecord) {
    this.billItem = record;
  }

  async restore(tenantSpuIds: string) {
    await BillDetailsSvc.restore(tenantSpuIds);
  }

  get main() {
    return this.billItem?.main;
  }

  get fin() {
    return this.billItem?.fin;
  }

  get details() {
    return this.billItem?.details ?? [];
  }

  get billGivenCoupons() {
    return this.billItem?.billGivenCoupons ?? [];
  }

  private get payways() {
    return this.billItem?.payways ?? [];
  }

  get isCurrShopBill() {
    return this.main?.shopId === stores.commonStore.shopId;
  }

  get isMallBill() {
    return this.main?.srcType === BillRecordType.AgentBill;
  }

  /** The bill itself takes goods back that another one sold. */
  private get isReturnBill() {
    return this.main?.srcType === BillRecordType.SaleReturnBill;
  }

  get isReturn() {
    return Boolean(this.main && isReturn(BillType.SALE, this.main));
  }

  get title(): TextKey {
    if (this.main && isExchange(this.main)) return 'exchangeBill';
    return this.isReturn ? 'returnBillDetails' : 'saleBillDetails';
  }

  /** On whichever way. */
  get totalPayMoney() {
    const { payMoney, storeValueCost, giftPayMoney } = this.fin ?? {};
    return receivedMoney({
      ...this.main,
      payMoney,
      storedPaid: storeValueCost,
      giftPaid: giftPayMoney,
      grouponPaid: this.billItem?.billGroupon?.deductionMoney,
    });
  }

  get canShowOrderShowcase() {
    return this.main?.flag === 1 && !this.isReturn && this.totalPayMoney > 0;
  }

  get containOnlinePay() {
    return this.payways.some(isOnline);
  }

  /** Money that went back isn't to come any more, nor what the customer has brought in cash since. */
  private get unpaidOnlineWay() {
    const { settledLater, unpaidMoney } = this.main ?? {};
    return settledLater && !unpaidMoney ? undefined : this.payways.find(isWaiting);
  }

  /** What has to be known of it before it is cancelled. */
  get cancellable(): CancellableBill | undefined {
    const { billItem: bill, main } = this;
    if (!bill || !main) return undefined;
    const online = onlineWayOf(this.payways);
    const wasScanned = Number(online?.typeId) !== UN_PAY_ONLINE_TYPEID;
    return {
      key: main.id,
      ver: main.ver,
      createdBy: main.createdBy,
      isSold: main.isSold,
      billNo: main.billNo,
      compId: main.compId,
      isCurrShopDocuments: this.isCurrShopBill,
      payways: bill.payways,
      balance: bill.fin?.balance,
      prepaid: main.prepaid,
      offDebtMoney: main.offDebtMoney,
      verified: main.verified,
      logisNo: main.logisNo,
      containOnlinePay: this.containOnlinePay,
      onlinePayFlag: online?.payFlag,
      onlinePayMoney: online?.money,
      onlinePayType: wasScanned ? undefined : OnlinePayType.UnCodeScan,
      usedCoupon: Boolean(bill.coups?.length),
      hasGrantCoupon: Boolean(bill.billGivenCoupons?.length),
      hasBillGroupon: Boolean(bill.billGroupon),
      hasBilledCash: bill.billedCash?.flag === 1,
    };
  }

  get spuData() {
    return linesByStyle(this.details);
  }

  get sumItems(): SummaryBlock | undefined {
    const { origPriceSum, salesNum = 0, backNum = 0, totalNum } = this.main ?? {};
    if (!origPriceSum) return undefined;
    const { sales, back, total = 0 } = origPriceSum;
    return {
      title: t('合计') + counted(totalNum),
      value: moneyText(total),
      items: [
        ...(sales ? [{ title: t('销售') + counted(salesNum), value: moneyText(sales) }] : []),
        ...(back
          ? [{ title: t('退货') + counted(times(backNum, -1)), value: moneyText(back) }]
          : []),
      ],
    };
  }

  get favorItems(): SummaryBlock | undefined {
    const { total = 0, items } = this.main?.benefits ?? {};
    if (!items || !Number(total)) return undefined;
    return {
      // Goods that come back bring theirs back too.
      title: t(total > 0 ? '优惠总额' : 'discountTakenBack'),
      value: moneyText(times(total, -1)),
      hl: total > 0,
      items: items.map(({ title, money }) => ({
        title,
        value: moneyText(times(money, -1)),
        hl: money > 0,
      })),
    };
  }

  get scoreItems(): SummaryBlock | undefined {
    if (!this.main || this.isReturnBill) return undefined;
    return {
      title: t('本单产生积分'),
      value: this.main.score ?? 0,
      items: this.billItem?.scoreDigest ?? [],
    };
  }

  /** What was to be paid, with what came on top of the goods: debts and credit of earlier bills, too. */
  get dueItem(): SummaryBlock {
    const { totalMoney = 0, otherCost, verified } = this.main ?? {};
    const notGiven = plus(this.main?.neverPaid ?? 0, this.main?.offDebtMoney ?? 0);
    return {
      title: t(this.isReturn ? '应退' : '应收'),
      value: moneyText(this.isReturn ? Math.abs(totalMoney) : totalMoney),
      items: [
        ...(otherCost ? [{ title: t('otherCost'), value: moneyText(otherCost) }] : []),
        ...(verified
          ? [{ title: t('includedEarlierBills'), value: moneyText(times(verified, -1)) }]
          : []),
        ...(this.rounding ? [{ title: t('rounding'), value: moneyText(this.rounding) }] : []),
        ...(notGiven && this.isReturn
          ? [{ title: t('neverPaidOfReturn'), value: moneyText(notGiven) }]
          : []),
      ],
    };
  }

  /** What the shop's smallest coin takes off a sale, or adds to it. */
  private get rounding() {
    const { main } = this;
    const { totalMoney = 0, origPriceSum, benefits, otherCost = 0, verified = 0 } = main ?? {};
    const listed = origPriceSum?.total;
    if (!listed || !benefits || totalMoney <= 0 || main?.hasTimesCardDeduction) return 0;
    const goods = minus(listed, benefits.total ?? 0);
    const money = minus(totalMoney, goods, otherCost, -verified);
    // Not every server names all that a bill holds, and no rounding comes to a whole one.
    return Math.abs(money) < 1 ? money : 0;
  }

  /** What the customer still owes of it. */
  get unpaidItem(): SummaryBlock | undefined {
    const { unpaidMoney, movedDebt } = this.main ?? {};
    if (!unpaidMoney) return undefined;
    return {
      title: t('owe'),
      value: moneyText(unpaidMoney),
      items: movedDebt ? [{ title: t('movedDebt'), value: moneyText(movedDebt) }] : [],
      hl: true,
    };
  }

  /** What was received, and on which ways. */
  get realPayItem(): SummaryBlock {
    const { storeValueCost, giftPayMoney } = this.fin ?? {};
    const plain = [...this.payways, ...giftsBack(this.payways, storeValueCost, giftPayMoney)]
      .filter((way) => !isOnline(way))
      .map((way) => paid(payWayName(way) ?? '', way.money))
      .join('; ');
    const { prepaid, hasTimesCardDeduction, timesCardDeductionMoney, timesCardDeductionNum } =
      this.main ?? {};
    const repaid = this.isReturn ? 0 : this.main?.offDebtMoney;
    const uses = t('usesOf', { num: timesCardDeductionNum });
    const byCard =
      paid(t('timesCardDeduction'), timesCardDeductionMoney ?? 0) + counted(`-${uses}`);
    return {
      title: t(this.isReturn ? '实退' : '实收'),
      value: moneyText(Math.abs(this.totalPayMoney)),
      items: [
        ...(plain ? [plain] : []),
        ...this.voucherWays,
        ...(prepaid ? [paid(t('paidByDeposit'), prepaid)] : []),
        ...this.payways.filter(isOnline).map((way) => this.onlineRow(way)),
        ...(hasTimesCardDeduction ? [byCard] : []),
        ...(repaid ? [paid(t('oldDebtPaid'), repaid)] : []),
      ],
    };
  }

  private onlineRow(way: BillFullPayWay): SummaryRow {
    const title = paid(payWayName(way) ?? '', way.money);
    if (Number(way.payFlag) !== 1) return { title: title + counted(way.vxCaption?.payFlag) };
    return {
      title: title + counted(captioned(t('onlinePayBillNo'), this.fin?.payBillNo ?? 0, ':')),
      accountIconType: onlinePayIcon([way]),
    };
  }

  private get voucherWays() {
    const { platform, deductionMoney = 0, label } = this.billItem?.billGroupon ?? {};
    if (!deductionMoney) return [];
    const title = t(platform === VOUCHER_PLATFORM ? 'Tiktok voucher credit' : 'voucherDeduction');
    return [paid(title, deductionMoney) + (label ? bracketed(label) : '')];
  }

  get navOptions(): BillDetailsNavOption[] {
    const { main } = this;
    if (!main || main.srcType === BillRecordType.PrePayBill) return [];
    const { SHARE, COPY, INVALID, MODIFY_RECORD, PRINT_TAG, PREVIEW_BILL } = BillDetailsNavOptions;
    const { HAND_OUT, EXPRESS_SHIPPING } = BillDetailsNavOptions;
    const staff = this.billItem?.canChangeStaff ? [BillDetailsNavOptions.CHANGE_STAFF] : [];
    const isInForce = main.flag === 1;
    const left = copiedLines(BillCopyAsOptions.SALE_BILL, this.details);
    const copy = left.length || !this.details.length ? [COPY] : [];
    if (Number(main.hasTimesCardDeduction) === 1) return isInForce ? [...staff, INVALID] : [];
    if (this.isMallBill) return [SHARE];
    const canShip = main.compId > 0 && stores.commonStore.showLogistics;
    return [
      ...(isInForce ? [SHARE, ...copy, INVALID] : copy),
      ...staff,
      MODIFY_RECORD,
      ...(this.printTag()?.[1] ? [PRINT_TAG] : []),
      PREVIEW_BILL,
      ...(this.billItem?.goodsToHandOut?.length ? [HAND_OUT] : []),
      ...(canShip ? [EXPRESS_SHIPPING] : []),
    ];
  }

  get copyAsOptions(): CopyAsOption[] {
    const { billItem } = this;
    // Of a cancelled sale nothing comes back.
    const options = SaleBillCopyAsOptions.filter(
      (option) => option !== BillCopyAsOptions.EXCHANGE || billItem?.canRefund,
    );
    return copyAsTargets(options, billItem?.details);
  }

  private get canRefund() {
    if (!PermissionSvc.hasPermission(Features.sale.refund)) return false;
    if (!this.details.length) return this.payways.some(isPaidOnline);
    const hasLeft = this.details.some(({ num, returnNum = 0 }) => num > 0 && num > returnNum);
    return Boolean(this.billItem?.canRefund) && hasLeft;
  }

  private get isOfEditableKind() {
    const main = this.main as NonNullable<typeof this.main>;
    const { srcType, subType, relBillId } = main;
    const isFixed =
      srcType === BillRecordType.BrandMallBill ||
      srcType === BillRecordType.PrePayBill ||
      (srcType === BillRecordType.OrderBill && (subType === ORDER_OF_CUSTOMER || relBillId)) ||
      this.isReturnBill ||
      this.isMallBill;
    const isOfCard = Number(main.hasTimesCardDeduction) === 1;
    return !isFixed && !isOfCard;
  }

  /** Why a sale can't be edited whose kind can; empty while it can. */
  get editObstacle() {
    const { main } = this;
    if (main?.flag !== 1 || !this.isOfEditableKind) return '';
    if (Number(main.returnFlag) > 0) return t('notEditedSinceReturn');
    if (main.verifyBillNo || Number(main.verifiedBy) > 0) return t('notEditedSinceSettled');
    if (this.billItem?.billGroupon) return t('notEditedWithVoucher');
    if (!this.containOnlinePay) return '';
    if (this.payways.some(isPaidOnline)) return t('notEditedOnline');
    return t(this.unpaidOnlineWay ? 'cancelToPayOtherwise' : 'notEditedSinceSettled');
  }

  get footerOptions(): BillDetailsFooterOption[] {
    const { main } = this;
    if (main?.flag !== 1) return [];
    const { SHARE_ORDER, TICKET, PAY, REFUND, EXCHANGE, PRINT, EDIT } = BillDetailsFooterOptions;
    const isBrandMall = main.srcType === BillRecordType.BrandMallBill;
    const hasTicket = !isBrandMall && stores.commonStore.enableElectronTicket && main.compId > 0;
    const canCopyAs = this.navOptions.includes(BillDetailsNavOptions.COPY);
    const canPay = !isBrandMall && this.unpaidOnlineWay && !this.isReturnBill;
    return [
      ...(this.canShowOrderShowcase ? [SHARE_ORDER] : []),
      ...(hasTicket ? [TICKET] : []),
      ...(canPay ? [PAY] : []),
      ...(this.canRefund ? [REFUND] : []),
      ...(canCopyAs && this.copyAsOptions.includes(BillCopyAsOptions.EXCHANGE) ? [EXCHANGE] : []),
      PRINT,
      ...(this.isOfEditableKind && !this.editObstacle ? [EDIT] : []),
    ];
  }

  get onlinePayModel() {
    const model = new OnlinePayModel();
    if (!this.main) return model;
    return Object.assign(model, {
      billId: this.main.id,
      billType: BillType.SALE,
      billSubType: BillSubType.SALE,
      containOnlinePay: true,
      ...(this.unpaidOnlineWay && { value: this.unpaidOnlineWay.money }),
    });
  }

  /** How many labels the bill's goods need: by colour and size, in all, and of which styles. */
  printTag(): [Record<string, number>, number, Set<number>] | undefined {
    if (!this.billItem?.details) return undefined;
    const counts: Record<string, number> = {};
    const styles = new Set<number>();
    let total = 0;
    for (const { tenantSpuId, colorId, sizeId, num, shopSpuFlag, servFlag } of this.details) {
      if (shopSpuFlag === DELETED || servFlag === 1) continue;
      const key = [tenantSpuId, colorId, sizeId].join('_');
      const count = Math.abs(num);
      counts[key] = plus(counts[key] ?? 0, count);
      total = plus(total, count);
      styles.add(tenantSpuId);
    }
    return [counts, total, styles];
  }
}
