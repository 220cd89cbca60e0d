import { observer } from 'mobx-react-lite';
import type { ReactElement, ReactNode } from 'react';
import { EmptyView } from './EmptyView';
import type { ListProps } from './List';
import type { ListBaseStore } from './ListBaseStore';
import { RefreshableList } from './RefreshableList';
import { RefreshState } from './RefreshState';
import { SeparatorLine } from './SeparatorLine';
import { UnreadView } from './UnreadView';
import { useFlatListRefresh } from './useFlatListRefresh';

export interface EmptyOffer {
  title: string;
  onPress: () => void;
}

interface Props<Row> extends Omit<ListProps, 'data' | 'renderItem' | 'refreshState'> {
  // biome-ignore lint/suspicious/noExplicitAny: what the server sends is known to the store alone
  store: ListBaseStore<any, Row>;
  /** The row is an `observer`: the list draws it again only when it gets another record. */
  renderItem: (info: { item: Row; index: number }) => ReactElement | null;
  /** `false` where the screen loads the first page itself. */
  autoLoad?: boolean;
  /** The expected height of a row. */
  estimatedItemSize?: number;
  /** Says that there are no rows, in the list's own words. */
  emptyText?: ReactNode;
  /** What may help there. */
  emptyOffer?: EmptyOffer;
}

/**
 * The rows of a store, page by page, with what there is to say while they load, lack or fail. A store
 * that groups its rows gives `sections` too.
 */
export const PagedList = observer(function PagedList({
  store,
  autoLoad,
  emptyText,
  emptyOffer,
  ...props
}: Props<unknown>) {
  const [refreshState, reload, loadMore] = useFlatListRefresh(store, autoLoad);
  const isReloading = store.isReloading || refreshState === RefreshState.HeaderRefreshing;

  function emptiness() {
    if (store.hasFailed) return <UnreadView error={store.failure} onRetry={reload} />;
    if (!store.isNoMoreData) return null;
    return (
      <EmptyView
        desc={emptyText}
        containReload={Boolean(emptyOffer)}
        reloadText={emptyOffer?.title}
        onReloadHandler={emptyOffer?.onPress}
      />
    );
  }

  return (
    <RefreshableList
      keyExtractor={(row, index) => String(row[store.cellKey] ?? index)}
      ItemSeparatorComponent={SeparatorLine}
      ListEmptyComponent={emptiness()}
      footerNoMoreDataText={store.dataSource.length ? undefined : ''}
      {...props}
      {...(props.sections && { mode: 'SectionList' })}
      data={store.dataSource}
      refreshState={isReloading ? RefreshState.HeaderRefreshing : pagingState(store)}
      onHeaderRefresh={reload}
      onFooterRefresh={loadMore}
    />
  );
}) as <Row>(props: Props<Row>) => ReactElement;

function pagingState(store: ListBaseStore): RefreshState {
  if (store.isLoadingMore) return RefreshState.FooterRefreshing;
  if (store.hasFailed) return store.dataSource.length ? RefreshState.Failure : RefreshState.Idle;
  return store.isNoMoreData ? RefreshState.NoMoreData : RefreshState.Idle;
}
