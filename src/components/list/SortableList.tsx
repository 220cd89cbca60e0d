import { type ComponentType, lazy, type ReactElement, type ReactNode, Suspense } from 'react';

export interface SortableListProps<Item> {
  items: readonly Item[];
  itemKey: (item: Item) => string;
  /** With `hasHandles` a row is taken by what stands in its `Handle`. */
  renderItem: (item: Item, Handle: ComponentType<{ children: ReactNode }>) => ReactElement;
  /** The new order, once something was dropped at another place. */
  onSort: (items: Item[]) => void;
  /** More than one for tiles. */
  columns?: number;
  gap?: number;
  /** Keeps the rows, not the header and footer, away from the edges. */
  inset?: number;
  /** Rows are taken by their handles, at once. Otherwise a long press lifts them. */
  hasHandles?: boolean;
  header?: ReactNode;
  footer?: ReactNode;
}

// Several areas sort: imported plainly, the library behind it would come with the first download.
const SortableGrid = lazy(() => import('./SortableGrid'));

/** Rows or tiles that the user puts in order by finger or mouse; the list moves along at its ends. */
export function SortableList<Item>(props: SortableListProps<Item>) {
  return (
    <Suspense>
      <SortableGrid {...(props as unknown as SortableListProps<unknown>)} />
    </Suspense>
  );
}
