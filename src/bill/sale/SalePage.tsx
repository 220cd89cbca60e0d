import { useState } from 'react';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { WaitingComponent } from '../../navigation/WaitingComponent';
import { SaleBillEditor } from './screen/SaleBillEditor';
import type { SaleEditorParams } from './screen/SaleEditor';

const SecondLayout = WaitingComponent(
  async () => (await import('./secondLayout/SaleBillEditorV2')).SaleBillEditorV2,
);

/** The editor of a sale as this device prefers it. An open one stays as it is. */
export function SalePage(props: ScreenProps<SaleEditorParams | undefined>) {
  const [isSecond] = useState(
    () => LocalSettings.getLocalSettingByKeyAsync(LocalEventKeys.SALE_PAGE) === 'lines',
  );
  return isSecond ? <SecondLayout {...props} /> : <SaleBillEditor {...props} />;
}
