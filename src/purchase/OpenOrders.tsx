import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { FirstNotes } from '../components/form/FirstNotes';
import { NoteLink } from '../components/form/NoteLink';
import { t } from '../core/texts/i18n';
import { moneyText } from '../core/texts/moneyText';
import type { PurchaseEditorStore } from './PurchaseEditorStore';

/** Goods that were ordered arrive with their order: bought once more, they would be paid for again. */
export const OpenOrders = observer(function OpenOrders({ store }: { store: PurchaseEditorStore }) {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { customer, isOrder, type } = store;
  if (isOrder || type === 'edit') return null;
  return (
    <FirstNotes key={customer?.id}>
      {customer?.openOrders?.map(({ id, billNo, money }) => (
        <NoteLink
          key={id}
          text={
            money
              ? t('awaitedOrderPaid', { billNo, money: moneyText(money) })
              : t('awaitedOrder', { billNo })
          }
          onPress={() => navigation.navigate('PurchaseOrderDetailsScreen', { key: id })}
        />
      ))}
    </FirstNotes>
  );
});
