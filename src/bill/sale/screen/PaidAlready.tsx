import { observer } from 'mobx-react-lite';
import { Fragment } from 'react';
import { HeldDeposits } from '../../../customer/file/HeldDeposits';
import { UsableTimesCards } from '../../../customer/timesCards/UsableTimesCards';
import { usesTimesCards } from '../../../customer/timesCards/usesTimesCards';
import type { SaleEditorStore } from '../SaleEditorStore';

/** What the customer of a new sale has paid before: goods of his orders, and visits. Nobody sells it to him again. */
export const PaidAlready = observer(function PaidAlready({ store }: { store: SaleEditorStore }) {
  const { customer, isOrder, type } = store;
  if (!customer || isOrder || type === 'edit') return null;
  return (
    <Fragment key={customer.id}>
      <HeldDeposits figures={customer} />
      {usesTimesCards() ? <UsableTimesCards custId={customer.id} /> : null}
    </Fragment>
  );
});
