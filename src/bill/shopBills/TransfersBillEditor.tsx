import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { Features } from '../../core/Features';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillType } from '../BillType';
import type { BillEditorParams } from '../editor/BillEditorSession';
import { useBillEditorPage } from '../editorPage/useBillEditorPage';
import { leaveSettledBill } from '../paying/leaveSettledBill';
import type { PaidOff } from '../paying/settle/settleBill';
import { ShopBillEditor } from './ShopBillEditor';
import { ShopBillSession } from './ShopBillSession';
import type { TransferKind, TransfersEditorStore } from './TransfersEditorStore';

type Params = BillEditorParams & TransferKind;

class TransfersEditorSession extends ShopBillSession<TransfersEditorStore, Params> {
  protected readonly routeName = 'TransfersBillEditor';

  constructor(
    navigation: ScreenProps['navigation'],
    route: ScreenProps<Params | undefined>['route'],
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

/** Sends goods to another shop, or asks one of the chain for them. */
export const TransfersBillEditor = observer(function TransfersBillEditor(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const [editor] = useState(() => new TransfersEditorSession(navigation, route));
  const leave = useBillEditorPage(editor, props);
  return (
    <ShopBillEditor
      editor={editor as unknown as ShopBillSession}
      route={route}
      onBack={leave}
      shopTitle={t(editor.store.isMoveGoods ? 'targetShop' : 'transferInShop')}
    />
  );
});
