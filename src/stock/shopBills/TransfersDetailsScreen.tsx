import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { BillType } from '../../bill/BillType';
import { BillDetailNavRightItem } from '../../bill/details/BillDetailNavRightItem';
import {
  type DetailAction,
  type DetailOption,
  DetailOptions,
} from '../../bill/history/transfers/DetailOptions';
import type { ShopBillLine, Transfer } from '../../bill/history/transfers/ShopBill';
import { TransfersTypes } from '../../bill/history/transfers/TransfersTypes';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { asSeen } from '../../core/saving/asSeen';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { toCopy, toEdit } from './editShopBill';
import { printLabelsOf } from './printLabelsOf';
import { ShopBillDetails, sumOf } from './ShopBillDetails';
import { TransferCalcBy, TransfersDetailsStore } from './TransfersDetailsStore';
import { useSavedShopBill } from './useSavedShopBill';

interface Params {
  id: number | string;
  type?: TransfersTypes;
  from?: string;
}

export const asOption = ({ key, title, iconConfig }: DetailAction) => ({
  type: key,
  title: t(title),
  iconConfig,
});

const CHANGES = [EventTypes.SYNC_TRANSFERS];

/** One transfer between the business's own shops, and what its state allows on this side. */
export const TransfersDetailsScreen = observer(function TransfersDetailsScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => {
    const { id, type = TransfersTypes.OUT, from } = route.params;
    return new TransfersDetailsStore(id, type, from);
  });
  const { billDetails: bill, store: list, enableShowPrice, calcBy, seen, lines } = store;
  const unread = useSavedShopBill(store, CHANGES);
  const [price, money] = store.moneyFields();

  /** Asks, does it, and tells the lists. */
  async function take(question: TextKey, step: () => Promise<unknown> | undefined, leaves = false) {
    if (!(await asyncConfirmAlert({ message: t(question), showCancelBtn: true }))) return;
    await go(step, leaves);
  }

  async function go(step: () => Promise<unknown> | undefined, leaves = false) {
    await withLoading(() =>
      asSeen(
        async () => step(),
        () => store.renew(),
      ),
    );
    EventBus.emit(EventTypes.SYNC_TRANSFERS);
    EventBus.emit(EventTypes.REFRESH_GOODS_INV);
    list?.reload().catch(() => undefined);
    if (leaves) navigation.goBack();
  }

  const putIn = (byCount?: boolean) => () => list?.transfersIn(seen, byCount);
  const receive = () => take('isSureReceiveTransfer', putIn());

  const editable = (transfer: Transfer) =>
    toEdit(transfer, transfer.billDetails ?? [], {
      otherShop: { id: transfer.otherShopId, name: transfer.vxCaption?.otherShopId ?? '' },
      ownerId: transfer.deliver,
      proDate: transfer.bizDate ?? '',
    });

  const actions: Record<DetailOption, () => unknown> = {
    [DetailOptions.PRINT]: () => list?.printBill(store.id),
    [DetailOptions.ADD]: () =>
      navigation.navigate('TransfersBillEditor', {
        type: 'add',
        data: toCopy(lines),
        successBackScreen: 'GoodsIndexScreen',
      }),
    [DetailOptions.EDIT]: () =>
      bill &&
      navigation.navigate('TransfersBillEditor', {
        type: 'edit',
        successBackScreen: 'TransfersDetailsScreen',
        data: editable(bill),
        async readAnew() {
          await store.syncDetail();
          return store.billDetails && editable(store.billDetails);
        },
      }),
    [DetailOptions.SCAN_CHECK]: () =>
      navigation.navigate('ScanAndCheckGoodsScreen', {
        billInfo: {
          billId: bill?.id,
          billNo: bill?.outBillNo,
          billType: BillType.TRANSFERS,
          details: lines.map((line) => ({ ...line, num: line.commitNum })),
          propFn: (isAgreed: boolean, byCount: boolean) =>
            isAgreed ? go(putIn(byCount)) : receive(),
        },
      }),
    [DetailOptions.INV_IN]: receive,
    [DetailOptions.ROLLBACK]: () => take('isSureRollBackTransfer', () => list?.rollBack(seen)),
    [DetailOptions.CANCELLATION]: () =>
      take('isSureCancelBill', () => list?.cancellationBill(seen), true),
    [DetailOptions.PRINTTAG]: () => printLabelsOf(lines, navigation),
  };

  async function select(option: DetailOption) {
    if (!store.isCurrShopDocuments) {
      Toast.show(t('pleaseSwitchShopToControl'));
      return;
    }
    try {
      await actions[option]();
    } catch (error) {
      showError(error);
    }
  }

  const showGoods = ({ tenantSpuId }: ShopBillLine) =>
    navigation.navigate('GoodsDetailsScreen', { type: 'check', goodsId: tenantSpuId });

  const textOf = (some: readonly ShopBillLine[]) => {
    const num = sumOf(some, 'commitNum');
    if (!enableShowPrice) return { figure: piecesText(num) };
    const [line] = some;
    const each = some.length === 1 ? `${moneyText(Number(line[price]) || 0)} × ` : '× ';
    return { figure: moneyText(sumOf(some, money)), note: `${each}${piecesText(num)}` };
  };

  return (
    <ShopBillDetails
      title={t('transfersDetail')}
      bill={bill}
      unread={unread}
      groups={store.groups}
      lines={lines}
      textOf={textOf}
      totalNum={store.transfersNum}
      totalMoney={store.transfersSum}
      options={(list?.getDetailsOptions(store.id, bill) ?? []).map(asOption)}
      onSelect={select}
      onGoods={showGoods}
      menu={
        <BillDetailNavRightItem
          options={(bill ? (list?.getDetailsOptionsHeader(store.id, bill) ?? []) : []).map(
            asOption,
          )}
          onSelect={select}
        />
      }
    >
      {store.canChangeCalcBy ? (
        <Touchable role="button" style={styles.basis} onPress={() => store.changeCalcBy()}>
          <IconFont name="stockChangeIcon" size={16} color={colors.qk_orangeColor} />
          <Text style={styles.basisText}>
            {t(calcBy === TransferCalcBy.TRANSFERS_PRICE ? 'calTransferPrice' : 'calPurchasePrice')}
          </Text>
        </Touchable>
      ) : null}
    </ShopBillDetails>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    basis: {
      minHeight: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: 6,
      paddingHorizontal: 16,
    },
    basisText: { ...texts(theme).body, color: theme.colors.qk_orangeColor },
  });
}
