import { useEffect } from 'react';
import { AppState } from 'react-native';
import { useNewDay } from '../components/filter/useNewDay';
import { atMostEvery } from '../core/loading/atMostEvery';
import { stores } from '../core/stores';
import { KZMessageType } from '../message/KZMessageType';
import { BETWEEN_UPDATES_MS, pushMessageCenter } from '../message/pushMessageCenter';
import type { ScreenProps } from '../navigation/ScreenProps';

/** Keeps the figures up to date while the home screen is in sight. */
export function useHomeFigures(navigation: ScreenProps['navigation']) {
  const { queryStartDate: start, queryEndDate: end } = stores.homeFigures;
  useNewDay({ start, end }, () => stores.homeFigures.load());
  useEffect(() => {
    const { homeFigures, commonStore } = stores;

    function handleAppStateChange(state: string) {
      if (state === 'active' && navigation.isFocused()) homeFigures.load();
    }

    // Whoever comes back may have sold something; the first focus may have passed already.
    if (navigation.isFocused()) homeFigures.load();
    const stopFocus = navigation.addListener('focus', () => {
      homeFigures.load();
      commonStore.fetchIsChainShop();
    });
    const appState = AppState.addEventListener('change', handleAppStateChange);
    const updates = atMostEvery(BETWEEN_UPDATES_MS, () => {
      if (navigation.isFocused()) homeFigures.load();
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
    };
  }, [navigation]);
}
