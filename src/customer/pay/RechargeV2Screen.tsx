import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerPayPage } from './CustomerPayPage';
import { leavePayment } from './leavePayment';
import { RechargeFields } from './RechargeFields';
import { type ChosenTier, RechargeStore } from './RechargeStore';

interface Params extends ChosenTier {
  custId?: number;
  /** The recharge that is changed. */
  billId?: number;
  completeHandler?: () => void;
  /** The customer stands on an open bill, which goes on afterwards. */
  isForBill?: boolean;
}

/** A customer pays in. Where only tiers can be paid, one of them is chosen first. */
export const RechargeV2Screen = observer(function RechargeV2Screen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { custId, billId, completeHandler, isForBill, ...tier } = route.params ?? {};
  const [store] = useState(
    () => new RechargeStore(custId ? { id: custId } : undefined, billId, tier),
  );
  const hasTiers = stores.commonStore.systemParam.recharge_rule_fixed_money === '1';
  const needsTier = hasTiers && !billId && !tier.fixedRechargeRuleItem;

  const chooseTier = () =>
    navigation.navigate('FixedRechargeSelectionScreen', {
      onChoose: (chosen: ChosenTier) => store.takeTier(chosen),
    });

  // biome-ignore lint/correctness/useExhaustiveDependencies: asked once, when the page opens
  useEffect(() => {
    if (!needsTier) return;
    navigation.replace('FixedRechargeSelectionScreen', { custId, completeHandler, isForBill });
  }, []);

  if (needsTier) return null;
  return (
    <CustomerPayPage
      {...props}
      store={store}
      title={t(billId ? 'editRecharge' : 'recharge')}
      onLoaded={() => store.setupObs()}
      onConfirm={() =>
        leavePayment({ ...props, store, success: 'RechageSuccessV2Screen', reselect: chooseTier })
      }
    >
      <RechargeFields store={store} navigation={navigation} onReselect={chooseTier} />
    </CustomerPayPage>
  );
});
