import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { BillType } from '../../bill/BillType';
import type { BillEditorParams } from '../../bill/editor/BillEditorSession';
import { useBillEditorPage } from '../../bill/editorPage/useBillEditorPage';
import { GoodsAddStore } from '../../bill/goodsPicker/GoodsAddStore';
import type { PaidOff } from '../../bill/paying/settle/settleBill';
import { Features } from '../../core/rights/Features';
import { t } from '../../core/texts/i18n';
import { NavigationUtl } from '../../navigation/NavigationUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ShopBillEditor } from '../shopBills/ShopBillEditor';
import { ShopBillSession } from '../shopBills/ShopBillSession';
import { ApplyGoodsEditStore } from './ApplyGoodsEditStore';
import { ApplySuccessType } from './applySuccess';

/** All editors share it: there is one requisition at a time, and one draft. */
const applyStore = new ApplyGoodsEditStore();

class ApplyGoodsSession extends ShopBillSession<ApplyGoodsEditStore> {
  protected readonly routeName = 'ApplyGooodsEditor';

  constructor(
    navigation: ScreenProps['navigation'],
    route: ScreenProps<BillEditorParams | undefined>['route'],
  ) {
    super(applyStore, navigation, route);
  }

  protected get right() {
    return Features.apply.add;
  }

  openGoodsPicker = () => {
    const { store } = this;
    this.navigation.navigate('GoodsAddScreenV2', {
      billType: BillType.APPLY,
      getStore: () => new GoodsAddStore(BillType.APPLY, { isMoveGoods: true }, store),
    });
  };

  protected override showSuccess({ data }: PaidOff, mayMoveOn: () => boolean) {
    if (!mayMoveOn()) return;
    const { billNo, totalNum, transfersOutName: shopName } = data;
    this.navigation.navigate('ApplyBillSuccessScreen', {
      type: ApplySuccessType.Bill,
      data: { billNo, totalNum, shopName, isEdit: this.params.type === 'edit' },
      duoBillEditorRouteKey: this.routeKey,
      ...NavigationUtl.put(this.navigation),
    });
  }
}

/** Asks another shop of the business for goods. */
export const ApplyGoodsEditor = observer(function ApplyGoodsEditor(
  props: ScreenProps<BillEditorParams | undefined>,
) {
  const { navigation, route } = props;
  const [editor] = useState(() => new ApplyGoodsSession(navigation, route));
  const leave = useBillEditorPage(editor, props);
  return (
    <ShopBillEditor
      editor={editor as unknown as ShopBillSession}
      route={route}
      onBack={leave}
      shopTitle={t('targetShop')}
    />
  );
});
