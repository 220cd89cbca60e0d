import { StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { useOpenSale } from '../../duo/DuoContextDraft';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { Party } from '../CustomerApiSvc';
import { CustomerPayMode } from '../CustomerPayMode';
import { PartyPaymentType } from '../PartyPaymentType';
import { rechargeRight } from '../rechargeRight';
import { TargetType } from '../TargetType';
import { SettleDebtsButton } from './SettleDebtsButton';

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
  const styles = withPropsStyles(useTheme(), getStyles);
  const hasSale = useOpenSale(navigation);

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

  const isCustomer = targetType === TargetType.customer;
  return (
    <View style={styles.bar}>
      {isCustomer && hasSale ? (
        <Text style={styles.note}>{t('finishBillBeforeSettling')}</Text>
      ) : null}
      <View style={styles.buttons}>
        {PAYMENTS[targetType].map((payment) => (
          <ConfirmButton
            key={payment.title}
            style={styles.button}
            text={t(payment.title)}
            onClick={() => open(payment)}
          />
        ))}
        {isCustomer ? (
          <SettleDebtsButton custId={party.id} navigation={navigation} style={styles.button} />
        ) : null}
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    bar: { gap: 8, padding: 12 },
    note: { ...texts(theme).note, textAlign: 'center' },
    buttons: { flexDirection: 'row', gap: 12 },
    button: { flex: 1, height: 44 },
  });
}
