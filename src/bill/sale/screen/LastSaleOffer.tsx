import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { NoteLink } from '../../../components/form/NoteLink';
import { showError } from '../../../components/popup/showError';
import { onMoneyMoved } from '../../../core/events/onMoneyMoved';
import { t } from '../../../core/texts/i18n';
import type { SaleEditorStore } from '../SaleEditorStore';

/** The way to the sale that returned goods may be from: there they come back as they were paid. */
export const LastSaleOffer = observer(function LastSaleOffer({
  store,
}: {
  store: SaleEditorStore;
}) {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { lastSale, refundRefusal } = store;
  const { question, sale } = lastSale;

  // biome-ignore lint/correctness/useExhaustiveDependencies: other goods are another question
  useEffect(() => {
    const follow = () => lastSale.follow().catch(() => undefined);
    follow();
    return onMoneyMoved(follow);
  }, [lastSale, question]);

  if (refundRefusal || !question || !sale) return null;
  return (
    <NoteLink
      text={t(sale.customer ? 'lastSoldTo' : 'lastSoldOn', { ...sale })}
      onPress={() => lastSale.open(navigation).catch(showError)}
    />
  );
});
