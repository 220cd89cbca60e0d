import { runInAction } from 'mobx';
import type { ComponentProps } from 'react';
import type { BillEditorStore } from '../editor/BillEditorStore';
import type { ScanType } from '../editor/BillLinesStore';
import { ScanExtItem } from './ScanExtItem';

interface ScanningBill extends Pick<BillEditorStore, 'scanType'> {
  scanSwitchOptions: ComponentProps<typeof ScanExtItem>['options'];
}

/** The bar above the camera on which one piece comes back, or is given away. The next scan begins with adding. */
export function scanKinds(store: ScanningBill) {
  const choose = (kind: string) =>
    runInAction(() => {
      store.scanType = kind as ScanType;
    });
  choose('add');
  return () => (
    <ScanExtItem options={store.scanSwitchOptions} store={store} onValueChanged={choose} />
  );
}
