import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { FirstNotes } from '../../../components/form/FirstNotes';
import { NoteLink } from '../../../components/form/NoteLink';
import { Features } from '../../../core/rights/Features';
import { PermissionSvc } from '../../../core/rights/PermissionSvc';
import { t } from '../../../core/texts/i18n';
import type { SaleBuyer } from '../SaleBuyer';

/** Goods that a customer has ordered go out with their order: sold anew, they would stay open there. */
export const OrdersToDeliver = observer(function OrdersToDeliver({ buyer }: { buyer: SaleBuyer }) {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  return (
    <FirstNotes>
      {buyer.ordersToDeliver.map(({ id, billNo }) => (
        <NoteLink
          key={id}
          text={t('orderToDeliver', { billNo })}
          onPress={() => {
            navigation.navigate('OrderDetailsScreen', { key: id });
            // There he may take a deposit, and would look for the delivery in vain.
            PermissionSvc.hasPermissionAndShowMessage(Features.saleOrder.delivery);
          }}
        />
      ))}
    </FirstNotes>
  );
});
