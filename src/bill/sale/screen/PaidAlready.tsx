import { observer } from 'mobx-react-lite';
import { Fragment } from 'react';
import { HeldDeposits } from '../../../customer/file/HeldDeposits';
import { UsableTimesCards } from '../../../customer/timesCards/UsableTimesCards';
import { usesTimesCards } from '../../../customer/timesCards/usesTimesCards';
import type { SaleEditorStore } from '../SaleEditorStore';
import { OrdersToDeliver } from './OrdersToDeliver';

/** What the customer of a new sale has ordered or paid before: goods, and visits. Nobody sells it to him again. */
export const PaidAlready = observer(function PaidAlready({ store }: { store: SaleEditorStore }) {
  const { customer, isOrder, type, buyer } = store;
  if (!customer || isOrder || type === 'edit') return null;
  return (
    <Fragment key={customer.id}>
      <HeldDeposits figures={customer} />
      <OrdersToDeliver buyer={buyer} />
      {usesTimesCards() ? <UsableTimesCards custId={customer.id} /> : null}
    </Fragment>
  );
});
