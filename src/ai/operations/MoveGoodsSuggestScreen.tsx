/*
 * Lists goods of this shop that sell elsewhere and turns the ticked moves into transfers.
 * SuggestionPage frames the list and the bar, and all of them share one store that lives as long
 * as the screen. Cells read and change ticks and typed numbers in that store, and send() leaves
 * the saving to it. A message goes out if nothing is ticked, and the right to add transfers is
 * checked before anything is saved.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { endEditing } from '../../components/form/endEditing';
import { fieldScroll } from '../../components/list/fieldScroll';
import { PagedList } from '../../components/list/PagedList';
import { TickedBar } from '../../components/list/TickedBar';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { MoveGoodsCell } from './MoveGoodsCell';
import { MoveGoodsSuggestStore } from './MoveGoodsSuggestStore';
import type { MoveItem } from './OperationsSvc';
import { SuggestionPage } from './SuggestionPage';

/** What rests in this shop and sells in others. */
export const MoveGoodsSuggestScreen = observer(function MoveGoodsSuggestScreen({
  navigation,
  route,
}: ScreenProps) {
  const [store] = useState(() => new MoveGoodsSuggestStore());
  const renderRow = useCallback(
    ({ item }: { item: MoveItem }) => <MoveGoodsCell item={item} store={store} />,
    [store],
  );

  // Runs once for the store, when the screen opens: saves whose answer was lost earlier are
  // settled for each shop in turn.
  useEffect(() => {
    store.checkFormer().catch(showError);
  }, [store]);

  async function send() {
    // Editing is ended before ticks and numbers are read, as save() takes the numbers as they
    // stand in the store.
    await endEditing();
    if (!store.ticked.size) return Toast.show(t('goodsNotNull'));
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.transferOut.add)) return;
    try {
      // Throws before the first transfer if the ticked numbers exceed the stock: 3 pieces for one
      // shop and 4 for another are 7, too many for a stock of 5.
      await withLoading(() => store.save());
      Toast.success(spaced(t('transfersBill'), t('productSuccess')));
      navigation.navigate('GoodsIndexScreen', { initTabMode: 'TransfersTabScreen' });
    } catch (error) {
      showError(error);
    }
    // Reached after success and failure alike. A failure may come when some shops already have
    // their transfer, so the list is fetched anew in both cases.
    store.reload().catch(showError);
  }

  return (
    <SuggestionPage
      title={t('moveSuggestions')}
      store={store}
      navigation={navigation}
      route={route}
      bar={
        <TickedBar
          ticked={store.ticked}
          rows={store.moves}
          list={{
            isNoMoreData: store.isNoMoreData,
            // The bar ticks moves, not list rows: a row with three suggested shops counts as
            // three. The moves are therefore read from the store only after loading has ended.
            loadAll: () => store.loadAll().then(() => store.moves),
          }}
          action={t('generateTransfer')}
          onPress={send}
        />
      }
    >
      <PagedList
        renderScrollComponent={fieldScroll}
        store={store}
        estimatedItemSize={170}
        keyboardShouldPersistTaps="handled"
        emptyText={t('nothingToMove')}
        renderItem={renderRow}
      />
    </SuggestionPage>
  );
});
