import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { TickedBar } from '../../components/list/TickedBar';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { t } from '../../core/texts/i18n';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { type BatchPick, BatchPickGoodsStore, type PickedPair } from './BatchPickGoodsStore';
import { GoodsItemView } from './GoodsItemView';
import { GoodsSelectionPage } from './GoodsSelectionPage';
import { GoodsSelectionContext } from './useGoodsSelectionStore';

interface Params extends BatchPick {
  onSelectEnd: (chosen: PickedPair) => void;
}

/** Chooses an activity's goods. Whichever way it is left, the choice is handed over. */
export const BatchPickGoodsScreen = observer(function BatchPickGoodsScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const [store] = useState(() => new BatchPickGoodsStore(route.params));
  const { ticked, disabledChoose } = store;

  async function handOver() {
    const mayLeave =
      ticked.size > 0 ||
      (await asyncConfirmAlert({ message: t('noSelAnyGoods'), showCancelBtn: true }));
    if (!mayLeave || store.isDone) return false;
    store.finish();
    route.params.onSelectEnd(store.selectedGoodsItems);
    return true;
  }

  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => !store.isDone && !disabledChoose,
    ask: handOver,
  });

  return (
    <GoodsSelectionPage store={store} navigation={navigation} onLeave={leave}>
      {disabledChoose ? null : (
        <TickedBar
          ticked={ticked}
          rows={store.dataSource}
          list={store}
          action={t('confirm')}
          onPress={leave}
          loadRows={() => store.tickedGoods()}
          renderItem={({ item }) => (
            <GoodsSelectionContext value={store}>
              <GoodsItemView goods={item} />
            </GoodsSelectionContext>
          )}
        />
      )}
    </GoodsSelectionPage>
  );
});
