import { useState } from 'react';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { ChainSupplier } from '../stockIn/DistributionBill';
import { ProviderPicker } from './ProviderPicker';
import { SelectProviderStore, WrSelectProviderStore } from './SelectProviderStore';

interface Params {
  /** Also closes the page. */
  selectProviderHandler: (supplier: ChainSupplier) => void;
  isWr?: boolean;
}

/** From whom goods of the chain were bought, where the bill doesn't say it. */
export function ChainSelectProviderScreen({ route }: ScreenProps<Params>) {
  const { selectProviderHandler, isWr } = route.params;
  const [store] = useState(() => (isWr ? new WrSelectProviderStore() : new SelectProviderStore()));
  return (
    <ProviderPicker
      store={store}
      onSelect={({ id, name, ...row }) =>
        selectProviderHandler({ ...row, suppId: id, suppName: name })
      }
    />
  );
}
