import { useRoute } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { maySell } from '../maySell';
import { PartyPaymentType } from '../PartyPaymentType';
import { rechargeRight } from '../rechargeRight';
import { usesTimesCards } from '../timesCards/usesTimesCards';

interface Props {
  custId: number;
  name?: string;
  navigation: ScreenProps['navigation'];
  onPaid: () => void;
}

/** What is sold to a customer and paid by him, from his page. */
export function CustomerActions({ custId, name, navigation, onPaid }: Props) {
  const { name: successBackScreen } = useRoute();

  function sell() {
    if (!maySell()) return;
    const tracking = { saleTrackingMode: 'new', saleTrackingEntry: 'customer' };
    navigation.navigate('SaleBillEditor', { ...tracking, custId, successBackScreen });
  }

  const pay = (right: string, type: string) => () => {
    if (!PermissionSvc.hasPermissionAndShowMessage(right)) return;
    const hasTiers = stores.commonStore.systemParam.recharge_rule_fixed_money === '1';
    if (hasTiers && type === PartyPaymentType.customerRecharge) {
      // Only certain amounts can be paid, and that page begins with them.
      navigation.navigate('RechargeV2Screen', { custId, completeHandler: onPaid });
      return;
    }
    navigation.navigate('CustomerPayScreen', {
      type,
      dwxxData: { id: custId, name },
      completeHandler: onPaid,
    });
  };

  const { receiveMoney } = Features.customer;
  const actions: [title: TextKey, run: () => void][] = [
    ['sellTo', sell],
    ['receiveMoney', pay(receiveMoney, PartyPaymentType.customerReceive)],
    ['recharge', pay(rechargeRight(), PartyPaymentType.customerRecharge)],
  ];
  if (usesTimesCards()) {
    actions.push([
      'openTimesCard',
      () => navigation.navigate('TimesCardOpenScreen', { compId: custId }),
    ]);
  }
  return (
    <View style={styles.bar}>
      {actions.map(([title, run]) => (
        <NewbieTaskWrapper
          key={title}
          taskStepKey={title === 'recharge' ? 'createRechargeBillEntry' : undefined}
          isAbove
          style={styles.button}
        >
          <ConfirmButton text={t(title)} isOutlined={title !== 'sellTo'} onClick={run} />
        </NewbieTaskWrapper>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, padding: 10 },
  // The longest word has the most room: all are written alike.
  button: { flexGrow: 1 },
});
