/*
 * Shows the suppliers of one linked wholesaler, without the tabs of the chain binding screen. The
 * whole link arrives as route parameters: its name becomes the title at once, and its code goes to
 * the store, which adds it to the list requests. The rows bind through that same store, which
 * reloads after each binding.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { PagedList } from '../../components/list/PagedList';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChainSupplierRow } from './ChainSupplierRow';
import type { UpstreamLink } from './UpstreamSvc';
import { WrUpstreamDetailStore } from './WrUpstreamDetailStore';

/** A linked wholesaler, and who stands for him in the shop's own books. */
export const WrUpstreamDetailScreen = observer(function WrUpstreamDetailScreen({
  navigation,
  route,
}: ScreenProps<UpstreamLink>) {
  const { chainUniCode, chainOrgName } = route.params;
  // The code is read on the first render only; other parameters given to a mounted screen would
  // change the title but not the store.
  const [store] = useState(() => new WrUpstreamDetailStore(chainUniCode));
  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={chainOrgName} />
      <DuoContentSafeAreaView>
        <PagedList
          store={store}
          renderItem={({ item }) => (
            <ChainSupplierRow store={store} supplier={item} navigation={navigation} />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});
