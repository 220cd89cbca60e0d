import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { observer } from 'mobx-react-lite';
import { FirstNotes } from '../../components/form/FirstNotes';
import { NoteLink } from '../../components/form/NoteLink';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { CustomerFigures } from '../CustomerFigures';

interface Props {
  /** As they were read; without them it says nothing. */
  figures?: Partial<Pick<CustomerFigures, 'deposits'>> & { orderRestMoney?: number | string };
}

/** What of a customer's balance waits for the goods of his orders, and the way to these: until then it isn't paid out. */
export const HeldDeposits = observer(function HeldDeposits({ figures }: Props) {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const { deposits = [], orderRestMoney } = figures ?? {};
  if (!PermissionSvc.hasGeneralPermission(Generals.customerBalance)) return null;
  const named = plus(0, ...deposits.map(({ money }) => money));
  const others = minus(Number(orderRestMoney) || 0, named);
  return (
    <>
      <FirstNotes>
        {deposits.map(({ id, billNo, money }) => (
          <NoteLink
            key={id}
            text={t('depositOfOrder', { money: moneyText(money), billNo })}
            onPress={() => navigation.navigate('OrderDetailsScreen', { key: id })}
          />
        ))}
      </FirstNotes>
      {others > 0 ? <NoteLink text={t('depositsOfOrders', { money: moneyText(others) })} /> : null}
    </>
  );
});
