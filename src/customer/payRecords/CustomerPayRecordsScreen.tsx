import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { BillSubType } from '../../bill/BillSubType';
import { BillHistoryFragment } from '../../bill/history/BillHistoryFragment';
import { HistoryLists } from '../../bill/history/HistoryLists';
import { TabsView } from '../../components/filter/TabsView';
import { EmptyView } from '../../components/list/EmptyView';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PartyPaymentType } from '../PartyPaymentType';
import { rechargeRight } from '../rechargeRight';
import type { TargetType } from '../TargetType';
import { CustomerPayRecordsType } from './CustomerPayRecordsType';

interface Params {
  dwxxId?: number;
  /** The same, from pages that know customers only. */
  custId?: number;
  title?: string;
  /** One kind of payments; without it the party's own kinds stand side by side. */
  type?: CustomerPayRecordsType;
  targetType?: TargetType;
  disabledEdit?: boolean;
}

const { customer, provider } = Features;

const lists: Record<CustomerPayRecordsType, { list: BillSubType; title: TextKey; right: string }> =
  {
    [CustomerPayRecordsType.recharge]: {
      list: BillSubType.RECHARGE_BILL,
      title: 'rechargeDetail',
      right: customer.chargeCheck,
    },
    [CustomerPayRecordsType.collectMoney]: {
      list: BillSubType.RECEIPT_BILL,
      title: 'receiveMoneyDetail',
      right: customer.receiveMoney,
    },
    [CustomerPayRecordsType.payMoney]: {
      list: BillSubType.PAYMENT_BILL,
      title: 'payMoneyDetail',
      right: provider.payingMoney,
    },
  };

const { recharge, collectMoney, payMoney } = CustomerPayRecordsType;

/**
 * What one customer or supplier paid or was paid, whenever it was. Behind his balance it begins with the
 * days that lists begin with on this device.
 */
export const CustomerPayRecordsScreen = observer(function CustomerPayRecordsScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { custId, dwxxId = custId, title, type, targetType, disabledEdit } = route.params;
  const [opened] = useState(
    () =>
      new HistoryLists({
        isFromBuyRecords: route.name !== 'CustomerBalanceDetailScreen',
        passedFilterParam: { compId: dwxxId },
      }),
  );
  const [chosen, setChosen] = useState<BillSubType>();
  const own = targetType === 'supplier' ? [payMoney] : [recharge, collectMoney];
  const kinds = (type ? [type] : own)
    .map((kind) => lists[kind])
    .filter(({ right }) => PermissionSvc.hasPermission(right));
  const index = Math.max(
    kinds.findIndex((kind) => kind.list === chosen),
    0,
  );
  const list = kinds[index]?.list;
  useEffect(() => {
    const isSupplier = type === payMoney || targetType === 'supplier';
    track(isSupplier ? 'UA_PROVIDER' : 'UA_CUSTOMER', { step: '单据记录', recordType: type });
  }, [type, targetType]);

  const mayRefund =
    list !== BillSubType.PAYMENT_BILL &&
    !disabledEdit &&
    PermissionSvc.hasPermission(rechargeRight()) &&
    PermissionSvc.hasPermission(customer.chargeCancel);
  const refund = () =>
    navigation.navigate('CustomerPayScreen', {
      type: PartyPaymentType.customerRefund,
      dwxxData: dwxxId && { id: dwxxId },
    });

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={title ?? t(kinds.length === 1 ? kinds[0].title : 'payRecords')}
        navigationRightItem={mayRefund ? t('refundBalance') : undefined}
        onRightClickHandler={refund}
      />
      <DuoContentSafeAreaView>
        {kinds.length > 1 ? (
          <TabsView
            items={kinds.map((kind) => ({ key: kind.list, item: { title: t(kind.title) } }))}
            activeItemIndex={index}
            onTabItemClick={(next) => setChosen(opened.turn(list, kinds[next].list))}
          />
        ) : null}
        {list ? (
          <BillHistoryFragment
            key={list}
            store={opened.getStore(list)}
            billSubType={list}
            disabledEdit={disabledEdit}
            navigation={navigation}
          />
        ) : (
          <EmptyView desc={PermissionSvc.DEFAULT_NO_PERMISSION_MESSAGE} />
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});
