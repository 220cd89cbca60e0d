import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { NoteLink } from '../../../components/form/NoteLink';
import { onMoneyMoved } from '../../../core/events/onMoneyMoved';
import { NewestRequest } from '../../../core/loading/NewestRequest';
import { t } from '../../../core/texts/i18n';
import { BillApiSvc, type LastSale } from '../../editor/BillApiSvc';
import type { SaleEditorStore } from '../SaleEditorStore';

/** The way to the sale that returned goods may be from: there they come back as they were paid. Not every server tells it. */
export const LastSaleOffer = observer(function LastSaleOffer({
  store,
}: {
  store: SaleEditorStore;
}) {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const [reads] = useState(() => new NewestRequest());
  const [sale, setSale] = useState<LastSale>();
  const { unnamedReturns } = store;

  async function find() {
    if (!unnamedReturns) return undefined;
    const reply = BillApiSvc.fetchLastSale({ jsonParam: JSON.parse(unnamedReturns) });
    return (await reply.catch(() => undefined))?.data;
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: other goods are another question
  useEffect(() => {
    const follow = () => reads.apply(find(), setSale);
    follow();
    // They may have come back there meanwhile.
    const stop = onMoneyMoved(follow);
    return () => {
      stop();
      reads.drop();
    };
  }, [unnamedReturns]);

  if (!sale || !unnamedReturns) return null;
  const { id, billNo, customer } = sale;
  return (
    <NoteLink
      text={t(customer ? 'lastSoldTo' : 'lastSoldOn', { customer, billNo })}
      onPress={() => navigation.navigate('SaleBillDetailsV2Screen', { billId: id })}
    />
  );
});
