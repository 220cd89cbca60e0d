/*
 * Puts the search field, the tabs and their pages around one store that lives as long as the
 * screen. Typing, changing the tab and getting the focus don't call the store's search themselves:
 * they turn to the reload, which has it as a callback. Results reach the pages through the
 * context, and while the field is empty a tab shows the search history instead.
 */
import { observer } from 'mobx-react-lite';
import { type ComponentType, useEffect, useState } from 'react';
import { TabView } from 'react-native-tab-view';
import { AppAlert } from '../../components/popup/AppAlert';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { clipped } from '../../platform/clipped';
import { turnsSideways } from '../../platform/turnsSideways';
import { createRetainedGlobalSearchReload } from './createRetainedGlobalSearchReload';
import { GlobalSearchAllScreen } from './GlobalSearchAllScreen';
import { GlobalSearchContext, useGlobalSearchStore } from './GlobalSearchContext';
import { GlobalSearchStore } from './GlobalSearchStore';
import { GlobalSearchTabBar } from './GlobalSearchTabBar';
import { GlobalSearchType } from './GlobalSearchType';
import {
  GlobalSearchCustScreen,
  GlobalSearchFunctionScreen,
  GlobalSearchGoodsScreen,
  GlobalSearchProviderScreen,
  GlobalSearchSettingsScreen,
} from './resultPages';
import { SearchHeader } from './SearchHeader';
import { SearchHistory } from './SearchHistory';

/**
 * The record needs an entry for every kind, so a new member of the enum doesn't compile until it
 * has a page here.
 */
const pages: Record<GlobalSearchType, ComponentType<{ jumpTo: (key: string) => void }>> = {
  [GlobalSearchType.ALL]: GlobalSearchAllScreen,
  [GlobalSearchType.GOODS]: GlobalSearchGoodsScreen,
  [GlobalSearchType.CUSTOMER]: GlobalSearchCustScreen,
  [GlobalSearchType.PROVIDER]: GlobalSearchProviderScreen,
  [GlobalSearchType.FUNCTIONS]: GlobalSearchFunctionScreen,
  [GlobalSearchType.SETTINGS]: GlobalSearchSettingsScreen,
};

/** A scanner's letters are closer together, a person's further apart. */
const PAUSE_MS = 10;
/** Most searches are over before a sign of them could be seen. */
const SIGN_AFTER_MS = 300;

/**
 * Ties a reload to one store and one sign of progress. The timer lives in this closure, shared by
 * `loading` and `dismiss`.
 */
function createReload(store: GlobalSearchStore, showSign: (isShown: boolean) => void) {
  let timer: ReturnType<typeof setTimeout>;
  return createRetainedGlobalSearchReload({
    search() {
      // Comes first, so that a page which isn't searched now doesn't keep rows for an older term.
      store.forgetOldAnswers();
      return store.search();
    },
    loading() {
      // A repeated call starts the wait anew; without this the earlier timer would be lost and
      // could still show the sign later.
      clearTimeout(timer);
      timer = setTimeout(() => showSign(true), SIGN_AFTER_MS);
    },
    dismiss(afterHidden) {
      // If a search ends after 120 ms, the timer is cleared before its 300 ms are over and the
      // sign doesn't appear.
      clearTimeout(timer);
      showSign(false);
      afterHidden?.();
    },
    alert: (message) => AppAlert.alert(message),
    delay: PAUSE_MS,
  });
}

/** Finds goods, people and places of the application from one field. */
export const GlobalSearchScreen = observer(function GlobalSearchScreen({
  navigation,
  route,
}: ScreenProps<{ searchToken?: string } | undefined>) {
  const { width } = useLayout();
  const [isSearching, setIsSearching] = useState(false);
  // The initializer runs once, so later changes of `route.params` don't reach the store.
  const [store] = useState(() => new GlobalSearchStore(route.params?.searchToken));
  const [reload] = useState(() => createReload(store, setIsSearching));

  useEffect(() => {
    store.loadChain();
  }, [store]);
  useEffect(() => {
    // What was opened from here may have changed what is listed.
    const removeFocus = navigation.addListener('focus', () => {
      reload.setActive(true);
      reload.schedule();
    });
    const removeBlur = navigation.addListener('blur', () => reload.setActive(false));
    // The page may have loaded after it got the focus, with the term of a scanned code.
    if (store.hasToken) reload.schedule();
    return () => {
      removeFocus();
      removeBlur();
      reload.dispose();
    };
  }, [navigation, reload, store]);

  function searchFor(text: string) {
    // The term must be in the store first, because the search reads it from there.
    store.updateSearchToken(text);
    reload.startTyped();
  }

  function showTab(index: number) {
    // The tab sets both the kind and the limit of the search that follows: goods with three rows
    // on the overview get up to twenty on their own page.
    store.updateTabIndex(index);
    reload.schedule();
  }

  return (
    <GlobalSearchContext value={store}>
      <Page>
        <SearchHeader isSearching={isSearching} onSearch={searchFor} />
        <TabView
          style={[clipped, turnsSideways]}
          navigationState={{ index: store.tabIndex, routes: store.routes }}
          initialLayout={{ width }}
          lazy
          keyboardDismissMode="none"
          onIndexChange={showTab}
          renderTabBar={GlobalSearchTabBar}
          renderScene={({ route, jumpTo }) => (
            <Scene kind={Number(route.key)} jumpTo={jumpTo} onPick={searchFor} />
          )}
        />
      </Page>
    </GlobalSearchContext>
  );
});

interface SceneProps {
  kind: GlobalSearchType;
  jumpTo: (key: string) => void;
  onPick: (text: string) => void;
}

/**
 * An observer of its own, so a mounted tab changes between history and results with the first
 * letter typed or the last one deleted, without the tab view rendering its scenes again.
 */
const Scene = observer(function Scene({ kind, jumpTo, onPick }: SceneProps) {
  const { hasToken } = useGlobalSearchStore();
  const CurrentPage = pages[kind];
  return hasToken ? <CurrentPage jumpTo={jumpTo} /> : <SearchHistory onPick={onPick} />;
});
