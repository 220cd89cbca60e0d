import { useRoute } from '@react-navigation/native';
import type { StyleProp, ViewStyle } from 'react-native';
import type { SettledBills } from '../../bill/editor/SettledBills';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { Toast } from '../../components/popup/Toast';
import { t } from '../../core/texts/i18n';
import { hasOpenSale, useOpenSale } from '../../duo/DuoContextDraft';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { maySell } from '../maySell';

interface Props {
  custId: number;
  navigation: ScreenProps['navigation'];
  style: StyleProp<ViewStyle>;
}

/** Chooses what a customer has left open, and goes on to its payment: that is a sale without goods. */
export function SettleDebtsButton({ custId, navigation, style }: Props) {
  const { name: successBackScreen } = useRoute();
  const isBusy = useOpenSale(navigation);

  function pay(settles: SettledBills) {
    if (!settles.billIds) return;
    const tracking = { saleTrackingMode: 'new', saleTrackingEntry: 'customer' };
    navigation.navigate('SaleBillEditor', { ...tracking, custId, settles, successBackScreen });
  }

  function choose() {
    // The till has one sale at a time.
    if (hasOpenSale(navigation)) Toast.show(t('finishBillBeforeSettling'));
    else if (maySell()) {
      navigation.navigate('VerifyBillListScreen', { compId: custId, onSelected: pay });
    }
  }

  return (
    <ConfirmButton
      style={[style, isBusy && { opacity: 0.35 }]}
      text={t('settleDebts')}
      disabled={isBusy}
      accessibilityHint={isBusy ? t('finishBillBeforeSettling') : undefined}
      onClick={choose}
    />
  );
}
