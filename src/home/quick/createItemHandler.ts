import { BillSubType } from '../../bill/BillSubType';
import { Toast } from '../../components/popup/Toast';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { CustomerPayMode } from '../../customer/CustomerPayMode';
import { PartyPageMode } from '../../customer/PartyPageMode';
import { PartyPaymentType } from '../../customer/PartyPaymentType';
import { TargetType } from '../../customer/TargetType';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { addCheckBill } from '../../stock/check/addCheckBill';
import { scanToStorage } from '../search/functions/scanToStorage';
import { ocrStorage } from './ocrStorage';

interface Place {
  navigation: ScreenProps['navigation'];
  /** Settles when the menu, from which the function was started, has gone. */
  closeMenu: () => Promise<void>;
}

const { sale, purchase, goods, customer, check, apply, timesCard, transferOut } = Features;

const noteUse = (step: string) => track('HOMEPAGE_QUICK_OPERATION', { step });

/** The quick functions by their ids. */
export function createItemHandler({ navigation, closeMenu }: Place): Record<number, () => unknown> {
  const isNewCustomer = () => stores.commonStore.userParams.rofa_new_cust_front === '1';
  const withReturn = (params?: object) => ({ ...NavigationUtl.put(navigation), ...params });

  /** Most functions open a screen for whoever holds a right. */
  const opens = (step: string, right: string | undefined, name: string, params?: object) => () => {
    if (!right || PermissionSvc.hasPermissionAndShowMessage(right)) {
      navigation.navigate(name, withReturn(params));
    }
    noteUse(step);
  };

  const addsGoods = (step: string, name: string, params?: object) => async () => {
    if (!(await PermissionSvc.checkChainAllowCreateSpu())) return;
    if (PermissionSvc.hasPermissionAndShowMessage(goods.add)) navigation.navigate(name, params);
    noteUse(step);
  };

  const takesMoney = (step: string, right: string, newScreen: string, params: object) => () => {
    if (!PermissionSvc.hasPermissionAndShowMessage(right)) return;
    if (isNewCustomer()) navigation.navigate(newScreen);
    else navigation.navigate('CustomerPayScreen', { targetType: TargetType.customer, ...params });
    noteUse(step);
  };

  function onCustomerAddClick() {
    if (PermissionSvc.hasPermissionAndShowMessage(customer.add)) {
      const params = { targetType: TargetType.customer, dwxxSubType: PartyPageMode.add };
      if (isNewCustomer()) navigation.navigate('CustomerEditV2Screen', {});
      else navigation.navigate('CustomerDetailScreen', withReturn(params));
    }
    noteUse('进入客户+');
  }

  function onScanStorageClick() {
    noteUse('进入扫码入库');
    track('UA_SCAN_IN_STOCK', { type: '快捷方式进入' });
    return scanToStorage(navigationRef);
  }

  async function onCheckClick() {
    const isAllowed = PermissionSvc.hasPermissionAndShowMessage(check.add);
    noteUse('进入盘点+');
    if (!isAllowed) return;
    await closeMenu();
    addCheckBill(navigation);
  }

  async function chainGoodsStockIn() {
    const { commonStore } = stores;
    const isAllowed =
      PermissionSvc.hasPermission(purchase.chainSaleGoods) &&
      commonStore.tenantParams.enable_chain === '1';
    if (!isAllowed) Toast.show(PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE);
    noteUse('进入连锁铺货');
    if (!isAllowed) return;
    await commonStore.fetchIsChainShop();
    if (commonStore.isChainShop) navigation.navigate('ChainGoodsStockInScreen', withReturn());
    else Toast.show(t('shopNotInChain'));
  }

  async function onTicketClick() {
    await closeMenu();
    ocrStorage(navigation);
  }

  const newSale = { saleTrackingMode: 'new', saleTrackingEntry: 'shortcut' };
  const purchaseOrder = { billSubType: BillSubType.PURCHASE_ORDER };
  return {
    1: opens('进入卖货+', sale.add, 'SaleBillEditor', newSale),
    2: opens('进入进货+', purchase.add, 'PurchaseBillEditor'),
    3: addsGoods('进入货品+', 'GoodsEditScreen', { type: 'add' }),
    4: onCustomerAddClick,
    6: onScanStorageClick,
    7: takesMoney('进入收款', customer.receiveMoney, 'CollectionV2Screen', {
      payMode: CustomerPayMode.collectMoney,
      name: t('receiveMoney'),
      type: PartyPaymentType.customerReceive,
    }),
    8: onCheckClick,
    15: takesMoney('进入充值', customer.chargeAdd, 'RechargeV2Screen', {
      payMode: CustomerPayMode.rechargeMoney,
      name: t('rechargeMoney'),
      type: PartyPaymentType.customerRecharge,
    }),
    33: opens('进入订货', undefined, 'SaleBillEditor', { isOrder: true }),
    34: opens('进入进货订单', undefined, 'PurchaseBillEditor', purchaseOrder),
    35: opens('进入新增要货', apply.add, 'ApplyGooodsEditor'),
    36: opens('进入次卡消费', timesCard.timesCard, 'UseTimesCardScreen', { enableEdit: true }),
    37: chainGoodsStockIn,
    38: onTicketClick,
    44: addsGoods('批量新增款号', 'BatchAddGoodsScreen'),
    45: opens('进入新增调拨', transferOut.add, 'TransfersBillEditor'),
  };
}
