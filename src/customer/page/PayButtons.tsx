import { StyleSheet, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Party } from '../CustomerApiSvc';
import { CustomerPayMode } from '../CustomerPayMode';
import { PartyPaymentType } from '../PartyPaymentType';
import { rechargeRight } from '../rechargeRight';
import type { TargetType } from '../TargetType';

interface Props {
  party: Party;
  targetType: TargetType;
  navigation: ScreenProps['navigation'];
  onPaid: () => void;
}

interface Payment {
  title: TextKey;
  right: () => string;
  payMode: string;
  type?: string;
}

const PAGE = 'CustomerPayScreen';
const PAYMENTS: Record<TargetType, Payment[]> = {
  customer: [
    {
      title: 'recharge',
      right: rechargeRight,
      payMode: CustomerPayMode.rechargeMoney,
    },
    {
      title: 'receiveMoney',
      right: () => Features.customer.receiveMoney,
      payMode: CustomerPayMode.collectMoney,
      type: PartyPaymentType.customerReceive,
    },
  ],
  supplier: [
    {
      title: 'payingMoney',
      right: () => Features.provider.payingMoney,
      payMode: CustomerPayMode.payMoney,
      type: PartyPaymentType.supplierPay,
    },
  ],
};

/** Money between the shop and somebody, from his page. */
export function PayButtons({ party, targetType, navigation, onPaid }: Props) {
  function open({ title, right, payMode, type }: Payment) {
    if (!PermissionSvc.hasPermissionAndShowMessage(right())) return;
    const { id, balance } = party;
    navigation.navigate(PAGE, {
      targetType,
      dwxx: party,
      payMode,
      type,
      name: t(title),
      completeHandler: onPaid,
      dwxxData: { id, name: party.userName ?? party.name, balance },
    });
  }

  return (
    <View style={styles.bar}>
      {PAYMENTS[targetType].map((payment) => (
        <ConfirmButton
          key={payment.title}
          style={styles.button}
          text={t(payment.title)}
          onClick={() => open(payment)}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', gap: 12, padding: 12 },
  button: { flex: 1, height: 44 },
});
