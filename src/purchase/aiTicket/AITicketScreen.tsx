/*
 * Lists the reading tasks of photographed tickets and starts an upload as soon as the screen
 * opens. That first upload and the add button share one function, which feeds the store that the
 * page shows. Tapping a task's action leads to the order or purchase it became, or to the scan
 * screen while it has none.
 */
import { useCallback, useEffect, useState } from 'react';
import { showError } from '../../components/popup/showError';
import { t } from '../../core/texts/i18n';
import { StorageType } from '../../goods/editor/ScanStorageTypes';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ITicketStatus, type ReadingTask } from './AiTicketApi';
import { OcrGuide } from './OcrGuide';
import { ReadingTaskPage } from './ReadingTaskPage';
import { ReadingTaskStore } from './ReadingTaskStore';
import { showUploadSourceSheet, type UploadSource } from './UploadSourceSheet';
import { uploadTickets } from './uploadTickets';

/** Suppliers' tickets that were photographed, and the way of each into stock. */
export function AITicketScreen({
  navigation,
  route,
}: ScreenProps<{ source?: UploadSource } | undefined>) {
  // The initializer makes one store per mounted screen, so read keeps its identity across renders.
  const [store] = useState(() => new ReadingTaskStore('ticket'));
  // Keeps the source from the first render; later route params don't start another upload.
  const [first] = useState(route.params?.source);

  const read = useCallback(
    (source?: UploadSource) => uploadTickets({ store, navigation, source }).catch(showError),
    [store, navigation],
  );

  // Runs again if read or first changes, and each run starts an upload, so both have to stay
  // stable.
  useEffect(() => {
    read(first);
  }, [read, first]);

  function open({ id, docId, purBillId, isOrder }: ReadingTask) {
    // The order is tested first because purBillId is set for both kinds: 12 with isOrder 1 opens
    // the order, 12 without it the purchase.
    if (purBillId && isOrder) {
      return navigation.navigate('PurchaseOrderDetailsScreen', { key: purBillId });
    }
    if (purBillId) return navigation.navigate('PurchaseDetailsScreen', { billId: purBillId });
    const param = { storageType: StorageType.AI, type: 'async', id, docId };
    navigation.navigate('ScanStorageScreen', { param });
  }

  return (
    <ReadingTaskPage
      store={store}
      title={t('Read pictures into the library')}
      header={<OcrGuide />}
      addTitle={t('scanTicketEntry')}
      onAdd={() => showUploadSourceSheet().then(read)}
      more={{ title: t('scanLabel'), onPress: () => navigation.navigate('TaskListScreen') }}
      onAction={open}
      actionOf={({ state }) => {
        if (state === ITicketStatus.Success) return t('goInStock');
        return state === ITicketStatus.Created ? t('scanShowBill') : undefined;
      }}
    />
  );
}
