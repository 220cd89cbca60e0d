import { minus } from '../../core/numbers/DecimalMath';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { OrderDetailsStore, type OrderRecord } from '../../orders/delivery/OrderDetailsStore';
import { PURCHASE_ORDER } from '../../orders/delivery/orderKinds';

/** What the shop ordered from a supplier, and what of it is still to come. */
export class PurchaseOrderDetailsStore extends OrderDetailsStore {
  constructor(billId: number) {
    super(billId, PURCHASE_ORDER);
  }

  get totalMoney(): number | string {
    return seesCosts() ? (this.main.totalMoney ?? 0) : HIDDEN;
  }

  protected dealBasicInfo({ main, fin = {} }: OrderRecord) {
    const { billNo = '', totalNum = 0, deliverNum = 0, vxCaption = {} } = main;
    // Nothing more is awaited of an order that was finished early.
    const { diffNum = minus(totalNum, deliverNum) } = main;
    const { totalMoney = 0 } = main;
    const mayName = PermissionSvc.hasGeneralPermission(Generals.provider);
    const supplier = mayName ? (vxCaption.compId ?? '') : HIDDEN;
    const shop = { title: t('shop'), value: vxCaption.shopId ?? '' };
    const money = (value: number) => (seesCosts() ? moneyText(value) : HIDDEN);
    this.basicCells = [
      ...(stores.commonStore.enableCheckMultiShopBill ? [shop] : []),
      { title: t('billNo'), value: billNo },
      { title: t('billState'), value: vxCaption.doneFlag ?? '' },
      {
        ...(mayName && main.compId > 0 && { key: 'party' as const }),
        title: t('provider'),
        value: supplier,
      },
      { title: t('orderGoodsNum'), value: totalNum },
      { title: t('waitInStockNum'), value: this.isOver ? 0 : diffNum },
      { title: t('hasInStockNum'), value: deliverNum },
    ];
    this.paymentCells = [
      { title: t('shouldPaying'), value: money(totalMoney) },
      ...this.changeCells(main, money),
      // What is paid once the goods are there stands on the bills that brought them.
      ...(fin.payMoney ? [{ title: t('orderDeposit'), value: money(fin.payMoney) }] : []),
    ];
    this.otherCells = this.dateCells(main);
  }
}
