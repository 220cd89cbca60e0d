import { DateUtl } from '../../../core/numbers/DateUtl';
import { Generals } from '../../../core/rights/Generals';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { stores } from '../../../core/stores';
import { shortFigure } from '../../../core/texts/figureText';
import { t } from '../../../core/texts/i18n';
import { freeBalance } from '../../../customer/heldMoney';
import type { BillResult } from '../../editor/BillResult';
import { balanceFigures } from '../../paying/balanceText';
import { isExchange } from '../../returnTags';
import { BillSuccessStore } from '../BillSuccessStore';
import { billInfo } from '../billInfo';
import { ElectronicTicketSvc } from '../ElectronicTicketSvc';
import { moneyInfo } from '../moneyInfo';

/** The server's codes of the bills that have an electronic ticket. */
const TicketOf = { sale: 1112, order: 1200 };

function titleOf({ isOrder, isReturn, data }: BillSuccessStore) {
  if (isOrder) return t('saleOrderSaved');
  if (isExchange(data)) return t('exchangeSaved');
  return isReturn ? t('saleReturnSaved') : t('saleSaved');
}

/** What went out and what came back of an exchange would say nothing as one number. */
const pieces = (data: BillResult) =>
  isExchange(data)
    ? [
        billInfo(t('total_sale_num'), shortFigure(data.salesNum ?? 0)),
        billInfo(t('returnCount'), shortFigure(Math.abs(Number(data.backNum)))),
      ]
    : [billInfo(t('quantity'), shortFigure(data.totalNum))];

/** What the customer has now, for whoever may see it. */
function customerInfo({ customerID, balance, giftBalance, orderRestMoney, score }: BillResult) {
  if (!customerID) return [];
  const isShown = PermissionSvc.hasGeneralPermission(Generals.customerBalance);
  const free = freeBalance({ balance, orderRestMoney });
  const title = orderRestMoney && free >= 0 ? 'availableBalance' : 'customerBalance';
  // In the words of the page on which he paid.
  const figures = balanceFigures(
    free,
    giftBalance,
    !stores.commonStore.keepsDebtApart && Boolean(Number(giftBalance)),
  );
  return [
    ...(isShown && balance ? [billInfo(t(title), figures)] : []),
    ...(score ? [billInfo(t('score'), shortFigure(score))] : []),
  ];
}

export class SaleSuccessStore extends BillSuccessStore {
  override isReturn = this.data.isReturn;
  override isOrder = this.data.isOrder;
  override enableBillAgain = this.data.enableBillAgain;
  override title = titleOf(this);
  override billingScreen = 'SaleBillEditor';
  override dataSource = {
    totalItems: [
      ...pieces(this.data),
      moneyInfo(t(this.isReturn ? '应退' : '应收'), this.data.totalMoney),
      moneyInfo(t(this.isReturn ? '实退' : '实收'), this.data.totalSum),
    ],
    keyItems: [
      ...(this.data.change
        ? [{ ...moneyInfo(t('changeToGive'), this.data.change), isMain: true }]
        : []),
      billInfo(t('billno'), this.data.billNo),
      billInfo(t('customer'), this.data.customer || t('withoutCustomer')),
    ],
    items: [
      ...(this.data.payway ? [billInfo(t('payway'), this.data.payway)] : []),
      ...(this.data.favorMoney ? [moneyInfo(t('letOff'), this.data.favorMoney)] : []),
      ...customerInfo(this.data),
      billInfo(t('businessTime'), DateUtl.dateText(this.data.date)),
    ],
  };

  override async loadElectronQRCode() {
    const bizType = this.isOrder ? TicketOf.order : TicketOf.sale;
    return (await ElectronicTicketSvc.load(this.data.val, bizType)).data;
  }
}
