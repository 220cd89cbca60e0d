import { useState } from 'react';
import { PartyPageMode } from '../../customer/PartyPageMode';
import { TargetType } from '../../customer/TargetType';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { OrderDetailsPage } from '../../orders/delivery/OrderDetailsPage';
import { enterPurchaseOrderDelivery } from '../storage/enterPurchaseOrderDelivery';
import { PurchaseOrderDetailsStore } from './PurchaseOrderDetailsStore';

/** One order to a supplier. */
export function PurchaseOrderDetailsScreen({ navigation, route }: ScreenProps<{ key: number }>) {
  const orderId = Number(route.params.key);
  const [store] = useState(() => new PurchaseOrderDetailsStore(orderId));
  const openSupplier = () =>
    navigation.navigate('CustomerDetailScreen', {
      dwxxId: store.orderOriginalData?.main.compId,
      targetType: TargetType.supplier,
      dwxxSubType: PartyPageMode.detail,
    });
  return (
    <OrderDetailsPage
      navigation={navigation}
      store={store}
      onDelivery={() => enterPurchaseOrderDelivery({ store, orderId, navigation })}
      cells={{ party: openSupplier }}
    />
  );
}
