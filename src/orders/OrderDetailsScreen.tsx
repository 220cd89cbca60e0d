import { useEffect, useState } from 'react';
import { ElectronicTicketModal } from '../bill/success/ElectronicTicketModal';
import { AppAlert } from '../components/popup/AppAlert';
import { showError } from '../components/popup/showError';
import { UserConfirmKeyMap, userAlert } from '../components/popup/userAlert';
import { withLoading } from '../components/popup/withLoading';
import { AppConfig } from '../core/AppConfig';
import { Features } from '../core/rights/Features';
import { PermissionSvc } from '../core/rights/PermissionSvc';
import { t } from '../core/texts/i18n';
import { track } from '../core/usage/track';
import { jumpToConsumer } from '../customer/jumpHelper';
import { NavigationUtl } from '../navigation/NavigationUtl';
import type { ScreenProps } from '../navigation/ScreenProps';
import { OrderDetailsPage } from './delivery/OrderDetailsPage';
import { FooterOptionType } from './delivery/OrderDetailsStore';
import { hearOfDelivery } from './delivery/resumeDelivery';
import { whatCanMove } from './delivery/whatCanMove';
import { cancelOrder, finishOrder } from './endOrder';
import { OrderDeliveryStore } from './OrderDeliveryStore';
import { restoreGoods } from './restoreGoods';
import { SaleOrderDetailsStore } from './SaleOrderDetailsStore';

/** One order of a customer. */
export function OrderDetailsScreen({ navigation, route }: ScreenProps<{ key: number }>) {
  const orderId = Number(route.params.key);
  const [store] = useState(() => new SaleOrderDetailsStore(orderId));

  // Where all of it went out, nobody opens the delivery again, whose answer may be lost.
  useEffect(() => {
    hearOfDelivery(new OrderDeliveryStore(orderId));
  }, [orderId]);

  async function deliver() {
    const movable = whatCanMove(store.goodsLines);
    if (movable === 'none') {
      AppAlert.alert(t('hint'), t('invalidGoodsCantDelivery'));
      return;
    }
    if (movable === 'some') {
      await userAlert({
        message: t('invalidGoodsNotSuppDelivery'),
        confirmBtnTxt: t('continue'),
      });
    }
    navigation.navigate('OrderDeliveryScreen', { orderId, ...NavigationUtl.put(navigation) });
  }

  async function edit() {
    if (store.hasDeletedGoods) return restoreGoods(store);
    if (store.hasGrantCoupon) {
      const { key } = UserConfirmKeyMap.SALE_ORDER_EDIT;
      const docId = AppConfig.couponsStayDocId;
      await userAlert({ message: t('billManualChangeCoupons'), key, docId });
    }
    navigation.navigate('SaleBillEditor', {
      isOrder: true,
      type: 'edit',
      data: store.orderOriginalData,
      readAnew: store.readAnew,
      ...NavigationUtl.put(navigation),
    });
  }

  async function showTicket() {
    track('UA_SALE_ORDER_DETAIL_TICKET');
    const ticket = await withLoading(() => store.loadTicket());
    ElectronicTicketModal.show({
      ...ticket,
      async onUnbind() {
        await store.unBindTicket(ticket.ebUserShopId);
        return store.loadTicket();
      },
    });
  }

  const showCoupons = () =>
    navigation.navigate('CoupleCouponScreen', {
      store,
      type: 2,
      onUpdate: () => store.loadMallDetails().catch(showError),
    });

  const mayOpenCustomer = PermissionSvc.hasPermission(Features.customer.query);
  return (
    <OrderDetailsPage
      navigation={navigation}
      store={store}
      onDelivery={deliver}
      cells={{
        ...(mayOpenCustomer && {
          party: () => jumpToConsumer(store.orderOriginalData?.main.compId ?? 0, undefined, true),
        }),
        coupons: showCoupons,
        ticket: showTicket,
      }}
      actions={{
        [FooterOptionType.EDIT]: edit,
        [FooterOptionType.CANCELLATION]: () => cancelOrder(store),
        [FooterOptionType.DONE]: () => finishOrder(store),
      }}
    />
  );
}
