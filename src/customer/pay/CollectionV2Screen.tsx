import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CollectionFields } from './CollectionFields';
import { CollectionStore } from './CollectionStore';
import { CustomerPayPage } from './CustomerPayPage';
import { leavePayment } from './leavePayment';

interface Params {
  custId?: number;
  /** The collection that is changed. */
  billId?: number;
  completeHandler?: () => void;
}

/** A customer pays his debts. */
export const CollectionV2Screen = observer(function CollectionV2Screen(
  props: ScreenProps<Params | undefined>,
) {
  const { custId, billId } = props.route.params ?? {};
  const [store] = useState(() => new CollectionStore(custId ? { id: custId } : undefined, billId));
  return (
    <CustomerPayPage
      {...props}
      store={store}
      title={t(billId ? 'editCollection' : 'receiveMoney')}
      onConfirm={() => leavePayment({ ...props, store, success: 'CollectionSuccessV2Screen' })}
    >
      <CollectionFields store={store} />
    </CustomerPayPage>
  );
});
