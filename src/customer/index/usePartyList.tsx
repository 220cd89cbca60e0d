import { reaction } from 'mobx';
import { useCallback, useEffect, useState } from 'react';
import { EmptyView } from '../../components/list/EmptyView';
import { RefreshState } from '../../components/list/RefreshState';
import { UnreadView } from '../../components/list/UnreadView';
import type { Json } from '../../core/Json';
import { stores } from '../../core/stores';
import { TargetType } from '../TargetType';

/**
 * The shared list of customers or suppliers on a page: loaded for as long as its kind is the current one,
 * anew whenever the conditions change.
 */
export function usePartyList(type: TargetType, query: () => Record<string, Json>) {
  const [refreshState, setRefreshState] = useState<RefreshState>(RefreshState.Idle);

  const load = useCallback(
    async (isFirst: boolean) => {
      const { partyLists: store } = stores;
      setRefreshState(isFirst ? RefreshState.HeaderRefreshing : RefreshState.FooterRefreshing);
      if (!isFirst) await store.loadMore();
      else if (type === TargetType.supplier) await store.loadSuppliers();
      else await store.loadCustomers();
      const isSupplier = type === TargetType.supplier;
      const isEnd = isSupplier ? store.supplierNoMore : store.customerNoMore;
      const rows = isSupplier ? store.suppliers : store.customers;
      setRefreshState(isEnd && rows.length ? RefreshState.NoMoreData : RefreshState.Idle);
    },
    [type],
  );

  // biome-ignore lint/correctness/useExhaustiveDependencies: the reaction follows what `query` reads
  useEffect(
    () =>
      reaction(
        () => ({ isCurrent: stores.partyLists.targetType === type, asked: query() }),
        ({ isCurrent, asked }) => {
          if (!isCurrent) return;
          stores.partyLists.addFilterParam(asked);
          load(true);
        },
        {
          fireImmediately: true,
          equals: (a, b) => JSON.stringify(a) === JSON.stringify(b),
        },
      ),
    [load],
  );

  const reload = () => load(true);
  const emptiness = stores.partyLists.isUnread(type) ? (
    <UnreadView onRetry={reload} />
  ) : (
    <EmptyView />
  );
  return {
    refreshState,
    reload,
    loadMore: () => load(false),
    emptiness: refreshState === RefreshState.HeaderRefreshing ? undefined : emptiness,
  };
}
