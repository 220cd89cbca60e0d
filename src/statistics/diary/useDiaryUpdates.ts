import { useEffect } from 'react';
import { AppState } from 'react-native';
import { atMostEvery } from '../../core/loading/atMostEvery';
import { KZMessageType } from '../../message/KZMessageType';
import { BETWEEN_UPDATES_MS, pushMessageCenter } from '../../message/pushMessageCenter';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { DiaryTabStore } from './DiaryTabStore';

/** Keeps the diary up to date while it is in sight. */
export function useDiaryUpdates(store: DiaryTabStore, navigation: ScreenProps['navigation']) {
  useEffect(() => {
    function comeToFront() {
      store.goOnWithToday();
      store.queryQuietly();
      store.loadShops();
    }
    // The first focus may have passed already.
    if (navigation.isFocused()) comeToFront();
    const stopFocus = navigation.addListener('focus', comeToFront);
    const appState = AppState.addEventListener('change', (state) => {
      if (state === 'active' && navigation.isFocused()) comeToFront();
    });
    const updates = atMostEvery(BETWEEN_UPDATES_MS, () => {
      if (!navigation.isFocused()) return;
      store.goOnWithToday();
      store.queryQuietly(true);
    });
    const pushed = pushMessageCenter.addObserver(
      updates.run,
      KZMessageType.KZMessageQuilloIndexUpdate,
    );
    return () => {
      updates.stop();
      stopFocus();
      appState.remove();
      pushMessageCenter.removeObserver(pushed);
      store.dispose();
    };
  }, [store, navigation]);
}
