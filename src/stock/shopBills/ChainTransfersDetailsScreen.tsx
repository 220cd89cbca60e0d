import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { type DetailOption, DetailOptions } from '../../bill/history/transfers/DetailOptions';
import type { ShopBillLine } from '../../bill/history/transfers/ShopBill';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { asSeen } from '../../core/saving/asSeen';
import { stores } from '../../core/stores';
import { type TextKey, t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { asRequisition } from '../requisition/demand';
import { ChainTransfersDetailsStore, type DemandOption } from './ChainTransfersDetailsStore';
import { toCopy, toEdit } from './editShopBill';
import { ShopBillDetails, sumOf } from './ShopBillDetails';
import { asOption } from './TransfersDetailsScreen';
import { useSavedShopBill } from './useSavedShopBill';

interface Params {
  id: number | string;
  type: number;
  isMoveGoods?: boolean;
  chainUnitId?: number;
}

const CHANGES = [EventTypes.CHAIN_TRANSFER_SUCCESS, EventTypes.APPLY_GOODS_TO_MOVE_SUCCESS];

/** One transfer between businesses of a chain, or one demand, as this side sees it. */
export const ChainTransfersDetailsScreen = observer(function ChainTransfersDetailsScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const [store] = useState(() => {
    const { id, type, isMoveGoods, chainUnitId } = route.params;
    return new ChainTransfersDetailsStore(id, type, isMoveGoods, chainUnitId);
  });
  const { billDetails: bill, store: list, isMoveGoods, seen, lines } = store;
  const unread = useSavedShopBill(store, CHANGES);
  const kind = { isChainTransfer: true, isMoveGoods };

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
    EventBus.emit(EventTypes.CHAIN_TRANSFER_SUCCESS);
    EventBus.emit(EventTypes.REFRESH_GOODS_INV);
    if (leaves) navigation.goBack();
  }

  function editable({ id = 0, name = '' }: { id?: number; name?: string }) {
    const { billDetails: saved } = store;
    return (
      saved &&
      toEdit({ ...saved, shopId: stores.commonStore.shopId }, store.lines, {
        otherShop: { id, name, unitId: saved.chainUnitId },
        ownerId: saved.ownerId,
        proDate: saved.proDate || saved.bizDate || '',
      })
    );
  }

  const edit = (otherShop: { id?: number; name?: string }) =>
    navigation.navigate('TransfersBillEditor', {
      ...kind,
      type: 'edit',
      successBackScreen: 'ChainTransfersDetailsScreen',
      data: editable(otherShop),
      async readAnew() {
        await store.syncDetail();
        return editable(otherShop);
      },
    });

  const putIn = () => list?.transfersIn(seen);
  const receive = () => take('isSureReceiveTransfer', putIn);

  const transferActions: Partial<Record<DetailOption, () => unknown>> = {
    [DetailOptions.CANCELLATION]: () =>
      take('isSureCancelBill', () => list?.cancellationBill(seen), true),
    [DetailOptions.EDIT]: () => edit({ id: bill?.inShopId, name: bill?.inShopName }),
    [DetailOptions.PRINT]: () => list?.printBill(store.id),
    [DetailOptions.SCAN_CHECK]: () =>
      navigation.navigate('ScanAndCheckGoodsScreen', {
        billInfo: {
          billId: bill?.id,
          billNo: bill?.billNo,
          billType: 'chainTransfers',
          details: lines.map((line) => ({ ...line, num: line.commitNum })),
          propFn: (isAgreed: boolean) => (isAgreed ? go(putIn) : receive()),
        },
      }),
    [DetailOptions.INV_IN]: receive,
    [DetailOptions.ROLLBACK]: () => take('isSureRollBackTransfer', () => list?.rollBack(seen)),
  };

  const demandActions: Record<DemandOption, () => unknown> = {
    edit: () => edit({ id: bill?.targetShopId, name: bill?.targetShopName }),
    cancellation: () => take('isSureCancelBill', () => store.invalidMoveGoodsBill(seen), true),
    onCopy: () =>
      navigation.navigate('TransfersBillEditor', {
        ...kind,
        type: 'add',
        data: toCopy(lines),
        successBackScreen: 'ChainTransfersTabScreen',
      }),
    tomove: () =>
      navigation.navigate('ApplyGoodsTransferScreen', {
        isMoveGoods: true,
        chainUnitId: bill?.chainUnitId,
        data: bill && asRequisition(bill),
      }),
  };

  async function select(option: DetailOption | DemandOption) {
    if (!isMoveGoods && bill?.shopId !== stores.commonStore.shopId) {
      Toast.show(t('pleaseSwitchShopToControl'));
      return;
    }
    try {
      await (isMoveGoods
        ? demandActions[option as DemandOption]()
        : transferActions[option as DetailOption]?.());
    } catch (error) {
      showError(error);
    }
  }

  const showGoods = ({ tenantSpuId }: ShopBillLine) =>
    navigation.navigate('GoodsDetailsScreen', { type: 'check', goodsId: tenantSpuId });

  const textOf = (some: readonly ShopBillLine[]) => {
    const asked = sumOf(some, isMoveGoods ? 'num' : 'commitNum');
    if (!store.isEnded) return { figure: piecesText(asked) };
    const sent = sumOf(some, 'actualMoveNum');
    return { figure: `${t('askedShort')}${asked}`, note: `${t('sentShort')}${sent}` };
  };

  return (
    <ShopBillDetails<DetailOption | DemandOption>
      title={t(isMoveGoods ? 'demandDetails' : 'transfersDetail')}
      bill={bill}
      unread={unread}
      groups={store.groups}
      lines={lines}
      textOf={textOf}
      totalNum={store.transfersNum}
      options={
        isMoveGoods
          ? store.getMoveGoodsDetailsOptions()
          : (list?.getDetailsOptions(store.id, bill) ?? []).map(asOption)
      }
      onSelect={select}
      onGoods={isMoveGoods ? undefined : showGoods}
    />
  );
});
