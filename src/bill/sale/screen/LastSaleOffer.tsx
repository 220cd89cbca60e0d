import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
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
  const opened = useRef<LastSale>(undefined);
  const { unnamedReturns } = store;

  async function find() {
    if (!unnamedReturns) return undefined;
    const jsonParam = { ...JSON.parse(unnamedReturns), billId: opened.current?.id };
    return (await BillApiSvc.fetchLastSale({ jsonParam })).data;
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: other goods are another question
  useEffect(() => {
    const follow = () => reads.apply(find(), setSale).catch(() => undefined);
    setSale(undefined);
    opened.current = undefined;
    follow();
    const stop = onMoneyMoved(follow);
    return () => {
      stop();
      reads.drop();
    };
  }, [unnamedReturns]);

  if (!unnamedReturns) return null;
  const former = opened.current;
  if (former && (former.id !== sale?.id || sale.left < former.left)) {
    return <NoteLink text={t('cameBackOn', { billNo: former.billNo })} isWarning />;
  }
  if (!sale) return null;
  const { id, billNo, customer } = sale;
  return (
    <NoteLink
      text={t(customer ? 'lastSoldTo' : 'lastSoldOn', { customer, billNo })}
      onPress={() => {
        opened.current = sale;
        navigation.navigate('SaleBillDetailsV2Screen', { billId: id });
      }}
    />
  );
});
