import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { DeliveryPage } from '../../orders/delivery/DeliveryPage';
import { isPaidHere, saveUnpaid } from '../saveUnpaid';
import { OrderPricesNote } from './OrderPricesNote';
import { PurchaseOrderDeliveryStore } from './PurchaseOrderDeliveryStore';

const WORDS = {
  title: 'orderStorage',
  open: 'notInStockNum',
  now: 'currentInStockNum',
  nothing: 'noGoodsToStore',
  confirm: 'confirmStorage',
  nothingCounted: 'enterStorageNum',
} as const;

/** Takes in what has arrived of an order. */
export const PurchaseOrderDeliveryScreen = observer(function PurchaseOrderDeliveryScreen(
  props: ScreenProps<{ orderId: number }>,
) {
  const { orderId } = props.route.params;
  const [store] = useState(() => new PurchaseOrderDeliveryStore(Number(orderId)));
  return (
    <DeliveryPage
      {...props}
      store={store}
      words={WORDS}
      type={store.billType}
      subtype={store.subtype()}
      saveUnpaid={isPaidHere(store) ? undefined : () => saveUnpaid({ store, ...props })}
    >
      <OrderPricesNote order={store.delivery.order} />
    </DeliveryPage>
  );
});
