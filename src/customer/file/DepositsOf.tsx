import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { CustomerDetailsStore } from './CustomerDetailsStore';
import { HeldDeposits } from './HeldDeposits';

/** A customer's deposits on a page that reads nothing else of what he has. */
export const DepositsOf = observer(function DepositsOf({ custId }: { custId: number }) {
  const [file] = useState(() => new CustomerDetailsStore(custId));
  useEffect(() => {
    file.loadCustScoreAndBalance();
    return file.addObs();
  }, [file]);
  return <HeldDeposits figures={file.custBSItem} />;
});
