import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { BillDetailFooter } from '../../bill/details/BillDetailFooter';
import { SavedGoodsRow } from '../../bill/details/cells/SavedGoodsRow';
import { linesByStyle } from '../../bill/details/linesByStyle';
import { VoidedNote } from '../../bill/details/VoidedNote';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { useReading } from '../../components/list/useReading';
import { useRenewal } from '../../components/list/useRenewal';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { EventBus } from '../../core/events/EventBus';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { useShopUpdates } from '../../message/useShopUpdates';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillPrintSvc } from '../../print/BillPrintSvc';
import { usePrintKey } from '../../print/usePrintKey';
import { BillDetailSPUGoodsCell, figuresOf } from './BillDetailSPUGoodsCell';
import { changeOrder, voidOrder } from './changeOrder';
import {
  FooterOptionType,
  type OrderAction,
  type OrderCell,
  type OrderDetailsStore,
} from './OrderDetailsStore';

async function runShown(action: () => unknown) {
  try {
    await action();
  } catch (error) {
    showError(error);
  }
}

interface Props {
  navigation: ScreenProps['navigation'];
  store: OrderDetailsStore;
  /** Opens what was ordered to be delivered. */
  onDelivery: () => Promise<unknown>;
  /** What cells of the head open. */
  cells?: Partial<Record<NonNullable<OrderCell['key']>, () => unknown>>;
  /** What a kind of order does in a way of its own. */
  actions?: Partial<Record<OrderAction, () => unknown>>;
}

/** One order, with what is still to come of it and everything that its state allows. */
export const OrderDetailsPage = observer(function OrderDetailsPage(props: Props) {
  const { navigation, store, onDelivery, cells = {} } = props;
  const { kind, orderOriginalData, seen } = store;
  const isDelivering = useRef(false);

  const load = () => store.loadMallDetails();

  const { unread } = useReading(load);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a page shows one order
  useEffect(() => {
    const reload = () => load().catch(showError);
    const events = [kind.detailsEvent, kind.deliveryEvent];
    return EventBus.on(events, reload);
  }, [store]);
  // Beside its list it stays open while others take the goods in.
  useShopUpdates(useRenewal(load));

  async function change(message: string, deed: TextKey, act: () => Promise<unknown>) {
    const question = { message, confirmBtnTxt: t(deed), showCancelBtn: true };
    if (await asyncConfirmAlert(question)) await act();
  }

  async function deliver() {
    if (isDelivering.current) return;
    isDelivering.current = true;
    try {
      await onDelivery();
    } finally {
      isDelivering.current = false;
    }
  }

  function edit() {
    if (store.hasDeletedGoods) {
      const documentType = t(kind.name);
      AppAlert.alert(
        t('businessPromptDeletedGoodsEditTitle', { documentType }),
        t('businessPromptDeletedGoodsEditMessage', { documentType }),
        [{ text: t('back') }],
      );
      return;
    }
    const [route, params] = kind.editor;
    const back = NavigationUtl.put(navigation);
    const { readAnew } = store;
    navigation.navigate(route, {
      ...params,
      type: 'edit',
      data: orderOriginalData,
      readAnew,
      ...back,
    });
  }

  const actions: Record<OrderAction, () => unknown> = {
    [FooterOptionType.PRINT]: () =>
      BillPrintSvc.printBill({ ...kind.print, printType: 'bill', id: store.billId }),
    [FooterOptionType.DELIVERY]: deliver,
    [FooterOptionType.PAY]: () =>
      navigation.navigate('OrderDepositScreen', { orderId: store.billId }),
    [FooterOptionType.EDIT]: edit,
    [FooterOptionType.CANCELLATION]: () =>
      change(store.cancelQuestion, 'voidBill', () => voidOrder(store, seen)),
    [FooterOptionType.DONE]: () => {
      const money = moneyText(store.moneyBack);
      const question = store.questionToEnd(
        store.moneyBack ? t('orderDoneBringsBack', { money }) : t('isOrderDone'),
      );
      return change(question, 'orderDone', () => changeOrder(store, () => store.orderDone(seen)));
    },
    ...props.actions,
  };

  async function onFooterOptionItemClick(type: OrderAction) {
    if (!store.isCurrShopOrder) {
      Toast.show(t('pleaseSwitchShopToControl'));
      return;
    }
    await runShown(actions[type]);
  }

  usePrintKey(() => orderOriginalData && onFooterOptionItemClick(FooterOptionType.PRINT));

  const { basicCells, paymentCells, otherCells, totalNum, totalMoney } = store;
  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(kind.title)}
        statusBarStyle="dark-content"
        navigationRightItem={t(kind.recordTitle)}
        onRightClickHandler={() => navigation.navigate(kind.recordRoute, { key: store.billId })}
      />
      {orderOriginalData ? (
        <>
          {orderOriginalData.main.flag === -1 ? <VoidedNote /> : null}
          <FlatList
            style={styles.list}
            data={
              kind.isByStyle
                ? linesByStyle(store.goodsLines)
                : store.goodsLines.map((line) => ({ key: String(line.id), data: [line] }))
            }
            keyExtractor={({ key }) => key}
            initialNumToRender={12}
            ListHeaderComponent={
              <View>
                <Cells cells={basicCells} open={cells} />
                <Cells cells={paymentCells} open={cells} />
                <Cells cells={otherCells} open={cells} />
              </View>
            }
            renderItem={({ item: { data } }) =>
              kind.isByStyle ? (
                <BillDetailSPUGoodsCell lines={data} store={store} />
              ) : (
                <SavedGoodsRow line={data[0]} {...figuresOf(data, store)} />
              )
            }
          />
          <BillDetailFooter
            totalNum={totalNum}
            totalMoney={totalMoney}
            options={store.footerOptions}
            onSelect={onFooterOptionItemClick}
          />
        </>
      ) : (
        <View style={styles.list}>{unread}</View>
      )}
    </DuoContentSafeAreaView>
  );
});

function Cells({ cells, open }: { cells: OrderCell[]; open: NonNullable<Props['cells']> }) {
  return (
    <View style={styles.group}>
      {cells.map(({ key, title, value }) => {
        const onPress = key && open[key];
        return (
          <FormEditorCell
            key={title}
            title={title}
            value={String(value)}
            readOnly={!onPress}
            onPress={onPress && (() => runShown(onPress))}
            showSeparator
          />
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  group: { marginBottom: 11 },
});
