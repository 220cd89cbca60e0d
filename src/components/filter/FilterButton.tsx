import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { showError } from '../popup/showError';
import { OpenFilterButton } from './OpenFilterButton';
import { SlideFilterComponent, type SlideFilterProps } from './SlideFilterComponent';
import type { SlideFilterItem } from './SlideFilterItem';
import type { SlideFilterStore } from './SlideFilterStore';

/** A list with a panel that narrows it, as its store has it. */
export interface PanelledList {
  /** What the panel offers. */
  readonly slideFilterDataSource: readonly SlideFilterItem[];
  slideFilterChanged(values: Record<string, unknown>): void;
  /** The conditions that came of it: none while the panel narrows nothing. */
  readonly slideFilterParams: object;
  /** Keeps what was chosen in the panel for longer than the page stands, or shows what it began with. */
  readonly panel?: SlideFilterStore;
  reload(): Promise<unknown>;
}

export interface PanelProps
  extends Pick<SlideFilterProps, 'navigation' | 'lazyLoadOptions' | 'onConfigFilterParams'> {
  store: PanelledList;
}

/** A list's panel, and the button that opens it. */
export const FilterButton = observer(function FilterButton({
  store,
  isShort,
  ...others
}: PanelProps & { isShort?: boolean }) {
  const panel = useRef<SlideFilterComponent>(null);
  const isFiltered = Object.keys(store.slideFilterParams).length > 0;
  // Where all filters are hidden, the panel is the way to show them again.
  if (!store.slideFilterDataSource.length && !others.onConfigFilterParams) return null;
  return (
    <OpenFilterButton
      isFiltered={isFiltered}
      isShort={isShort}
      onPress={() => panel.current?.show()}
    >
      <SlideFilterComponent
        {...others}
        ref={panel}
        store={store.panel}
        dataSource={store.slideFilterDataSource}
        onValueChanged={(values) => {
          store.slideFilterChanged(values);
          store.reload().catch(showError);
        }}
      />
    </OpenFilterButton>
  );
});
