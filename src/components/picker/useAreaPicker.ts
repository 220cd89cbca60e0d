/*
 * Gives a page one function that opens the area picker, over the page's own pane on the inner
 * display and the usual way elsewhere, and shows an error if opening fails.
 */
import { observable, runInAction } from 'mobx';
import { useEffect, useState } from 'react';
import { useDuoDisplay } from '../../duo/useDuoDisplay';
import { useDuoNewbieActivity } from '../../duo/useDuoNewbieActivity';
import { showError } from '../popup/showError';
import { useLayout } from '../theme/DuoMeasuredLayout';
import { AreaPicker, type AreaPickerOptions } from './AreaPicker';
import { presentPaneAreaPicker } from './presentPaneAreaPicker';

/** Lets a page ask for province, city and district, on a wide screen in its own pane. */
export function useAreaPicker() {
  const owner = useDuoNewbieActivity();
  const { isInner } = useDuoDisplay();
  const layout = useLayout();
  // One box for the life of the page, so a picker already open sees layouts set later. The layout
  // is stored as it is, not made deeply observable.
  const [pane] = useState(() => observable.box(layout, { deep: false }));
  useEffect(() => runInAction(() => pane.set(layout)), [pane, layout]);
  return (options: AreaPickerOptions) => {
    const shown = isInner
      ? presentPaneAreaPicker({ ...options, owner, pane })
      : AreaPicker.show(options);
    shown.catch(showError);
  };
}
