import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { ListFilters } from '../../components/filter/ListFilters';
import { PagedList } from '../../components/list/PagedList';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChainAskGoodsRecordCell } from './ChainAskGoodsRecordCell';
import { ChainAskGoodsRecordStore, WrAskGoodsRecordStore } from './ChainAskGoodsRecordStore';

interface Params {
  /** Of the linked wholesaler, not of the head office. */
  isWr?: boolean;
}

/** What the shop asked of its head office or wholesaler. */
export const ChainAskGoodsRecordScreen = observer(function ChainAskGoodsRecordScreen({
  navigation,
  route,
}: ScreenProps<Params | undefined>) {
  const { isWr = false } = route.params ?? {};
  const [store] = useState(() =>
    isWr ? new WrAskGoodsRecordStore() : new ChainAskGoodsRecordStore(),
  );
  const mayAdd = PermissionSvc.hasPermission(Features.apply.add);
  const open = (id: number) => navigation.navigate('ChainAskGoodsDetailsScreen', { id });
  const pages = ['ChainReplenishScreen', 'ChainAskGoodsScreen'];

  useEffect(() => {
    const renew = () => store.reloadShown().catch(() => undefined);
    return EventBus.on(EventTypes.APPLY_GOODS_BILL_SUCCESS, renew);
  }, [store]);

  /** Whoever types a whole number wants to see that request. */
  function openNamed(text: string) {
    const [bill, ...others] = store.dataSource;
    const isFound = bill?.billNo === text.toUpperCase() && !others.length;
    if (isFound && navigation.isFocused()) open(bill.id);
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(isWr ? 'asksOfWholesaler' : 'asksOfHeadOffice')}
        navigationRightItems={mayAdd ? [t('replenish'), t('add')] : []}
        onRightItemsClickHandler={(index) => navigation.navigate(pages[index], { isWr })}
      />
      <DuoContentSafeAreaView>
        <ListFilters
          store={store}
          navigation={navigation}
          hint={t('searchAsks')}
          showScan={false}
          onSearched={openNamed}
        />
        <PagedList
          store={store}
          ItemSeparatorComponent={null}
          renderItem={({ item }) => (
            <ChainAskGoodsRecordCell bill={item} onPress={() => open(item.id)} />
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});
