import { BillRecordType } from '../bill/BillRecordType';
import { BillDetailsSvc } from '../bill/details/BillDetailsSvc';
import { type ElectronicTicket, ElectronicTicketSvc } from '../bill/success/ElectronicTicketSvc';
import { DateUtl } from '../core/numbers/DateUtl';
import { seenCustomer } from '../core/rights/seenCustomer';
import { newHashKey } from '../core/saving/newHashKey';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { moneyText } from '../core/texts/moneyText';
import { bracketed, listed } from '../core/texts/punctuation';
import { OrderDetailsStore, type OrderRecord, OrderState } from './delivery/OrderDetailsStore';
import { SALE_ORDER } from './delivery/orderKinds';

/** The server's number for tickets of orders. */
const ORDER_TICKET = 1200;

/** What a customer ordered, and how much of it he has got. */
export class SaleOrderDetailsStore extends OrderDetailsStore {
  constructor(billId: number) {
    super(billId, SALE_ORDER);
  }

  /** The mall looks after its own orders. */
  override get isMallBill() {
    return this.main.srcType === BillRecordType.AgentBill;
  }

  get totalMoney(): number {
    return this.main.totalMoney ?? 0;
  }

  get billGivenCoupons() {
    return this.orderOriginalData?.billGivenCoupons ?? [];
  }

  get hasGrantCoupon() {
    return this.billGivenCoupons.length > 0;
  }

  get usedCoupon() {
    return Boolean(this.orderOriginalData?.coups?.length);
  }

  protected dealBasicInfo({ main }: OrderRecord) {
    const {
      billNo = '',
      proDate,
      expectDate,
      laterMoney = [],
      payMoney = 0,
      prepaid = payMoney,
      rem = '',
      unpaid,
      vxCaption = {},
    } = main;
    const { enableCheckMultiShopBill, enableElectronTicket } = stores.commonStore;
    const paidLater = laterMoney.map(
      ({ day, money }) => `${DateUtl.monthAndDayStr(day)} ${moneyText(money)}`,
    );
    const coupons = this.billGivenCoupons.length;
    const isBegun = main.doneFlag === OrderState.begun;
    const hasCustomer = main.compId > 0;
    this.basicCells = [
      ...(enableCheckMultiShopBill ? [{ title: t('shop'), value: vxCaption.shopId ?? '' }] : []),
      { title: t('billNo'), value: billNo },
      { title: t('billState'), value: vxCaption.doneFlag ?? '' },
      { title: t('businessTime'), value: DateUtl.dateText(proDate) },
      {
        ...(hasCustomer && { key: 'party' as const }),
        title: t('buyerInfo'),
        value: seenCustomer(main.compName || vxCaption.compId),
      },
      { title: t('salesperson'), value: vxCaption.ownerId ?? '' },
      { title: t('expectedDeliverDate'), value: expectDate ? DateUtl.dateText(expectDate) : '' },
      ...this.changeCells(main),
      {
        title: t('orderDeposit'),
        value: moneyText(payMoney) + (paidLater.length ? bracketed(listed(paidLater)) : ''),
      },
      ...(isBegun && prepaid < payMoney
        ? [{ title: t('depositLeft'), value: moneyText(prepaid) }]
        : []),
      ...(unpaid ? [{ title: t('stillToPay'), value: moneyText(unpaid) }] : []),
      { title: t('remark'), value: rem },
    ];
    this.otherCells = [
      ...(coupons ? [{ key: 'coupons' as const, title: t('giveCoupons'), value: coupons }] : []),
      ...(enableElectronTicket && hasCustomer && main.flag === 1
        ? [{ key: 'ticket' as const, title: t('electronicTicket'), value: '' }]
        : []),
    ];
  }

  /** Goods that were deleted since can be sold again. */
  restore(tenantSpuIds: string) {
    return BillDetailsSvc.restore(tenantSpuIds);
  }

  async loadTicket(): Promise<ElectronicTicket> {
    return (await ElectronicTicketSvc.load(this.billId, ORDER_TICKET)).data ?? {};
  }

  /** The customer's phone gets no tickets any more. */
  unBindTicket(ebUserShopId?: string) {
    const { compId } = this.main;
    // Done twice, it comes to the same.
    return ElectronicTicketSvc.unbind({ ebUserShopId, compId, hashKey: newHashKey() });
  }
}
