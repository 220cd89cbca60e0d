import { useState } from 'react';
import { useReading } from '../components/list/useReading';
import { showError } from '../components/popup/showError';
import { Toast } from '../components/popup/Toast';
import { withLoading } from '../components/popup/withLoading';
import { t } from '../core/texts/i18n';
import { useUnsavedWork } from '../duo/useUnsavedWork';
import type { ScreenProps } from '../navigation/ScreenProps';
import { PasterSortStore } from './PasterSortStore';
import { StickerSvc } from './StickerSvc';
import type { StickerOperations } from './stickerOperations';

/** What both pages do on which a sticker's functions are chosen and put in order. */
export function useFunctionSort(
  { navigation, route }: ScreenProps<{ code: string }>,
  operations: StickerOperations = StickerSvc,
) {
  const { code } = route.params;
  const [store, setStore] = useState<PasterSortStore>();
  const { emptiness } = useReading(async () => {
    const { funcs } = await operations.get(code);
    setStore(new PasterSortStore(funcs));
  });
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => Boolean(store?.hasChanges),
  });

  async function save() {
    if (!store?.hasChanges) return navigation.goBack();
    try {
      await withLoading(() => operations.saveFuncs(code, store.changes));
      store.finish();
      Toast.success(t('saveSuccess'));
      if (navigation.isFocused()) navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  return { store, emptiness, leave, save };
}
