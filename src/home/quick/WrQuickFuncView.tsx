import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { QuickFuncGrid, QuickFuncTile } from './QuickFuncTile';
import { WrQuickFuncStore, wrTargets } from './WrQuickFuncStore';

interface Props {
  navigation: ScreenProps['navigation'];
}

/** What the shop does with the wholesaler that it is linked to. */
export const WrQuickFuncView = observer(function WrQuickFuncView({ navigation }: Props) {
  const [store] = useState(() => new WrQuickFuncStore());
  useEffect(() => store.handleInitFuncItems(), [store]);
  const offered = store.funcItems.filter(({ id }) =>
    PermissionSvc.hasPermission(wrTargets[id].right),
  );

  return (
    <QuickFuncGrid>
      {offered.map(({ id, ...item }) => (
        <QuickFuncTile
          key={id}
          {...item}
          onPress={() => navigation.navigate(wrTargets[id].screen, wrTargets[id].params)}
        />
      ))}
    </QuickFuncGrid>
  );
});
