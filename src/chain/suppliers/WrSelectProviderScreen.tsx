import { useState } from 'react';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ProviderPicker } from './ProviderPicker';
import { type ChainSupplierRow, WrSelectProviderStore } from './SelectProviderStore';

interface Params {
  /** Also closes the page. */
  selectProviderHandler: (row: ChainSupplierRow) => void;
}

/** To which wholesaler a bill goes. */
export function WrSelectProviderScreen({ route }: ScreenProps<Params>) {
  const [store] = useState(() => new WrSelectProviderStore());
  return <ProviderPicker store={store} onSelect={route.params.selectProviderHandler} />;
}
