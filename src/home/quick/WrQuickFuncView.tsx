import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { QuickFuncGrid, QuickFuncTile } from './QuickFuncTile';
import { WrQuickFuncStore } from './WrQuickFuncStore';

const targets: Record<number, { screen: string; right: string; params?: object }> = {
  1: {
    screen: 'ChainGoodsStockInScreen',
    right: Features.purchase.chainSaleGoods,
    params: { isWr: true },
  },
  2: { screen: 'ChainAskGoodsScreen', right: Features.apply.add },
  4: { screen: 'WrInventoryQuickcheckScreen', right: Features.goods.checkInv },
  6: { screen: 'WrAssociateUpstreamScreen', right: Features.funcSetting.setting },
  7: { screen: 'WrSettingScreen', right: Features.funcSetting.setting },
};

interface Props {
  navigation: ScreenProps['navigation'];
}

/** What the shop does with the wholesaler that it is linked to. */
export const WrQuickFuncView = observer(function WrQuickFuncView({ navigation }: Props) {
  const [store] = useState(() => new WrQuickFuncStore());
  useEffect(() => store.handleInitFuncItems(), [store]);
  const offered = store.funcItems.filter(({ id }) =>
    PermissionSvc.hasPermission(targets[id].right),
  );

  return (
    <QuickFuncGrid>
      {offered.map(({ id, ...item }) => (
        <QuickFuncTile
          key={id}
          {...item}
          onPress={() => navigation.navigate(targets[id].screen, targets[id].params)}
        />
      ))}
    </QuickFuncGrid>
  );
});
