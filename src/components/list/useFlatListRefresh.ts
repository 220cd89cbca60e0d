import { useCallback, useEffect, useRef, useState } from 'react';
import { showError } from '../popup/showError';
import { isListReadSkipped } from './listRead';
import { RefreshState } from './RefreshState';

export interface PagedSource {
  /** The next `reload` reads the first page alone. */
  beginAgain?(): void;
  /** Called by each page that shows it; gives what the page calls when it is left. */
  pageOpened?(): () => void;
  reload(): Promise<unknown>;
  loadMore(): Promise<unknown>;
  readonly isNoMoreData: boolean;
}

export type ListLoadKind = 'initial' | 'header' | 'footer';

/** Lets another layer own the loads of a list, and with them its refresh state. */
export interface ListRefreshDriver<Store extends PagedSource = PagedSource> {
  run(
    kind: ListLoadKind,
    store: Store,
    load: () => Promise<unknown>,
    setRefreshState: (state: RefreshState) => void,
    isNoMoreData: () => boolean,
  ): Promise<unknown> | undefined;
  deferInitial(start: () => void): () => void;
}

/** Without a driver, `autoLoad` false leaves the first load to the screen. */
export function useFlatListRefresh<Store extends PagedSource>(
  store: Store,
  autoLoad = true,
  driver?: ListRefreshDriver<Store>,
): [RefreshState, () => void, () => void] {
  const [refreshState, setRefreshState] = useState(RefreshState.Idle);
  const newestRun = useRef(0);
  const [error, setError] = useState<unknown>();
  // After the list has drawn it: what it says in its place isn't told again.
  useEffect(() => {
    if (error) showError(error);
  }, [error]);

  const run = useCallback(
    async (kind: ListLoadKind) => {
      const load = () => {
        if (kind === 'footer') return store.loadMore();
        // Whoever opens the list or pulls it down is at its top.
        store.beginAgain?.();
        return store.reload();
      };
      if (driver) {
        await driver.run(kind, store, load, setRefreshState, () => store.isNoMoreData);
        return;
      }
      newestRun.current += 1;
      const thisRun = newestRun.current;
      setRefreshState(
        kind === 'footer' ? RefreshState.FooterRefreshing : RefreshState.HeaderRefreshing,
      );
      setError(undefined);
      let failure: unknown;
      let answer: unknown;
      try {
        answer = await load();
      } catch (reason) {
        failure = reason;
      }
      if (thisRun !== newestRun.current) return;
      const atEnd = store.isNoMoreData && !isListReadSkipped(answer);
      setRefreshState(atEnd ? RefreshState.NoMoreData : RefreshState.Idle);
      setError(failure);
    },
    [store, driver],
  );

  useEffect(() => store.pageOpened?.(), [store]);

  useEffect(() => {
    if (driver) return driver.deferInitial(() => run('initial'));
    if (autoLoad) run('initial');
    return () => {
      newestRun.current += 1;
    };
  }, [run, driver, autoLoad]);

  const onHeaderRefresh = useCallback(() => void run('header'), [run]);
  const onFooterRefresh = useCallback(() => void run('footer'), [run]);
  return [refreshState, onHeaderRefresh, onFooterRefresh];
}
