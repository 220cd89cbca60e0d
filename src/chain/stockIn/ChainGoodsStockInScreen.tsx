import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { TabsView } from '../../components/filter/TabsView';
import { FormFooter } from '../../components/form/FormFooter';
import { PagedList } from '../../components/list/PagedList';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { stopsHere } from '../../platform/stopsHere';
import { type ChainGoodsStockInStore, DistributionFlag } from './ChainGoodsStockInStore';
import { DistributionRow } from './DistributionRow';
import { getChainStockPageOffset } from './getChainStockPageOffset';
import { openDistribution, stockIn } from './openDistribution';
import { type StockInTab, stockInTabs } from './stockInTabs';

/** With its purchase cancelled a bill waits again. */
const CHANGES = [EventTypes.SYNC_CHAIN_BILL, EventTypes.SYNC_PURCHASE];

interface Params {
  /** Begins with what the linked wholesaler has sent. */
  isWr?: boolean;
  /** Begins with what waits, or with what is in stock. */
  flag?: number;
}

/** What the head office and the linked wholesaler have sent, and what is in stock of it. */
export const ChainGoodsStockInScreen = observer(function ChainGoodsStockInScreen(
  props: ScreenProps<Params | undefined>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [tabs, setTabs] = useState<StockInTab[]>([]);
  const [index, setIndex] = useState(0);
  const [opened, setOpened] = useState<ReadonlySet<number>>(new Set());
  const [width, setWidth] = useState(0);
  const pager = useRef<ScrollView>(null);
  const tab = tabs.at(index);

  const { emptiness } = useReading(async () => {
    const found = await stockInTabs();
    const { isWr = false, flag = DistributionFlag.waiting } = route.params ?? {};
    const own = found.findIndex((one) => one.isWr === isWr && one.store.flag === flag);
    setTabs(found);
    show(Math.max(0, own));
  });

  function show(next: number) {
    setIndex(next);
    setOpened((former) => new Set([...former, next]));
  }

  useLayoutEffect(() => {
    pager.current?.scrollTo({ x: getChainStockPageOffset(width, index), animated: false });
  }, [width, index]);

  useEffect(() => {
    const shown = tabs.filter((_tab, place) => opened.has(place));
    const renew = () => {
      for (const { store } of shown) store.reloadShown().catch(() => undefined);
    };
    return EventBus.on(CHANGES, renew);
  }, [tabs, opened]);

  function search(text: string) {
    for (const [place, { store }] of tabs.entries()) {
      store.setSearchToken(text);
      if (opened.has(place)) store.reload().catch(showError);
    }
  }

  function sendBack() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.purchase.add)) return;
    navigation.navigate('PurchaseBillEditor', { isWr: true });
  }

  const { apply } = Features;
  const maySeeAsked = [apply.check, apply.add].some(PermissionSvc.hasPermission);
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('chainStockIn')}
        navigationRightItem={maySeeAsked ? t('askedGoodsRecords') : undefined}
        onRightClickHandler={() =>
          navigation.navigate('ChainAskGoodsRecordScreen', { isWr: Boolean(tab?.isWr) })
        }
      />
      <DuoContentSafeAreaView>
        {tabs.length ? null : emptiness}
        {tabs.length ? (
          <>
            <TabsView
              items={tabs}
              activeItemIndex={index}
              onTabItemClick={(place) => show(place)}
            />
            <View style={styles.search}>
              <SearchView
                hint={t('searchDistribution')}
                historyKey="ChainGoodsStockInScreen"
                showScan
                onTextChange={search}
              />
            </View>
            <Page onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
              <ScrollView
                ref={pager}
                horizontal
                pagingEnabled
                showsHorizontalScrollIndicator={false}
                keyboardShouldPersistTaps="handled"
                onMomentumScrollEnd={({ nativeEvent }) =>
                  width && show(Math.round(nativeEvent.contentOffset.x / width))
                }
              >
                {tabs.map(({ key, store, isWr }, place) => (
                  <View key={key} style={[{ width }, stopsHere]}>
                    {opened.has(place) ? (
                      <Bills store={store} isWr={isWr} navigation={navigation} />
                    ) : null}
                  </View>
                ))}
              </ScrollView>
            </Page>
            {tab?.isWr ? <FormFooter text={t('returnToWholesaler')} onClick={sendBack} /> : null}
          </>
        ) : null}
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface BillsProps extends Pick<ScreenProps, 'navigation'> {
  store: ChainGoodsStockInStore;
  isWr: boolean;
}

function Bills({ store, isWr, navigation }: BillsProps) {
  return (
    <PagedList
      store={store}
      ItemSeparatorComponent={undefined}
      estimatedItemSize={150}
      renderItem={({ item }) => (
        <DistributionRow
          bill={item}
          onOpen={() => openDistribution(navigation, item, { isWr, isWrPreview: !store.isWaiting })}
          onStockIn={
            store.isWaiting ? () => stockIn(navigation, item, isWr).catch(showError) : undefined
          }
        />
      )}
    />
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
