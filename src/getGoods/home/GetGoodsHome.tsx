/*
 * Builds the home screen as one list: tiles and chart on top, then the entries of the chosen tab,
 * which may be a head, a day, a row or a notice that there is nothing. GetGoodsHome owns the store
 * and hands it to the parts, which report taps and search changes back through callbacks. Where
 * the platform yields a refresh controller, tab changes, searches and figures go through it;
 * otherwise the store is called directly. Events from elsewhere in the app renew the list shown or
 * the tiles.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useNewDay } from '../../components/filter/useNewDay';
import { DayHeader } from '../../components/list/DayHeader';
import { EmptyView } from '../../components/list/EmptyView';
import { RefreshableList } from '../../components/list/RefreshableList';
import { RefreshState } from '../../components/list/RefreshState';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { UnreadView } from '../../components/list/UnreadView';
import { useFlatListRefresh } from '../../components/list/useFlatListRefresh';
import { WaitingSign } from '../../components/list/WaitingSign';
import { showError } from '../../components/popup/showError';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { DuoLegacyRefreshNotice } from '../beside/DuoLegacyRefreshNotice';
import { useDuoLegacyRefreshController } from '../beside/useDuoLegacyRefreshController';
import { BillOfSupplierRow } from '../list/BillOfSupplierRow';
import { openBill } from '../list/openBill';
import { PhotographedTicketRow } from '../list/PhotographedTicketRow';
import { useSupplierPlatform } from '../SupplierPlatformContext';
import type { SupplierShop } from '../supplierPlatform';
import { SupplierFiguresRow } from '../suppliers/SupplierFiguresRow';
import { BuyingCard } from './BuyingCard';
import { EntryTiles } from './EntryTiles';
import { GetGoodsEmptyDiary } from './GetGoodsEmptyDiary';
import { GetGoodsHomeStore, type HomeEntry, HomeTab } from './GetGoodsHomeStore';
import { HomeListHead } from './HomeListHead';

type Navigation = ScreenProps['navigation'];

const { ELECTRONIC_TICKET_SAVED, SUPP_BIND_LOCAL, SYNC_IN_EXP } = EventTypes;

/**
 * Looked up by the tab's number, so the order here has to follow the values of HomeTab.
 */
const CHANNELS = ['et.ticket', 'et.diary', 'et.supplier'];

/**
 * Rows go by id and days by their day. Other entries have only their type as key, so a list can
 * hold just one head and one empty entry.
 */
const keyOf = (entry: HomeEntry) => {
  if (entry.type === 'row') return entry.id;
  return entry.type === 'day' ? entry.day : entry.type;
};

/** Whoever only buys from wholesalers begins here: what came lately, and from whom. */
export const GetGoodsHome = observer(function GetGoodsHome({
  navigation,
}: {
  navigation: Navigation;
}) {
  const platform = useSupplierPlatform();
  // The initializer runs once per mounted screen, so tab, search and loaded lists outlive each
  // render.
  const [store] = useState(() => new GetGoodsHomeStore(platform));
  const { list, entries, tab } = store;
  // May be absent, hence the checks wherever it is used below.
  const controller = useDuoLegacyRefreshController(platform);
  // Another tab is another list, which loads as soon as it is shown.
  const [refreshState, reload, loadMore] = useFlatListRefresh(
    list,
    true,
    controller?.forList(CHANNELS[tab], list, tab),
  );
  // Used on mounting and on pulling down. The days' loading is passed to the controller as a
  // function, so that it can decide when to run it; without a controller it runs at once and a
  // failure pops up.
  const loadFigures = useCallback(() => {
    store.loadTiles();
    const loadDays = () => store.loadDays();
    if (controller) controller.loadFigures('et.stat', store, loadDays);
    else loadDays().catch(showError);
  }, [store, controller]);

  useEffect(() => {
    loadFigures();
    // Reads store.list when the event comes, so the tab shown at that moment is renewed, not the
    // one shown on mounting. A failure is swallowed here, since nobody asked for this reload and
    // no popup should interrupt.
    const renew = () => store.list.reloadShown().catch(() => undefined);
    const renewTiles = () => store.loadTiles();
    for (const change of [ELECTRONIC_TICKET_SAVED, SUPP_BIND_LOCAL]) EventBus.on(change, renew);
    EventBus.on(SYNC_IN_EXP, renewTiles);
    // The bus is given the very same functions as above; fresh ones would leave the old listeners
    // in place, and they would pile up whenever the effect runs again.
    return () => {
      EventBus.off(SYNC_IN_EXP, renewTiles);
      for (const change of [ELECTRONIC_TICKET_SAVED, SUPP_BIND_LOCAL]) EventBus.off(change, renew);
    };
  }, [store, loadFigures]);

  useNewDay({ start: store.day, end: store.day }, () => store.loadTiles());

  const showTab = useCallback(
    (next: number) => {
      // Must be read before show changes store.tab, or every tap would look like a tap on the open
      // tab. Going from tab 0 to 1 only switches; tapping 1 again reloads it.
      const isSame = next === store.tab;
      controller?.setTab(next);
      store.show(next);
      if (isSame) reload();
    },
    [store, controller, reload],
  );

  /** What is asked for has changed: whatever is under way for that list is out of date. */
  const changeSearch = useCallback(
    (change: () => void) => {
      // Tab and list are taken before the change, so the controller is told about the one the
      // search belongs to.
      const { tab: shown, list: changed } = store;
      // A truthy answer means the controller has taken over the change. Otherwise, also with no
      // controller, it is made here.
      if (!controller?.mutate(CHANNELS[shown], changed, shown, change)) change();
    },
    [store, controller],
  );

  const renderItem = useCallback(
    ({ item }: { item: HomeEntry }) => {
      if (item.type === 'head') {
        return (
          <HomeListHead store={store} onTab={showTab} onChange={changeSearch} onReload={reload} />
        );
      }
      if (item.type === 'empty') return <Emptiness store={store} onRetry={reload} />;
      if (item.type === 'day') {
        return <DayHeader day={item.day} sum={t('billsOfDay', { count: item.count })} />;
      }
      // Only rows are left at this point, as the other types have returned above. The tab tells
      // Row which shape the data has.
      return <Row tab={tab} {...item} navigation={navigation} />;
    },
    [store, tab, showTab, changeSearch, reload, navigation],
  );

  // What failed is asked for again by who wants it, not by the list's own end.
  const hasRows = list.dataSource.length > 0;
  // With 20 rows shown and the next page failed, an idle state is passed on as Failure so that the
  // end of the list says so. Without rows Emptiness tells of the failure instead.
  const isCutOff = hasRows && list.hasFailed && refreshState === RefreshState.Idle;
  // The sticky index counts the header component as 0, so 1 is the first entry. Without rows the
  // closing text is blanked and reaching the end loads nothing, as the empty entry already speaks
  // for the list.
  return (
    <>
      {controller ? <DuoLegacyRefreshNotice controller={controller} /> : null}
      <RefreshableList
        data={entries}
        keyExtractor={keyOf}
        renderItem={renderItem}
        stickyHeaderIndices={[1]}
        ListHeaderComponent={
          <View style={styles.top}>
            <EntryTiles store={store} onOpen={(screen) => navigation.navigate(screen)} />
            <BuyingCard store={store} onPress={() => navigation.navigate('GetGoodsYearScreen')} />
          </View>
        }
        refreshState={isCutOff ? RefreshState.Failure : refreshState}
        footerNoMoreDataText={hasRows ? undefined : ''}
        onHeaderRefresh={() => {
          reload();
          loadFigures();
        }}
        onFooterRefresh={hasRows ? loadMore : undefined}
      />
    </>
  );
});

interface RowProps {
  tab: number;
  row: object;
  isFirst: boolean;
  isLast: boolean;
  navigation: Navigation;
}

/**
 * Draws a row by tab: a shop in a rounded card for upstream, a bill or photographed ticket
 * otherwise. A single row is both first and last, so it gets all four corners rounded and no
 * separator.
 */
function Row({ tab, row, isFirst, isLast, navigation }: RowProps) {
  // biome-ignore lint/suspicious/noExplicitAny: each tab has rows of its own
  const item = row as any;
  const line = isLast ? null : <SeparatorLine />;
  if (tab === HomeTab.upstream) {
    const shop = item as SupplierShop;
    return (
      <View style={[styles.card, isFirst && styles.first, isLast && styles.last]}>
        <SupplierFiguresRow
          {...shop}
          name={shop.mpErpName}
          picture={shop.mpErpAvatar}
          isBound={Boolean(shop.suppId)}
          onPress={() => navigation.navigate('GetGoodsShopDetailScreenV3', { item: shop })}
        />
        {line}
      </View>
    );
  }
  const isTicket = tab === HomeTab.ticket;
  // isPhoto comes after the spread, so a ticket is opened as a photo whatever the row itself says.
  const open = () => openBill(navigation, isTicket ? { ...item, isPhoto: 1 } : item);
  return (
    <>
      {isTicket ? (
        <PhotographedTicketRow item={item} showsPhoto onPress={open} />
      ) : (
        <BillOfSupplierRow item={item} onPress={open} />
      )}
      <View style={styles.card}>{line}</View>
    </>
  );
}

/** That there is nothing is said only once it is known. */
const Emptiness = observer(function Emptiness(props: {
  store: GetGoodsHomeStore;
  onRetry: () => void;
}) {
  const { tab, list, diary } = props.store;
  // Failure is asked about before isUnknown, so a list that failed before it was ever read offers
  // a retry instead of waiting on.
  if (list.hasFailed) return <UnreadView error={list.failure} onRetry={props.onRetry} />;
  if (list.isUnknown) return <WaitingSign />;
  // The photo guide is for a diary without a search. With a search text an empty result only means
  // that nothing matched, and the plain view is shown.
  const isGuided = tab === HomeTab.diary && !diary.searchToken;
  return isGuided ? <GetGoodsEmptyDiary /> : <EmptyView />;
});

const styles = StyleSheet.create({
  top: { paddingBottom: 17 },
  card: { marginHorizontal: 12, overflow: 'hidden' },
  first: { marginTop: 10, borderTopLeftRadius: 12, borderTopRightRadius: 12 },
  last: { borderBottomLeftRadius: 12, borderBottomRightRadius: 12 },
});
