import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { BillSubType } from '../../bill/BillSubType';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { Toast } from '../../components/popup/Toast';
import { captureSession } from '../../core/loading/captureSession';
import { type TextKey, t } from '../../core/texts/i18n';
import { EventName } from '../../core/usage/EventName';
import { track } from '../../core/usage/track';
import { OnlinePayInvitation } from '../../finance/onlinePay/OnlinePayInvitation';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PartyPaymentType } from '../PartyPaymentType';
import { CustomerPayRecordsType } from '../payRecords/CustomerPayRecordsType';
import { BalanceRefundStore } from './BalanceRefundStore';
import { CollectionFields } from './CollectionFields';
import { CollectionStore } from './CollectionStore';
import { CustomerPayPage } from './CustomerPayPage';
import type { CustomerPayStore, PaidParty } from './CustomerPayStore';
import { RechargeFields } from './RechargeFields';
import { type ChosenTier, RechargeStore } from './RechargeStore';
import { SupplierPaymentStore } from './SupplierPaymentStore';
import { settlePayment } from './settlePayment';
import { tellRefusedPayment } from './tellRefusedPayment';

interface Params {
  type?: PartyPaymentType;
  name?: string;
  dwxxData?: PaidParty;
  /** The payment that is changed. */
  billId?: number;
  completeHandler?: () => void;
}

interface Kind {
  title: TextKey;
  history: TextKey;
  records: CustomerPayRecordsType;
  Store: new (party?: PaidParty, billId?: number) => CustomerPayStore;
}

const kinds: Record<PartyPaymentType, Kind> = {
  [PartyPaymentType.customerRecharge]: {
    title: 'recharge',
    history: 'rechargeDetail',
    records: CustomerPayRecordsType.recharge,
    Store: RechargeStore,
  },
  [PartyPaymentType.customerRefund]: {
    title: 'refundBalance',
    history: 'rechargeDetail',
    records: CustomerPayRecordsType.recharge,
    Store: BalanceRefundStore,
  },
  [PartyPaymentType.customerReceive]: {
    title: 'receiveMoney',
    history: 'receiveMoneyDetail',
    records: CustomerPayRecordsType.collectMoney,
    Store: CollectionStore,
  },
  [PartyPaymentType.supplierPay]: {
    title: 'payingMoney',
    history: 'payMoneyDetail',
    records: CustomerPayRecordsType.payMoney,
    Store: SupplierPaymentStore,
  },
};

/** Money between the shop and somebody, from his page: a recharge or what comes back of it, a debt, or a supplier's due. */
export const CustomerPayScreen = observer(function CustomerPayScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const { type = PartyPaymentType.customerRecharge, ...params } = route.params ?? {};
  const { title, history, records, Store } = kinds[type];
  const [store, setStore] = useState(() => new Store(params.dwxxData, params.billId));
  const [count, setCount] = useState(0);

  /** Where only tiers can be paid, the recharge takes one of them. */
  const chooseTier = () =>
    navigation.navigate('FixedRechargeSelectionScreen', {
      onChoose: (tier: ChosenTier) => store instanceof RechargeStore && store.takeTier(tier),
    });

  async function confirm() {
    const isSameSession = captureSession();
    const isOpen = () =>
      isSameSession() && navigation.getState().routes.some(({ key }) => key === route.key);
    try {
      const { data, isPaid } = await settlePayment(store);
      track(type === PartyPaymentType.supplierPay ? 'UA_PROVIDER' : 'UA_CUSTOMER', {
        step: '开单',
        payType: type,
      });
      if (!isOpen()) return;
      if (isPaid && !store.isEdit) {
        const subtype = store.kind === 'pay' ? BillSubType.PURCHASE : BillSubType.SALE;
        const { routes } = navigation.getState();
        const own = routes.findIndex(({ key }) => key === route.key);
        const successBackScreen = routes[own - 1]?.name;
        const result = { type: store.kind, subtype, data, successBackScreen };
        navigation.navigate('BillSuccessScreen', { ...result, ...NavigationUtl.put(navigation) });
        // The next payment is another one, of the same customer or supplier.
        setStore(new Store(store.party));
        setCount(count + 1);
      } else navigation.goBack();
      params.completeHandler?.();
      if (isPaid && store.kind === 'recharge') {
        NewbieTaskManager.shared().report('createRechargeBillPay');
      }
    } catch (error) {
      if (isSameSession()) tellRefusedPayment(error, chooseTier);
    }
  }

  function openHistory() {
    const { party } = store;
    if (!party) return Toast.show(t('currentNotSelCus'));
    const former = { title: t(history), type: records, dwxxId: party.id };
    // What is typed waits beneath, so that no second form can open over it.
    if (store.isTouched)
      navigation.push('CustomerPayRecordsScreen', { ...former, disabledEdit: true });
    else navigation.replace('CustomerPayRecordsScreen', former);
  }

  return (
    <CustomerPayPage
      {...props}
      key={count}
      store={store}
      title={params.name ?? t(title)}
      asksForParty
      onHistory={store.isEdit ? undefined : openHistory}
      onLoaded={store instanceof RechargeStore ? () => store.setupObs() : undefined}
      onConfirm={confirm}
    >
      {store instanceof RechargeStore ? (
        <RechargeFields store={store} navigation={navigation} onReselect={chooseTier} />
      ) : null}
      {store instanceof CollectionStore ? <CollectionFields store={store} /> : null}
      {type === PartyPaymentType.supplierPay ? null : (
        <OnlinePayInvitation onOpen={() => track(EventName.CUSTOMER_PAY_INTO_ONLINE_PAY)} />
      )}
    </CustomerPayPage>
  );
});
