import { BillType } from '../../bill/BillType';
import type { BillEditorParams } from '../../bill/editor/BillEditorSession';
import { leaveSettledBill } from '../../bill/paying/leaveSettledBill';
import type { PaidOff } from '../../bill/paying/settle/settleBill';
import { Features } from '../../core/rights/Features';
import { stores } from '../../core/stores';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ShopBillSession } from './ShopBillSession';
import type { TransferKind, TransfersEditorStore } from './TransfersEditorStore';

export type TransfersEditorParams = BillEditorParams & TransferKind;

/** The editor of goods that leave the shop, or that one of the chain is asked for. */
export class TransfersEditorSession extends ShopBillSession<
  TransfersEditorStore,
  TransfersEditorParams
> {
  protected readonly routeName = 'TransfersBillEditor';

  constructor(
    navigation: ScreenProps['navigation'],
    route: ScreenProps<TransfersEditorParams | undefined>['route'],
  ) {
    super(stores.transfersEditorStore, navigation, route);
  }

  protected get right() {
    if (this.store.isMoveGoods) return Features.apply.add;
    const { add, edit } = Features.transferOut;
    return this.params.type === 'edit' ? edit : add;
  }

  protected override followParams() {
    this.store.setKind(this.params);
  }

  protected override isSameKind({ isChainTransfer, isMoveGoods = false }: TransfersEditorParams) {
    const { store } = this;
    const isInChain = isChainTransfer || isMoveGoods;
    return isInChain === store.isChainTransfer && isMoveGoods === store.isMoveGoods;
  }

  openGoodsPicker = () => {
    const { isMoveGoods } = this.store;
    this.navigation.navigate('GoodsAddScreenV2', {
      billType: BillType.TRANSFERS,
      extraQueryData: { isMoveGoods },
    });
  };

  protected override showSuccess(saved: PaidOff, mayMoveOn: () => boolean) {
    const { navigation, routeKey: key, routeName: name, params } = this;
    const { onBack, successBackScreen } = params;
    const route = { key, name, params: { type: BillType.TRANSFERS, onBack, successBackScreen } };
    return leaveSettledBill(saved, { navigation, route }, mayMoveOn);
  }
}
