import { FirstNotes } from '../../components/form/FirstNotes';
import { NoteLink } from '../../components/form/NoteLink';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { CustomerFigures } from '../CustomerFigures';

interface Props {
  figures?: Pick<CustomerFigures, 'unpaidOrders'>;
  onSelect: (orderId: number) => void;
}

/** Money that is meant for an order is paid there: else it would be asked for again with the goods. */
export function UnpaidOrders({ figures, onSelect }: Props) {
  if (!PermissionSvc.hasPermission(Features.sale.add)) return null;
  return (
    <FirstNotes>
      {figures?.unpaidOrders?.map(({ id, billNo, money }) => (
        <NoteLink
          key={id}
          text={t('orderStillToPay', { billNo, money: moneyText(money) })}
          onPress={() => onSelect(id)}
        />
      ))}
    </FirstNotes>
  );
}
