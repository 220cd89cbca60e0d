import { runInAction } from 'mobx';
import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { withLoading } from '../components/popup/withLoading';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { readingRights } from '../core/rights/readingRights';
import { stores } from '../core/stores';
import { t } from '../core/texts/i18n';
import { track } from '../core/usage/track';
import { PartyPageMode } from '../customer/PartyPageMode';
import { TargetType } from '../customer/TargetType';
import { goodsPages } from '../goods/list/goodsPages';
import { NavigationUtl } from '../navigation/NavigationUtl';
import { navigationRef } from '../navigation/navigationRef';
import type { ScreenProps } from '../navigation/ScreenProps';
import { storagePicker } from './quick/storagePicker';
import { addGoods } from './search/functions/addGoods';
import { TodoStore } from './todo/TodoStore';

const { sale, goods, customer, provider, homePage } = Features;

const CUSTOMER_DELAY_MS = 200;

export const maySeeGoods = () => goodsPages().length > 0;

/** What the cards of the home screen lead to. */
export function createHomeActions(navigation: ScreenProps['navigation']) {
  const withReturn = (params?: object) => ({ ...NavigationUtl.put(navigation), ...params });
  const isNewCustomer = () => stores.commonStore.userParams.rofa_new_cust_front === '1';

  function openBillHistory(
    store: object | undefined,
    rights: string[],
    date = stores.homeFigures.chosenDays,
  ) {
    if (!rights.some(PermissionSvc.hasPermission)) {
      Toast.show(PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE);
      return;
    }
    if (navigationRef.getCurrentRouteName() === 'BillHistoryScreen') {
      const open = navigationRef.getCurrentRouteParams();
      // Beside home on a wide screen it may still show other days than the card.
      const isSame = open.store === store && JSON.stringify(open.date) === JSON.stringify(date);
      if (isSame) return;
    }
    navigation.navigate('BillHistoryScreen', { store, ...(date && { date }) });
  }

  function openCustomers(params?: object) {
    if (isNewCustomer()) {
      navigation.navigate('CustomerIndexV2Screen', withReturn(params));
      return;
    }
    const { partyLists } = stores;
    const maySeeCustomers = PermissionSvc.hasPermission(customer.query);
    partyLists.setTargetType(maySeeCustomers ? TargetType.customer : TargetType.supplier);
    navigation.navigate('CustomerIndexScreen', withReturn(params));
    track('UA_HOME_ENTER_CUST_RECORD');
  }

  return {
    onNoticeItemClick() {
      const { queryStartDate: start, queryEndDate: end } = stores.homeFigures;
      const params = { date: { start, end }, warningShow: true };
      if (maySeeGoods()) navigation.navigate('GoodsIndexScreen', params);
      else Toast.show(PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE);
      runInAction(() => {
        stores.commonStore.noticeWarningShow = false;
      });
    },

    onUnpaidSalesClick() {
      const todos = new TodoStore(navigation);
      return withLoading(() => todos.open('failedSalePayments')).catch(showError);
    },

    /** Where the clock was ahead, these bills want their right day. */
    onSalesAheadClick(day: string) {
      const date = { start: day, end: day };
      openBillHistory(stores.saleBillHistoryStore, readingRights.sale, date);
    },

    onSaleItemClick() {
      track('UA_HOME_ENTER_SALE_RECORD');
      openBillHistory(stores.saleBillHistoryStore, readingRights.sale);
    },

    onPurchaseClick() {
      track('UA_HOME_ENTER_PUR_RECORD');
      openBillHistory(stores.purchaseHistoryStore, readingRights.purchase);
    },

    onGoodsClick() {
      if (!maySeeGoods()) {
        Toast.show(PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE);
        return;
      }
      const date = stores.homeFigures.chosenDays;
      navigation.navigate('GoodsIndexScreen', date && { date });
      track('UA_HOME_ENTER_GOODS_RECORD');
    },

    onCustomerClick() {
      const { hasPermission, DEFAULT_NO_PERMISSION_MESSAGE } = PermissionSvc;
      if (!hasPermission(customer.query) && !hasPermission(provider.query)) {
        Toast.show(DEFAULT_NO_PERMISSION_MESSAGE);
        return;
      }
      setTimeout(openCustomers, CUSTOMER_DELAY_MS);
    },

    onBirthdaysClick: () => openCustomers({ kind: TargetType.customer, start: 'recentBirthdays' }),

    onStockChangeClick() {
      if (!PermissionSvc.hasPermission(homePage.goodsSum)) {
        Toast.show(t('hasNoPermission'));
        return;
      }
      track('UA_HOME_ENTER_GOODS_IN_RECORD');
      const date = stores.homeFigures.chosenDays;
      navigation.navigate('GoodsInvRecordScreen', date && { date });
    },

    onSaleAdd() {
      if (!PermissionSvc.hasPermissionAndShowMessage(sale.add)) return;
      track('UA_HOME_ENTER_SALE');
      const tracking = { saleTrackingMode: 'new', saleTrackingEntry: 'home' };
      navigation.navigate('SaleBillEditor', withReturn(tracking));
    },

    onPurchaseAdd() {
      const byHand = () => navigation.navigate('PurchaseBillEditor', withReturn());
      if (storagePicker.show({ navigation, byHand })) {
        track('STORAGE_PICKER_MODAL', { step: '打开弹窗' });
      }
    },

    onCustomerAdd() {
      if (!PermissionSvc.hasPermissionAndShowMessage(customer.add)) return;
      const params = { targetType: TargetType.customer, dwxxSubType: PartyPageMode.add };
      if (isNewCustomer()) navigation.navigate('CustomerEditV2Screen', {});
      else navigation.navigate('CustomerDetailScreen', withReturn(params));
      track('UA_HOME_ENTER_CUST_RECORD');
    },

    async onGoodsAdd() {
      if (!(await PermissionSvc.checkChainAllowCreateSpu(navigation.isFocused))) return;
      if (PermissionSvc.hasPermissionAndShowMessage(goods.add)) addGoods(navigationRef);
    },
  };
}
