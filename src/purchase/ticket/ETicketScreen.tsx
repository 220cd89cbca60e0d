/*
 * Lists tickets grouped by day, with search, state tabs and a filter by date. All filters live in
 * one ETicketStore: each control changes the store and then reloads, and the observer redraws from
 * it. Tips above the list lead from the open receipts to marking them as received in one go.
 * Events about bills, tickets and bound suppliers reload the list from outside. Permissions decide
 * which links, tips and ways to a new ticket the user gets.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FilterType } from '../../components/filter/FilterType';
import { OpenFilterButton } from '../../components/filter/OpenFilterButton';
import { SearchView } from '../../components/filter/SearchView';
import { SlideFilterComponent } from '../../components/filter/SlideFilterComponent';
import { TabsView } from '../../components/filter/TabsView';
import { IconFont } from '../../components/icons/IconFont';
import type { IconName } from '../../components/icons/IconFontSet';
import { PagedList } from '../../components/list/PagedList';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FittingText } from '../../platform/FittingText';
import { AlertTip } from './AlertTip';
import { ETicketCell } from './ETicketCell';
import { ETicketPhotoCell } from './ETicketPhotoCell';
import { ETicketStore, type TicketDay } from './ETicketStore';
import type { TicketRow } from './TicketApiSvc';
import { mayNameSuppliers, openNewTicket } from './TicketSupplier';

/**
 * The order is that of the tabs, and showState(1) relies on 'open' being second. 'all' has no
 * doneFlag, so a filter without one matches it.
 */
const STATES: { key: string; title: TextKey; doneFlag?: number }[] = [
  { key: 'all', title: 'all' },
  { key: 'open', title: 'ticketOpen', doneFlag: 0 },
  { key: 'stored', title: 'ticketStored', doneFlag: 1 },
];

/**
 * A link shows only if its conditions hold: needsNames asks that the user may see suppliers, right
 * names a permission. Leaving both out shows it to everybody.
 */
interface Link {
  icon: IconName;
  title: TextKey;
  screen: string;
  needsNames?: boolean;
  right?: string;
}

const LINKS: Link[] = [
  {
    icon: 'guanlianshangyou',
    title: 'receiptSuppliers',
    screen: 'ReceiptSuppScreen',
    needsNames: true,
  },
  { icon: 'statements', title: 'purchaseRank', screen: 'PurRankScreen', needsNames: true },
  { icon: 'kuaijiegongneng-pandian', title: 'goodsCheck', screen: 'CheckGoodsScreen' },
  {
    icon: 'ic_photo',
    title: 'scanTicketEntry',
    screen: 'RecognitionStorageScreen',
    right: Features.purchase.storage,
  },
];

/**
 * The action sheet answers with an index into this list, so its options must be made in the same
 * order. With as const, the check for 'params' tells the entries apart.
 */
const NEW_TICKETS = [
  { title: 'newTicketOfOnePhoto', screen: 'ETicketEditSheet' },
  { title: 'newTicketOfPhotos', screen: 'PhotosEditScreen', params: { type: 'add' } },
] as const;

const { SYNC_IN_STORE, SYNC_PURCHASE_ORDER, SYNC_CHAIN_BILL } = EventTypes;
const { ELECTRONIC_TICKET_SAVED, SUPP_BIND_LOCAL } = EventTypes;
/**
 * Each of these can change what the list shows. ELECTRONIC_TICKET_SAVED is also emitted below by
 * markReceived, which thereby refreshes this very list.
 */
const CHANGES = [
  SYNC_IN_STORE,
  SYNC_PURCHASE_ORDER,
  SYNC_CHAIN_BILL,
  ELECTRONIC_TICKET_SAVED,
  SUPP_BIND_LOCAL,
];

/** Suppliers' tickets by day: receipts that their systems sent, and papers that the shop photographed. */
export const ETicketScreen = observer(function ETicketScreen({
  navigation,
  route,
}: ScreenProps<{ doneFlag?: number } | undefined>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // The route's doneFlag counts only on mounting: 0 opens the screen on the second tab, none on
  // the first. Later changes come from the tabs.
  const [store] = useState(() => new ETicketStore(route.params?.doneFlag));
  const filter = useRef<SlideFilterComponent>(null);
  const { filterParams, openCount } = store;
  const state = STATES.findIndex(({ doneFlag }) => doneFlag === filterParams.doneFlag);
  const hasDays = Boolean(filterParams.start || filterParams.end);
  const mayStore = PermissionSvc.hasPermission(Features.purchase.storage);
  // For what the user does himself: a failure is shown.
  const reload = () => store.reload().catch(showError);

  // Reloads in the background, where the user asked for nothing, so a failure stays silent. What
  // EventBus.on returns is handed to React as the cleanup of the effect.
  useEffect(() => {
    const renew = () => store.reload().catch(() => undefined);
    return EventBus.on(CHANGES, renew);
  }, [store]);

  // Spreading the present filter keeps the chosen days. For 'all' the doneFlag is overwritten with
  // undefined, which lifts the limit. The filter must be set before the reload that uses it.
  function showState(index: number) {
    store.setFilter({ ...store.filterParams, doneFlag: STATES[index].doneFlag });
    reload();
  }

  // Photographed tickets are found by id alone, receipts by sn, epid, billId and type, so the two
  // go to different pages with different params.
  function open({ isPhoto, id, sn, epid, billId, type, parcelFlag }: TicketRow) {
    if (isPhoto) return navigation.navigate('PhotosDetailScreen', { id });
    const showTraceInfo = Boolean(parcelFlag);
    navigation.navigate('ElectronDetail', { sn, epid, billId, type, showTraceInfo });
  }

  /** Whoever has typed a supplier's goods in, or bought them before he was connected, takes none in again. */
  async function markReceived() {
    try {
      // Counts afresh, so that the question names the present number and not the one from the last
      // load. Loading covers the count and the confirming separately, leaving the question itself
      // free to be answered.
      await withLoading(() => store.countOpen());
      // Somebody else has done it meanwhile.
      if (!store.openCount) return reload();
      const message = t('markReceivedQuestion', { count: store.openCount });
      const confirmBtnTxt = t('markReceived');
      if (!(await asyncConfirmAlert({ message, confirmBtnTxt, showCancelBtn: true }))) return;
      await withLoading(() => store.batchConfirm());
      // Takes the place of a reload here: the screen listens to this event itself, as may others.
      EventBus.emit(ELECTRONIC_TICKET_SAVED);
    } catch (error) {
      showError(error);
    }
  }

  // The permission check comes first and tells the user when it fails. Whoever may not name
  // suppliers is not offered the choice, as the form of one photo demands a supplier;
  // openNewTicket takes him on directly.
  function add() {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.purchase.add)) return;
    if (!mayNameSuppliers()) return openNewTicket(navigation);
    const options = NEW_TICKETS.map(({ title }) => t(title));
    ActionSheet.showActionSheetWithOptions({ title: t('newTicket'), options }, (index) => {
      const chosen = NEW_TICKETS[index];
      navigation.navigate(chosen.screen, 'params' in chosen ? chosen.params : undefined);
    });
  }

  // Without the right to suppliers' names, goodsCheck remains, and scanTicketEntry too if the user
  // may store goods.
  const links = LINKS.filter(
    ({ needsNames, right }) =>
      (!needsNames || mayNameSuppliers()) && (!right || PermissionSvc.hasPermission(right)),
  );

  // At most one of the two tips shows. With 3 open receipts, 'all' offers to show them; that press
  // sets doneFlag to 0, and the other tip then offers to mark them, provided the user may store
  // goods. On the 'stored' tab neither appears.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('supplierTickets')}
        navigationRightItem={t('newTicket')}
        onRightClickHandler={add}
      />
      <DuoContentSafeAreaView>
        <View style={styles.links}>
          {links.map(({ icon, title, screen }) => (
            <TouchableOpacity
              key={screen}
              style={styles.link}
              accessibilityRole="button"
              onPress={() => navigation.navigate(screen)}
            >
              <IconFont name={icon} size={20} color={colors.qk_primaryColor} />
              <FittingText style={styles.linkText} numberOfLines={2}>
                {t(title)}
              </FittingText>
            </TouchableOpacity>
          ))}
        </View>
        <View style={styles.search}>
          <View style={styles.searchField}>
            <SearchView
              hint={t('searchByBillNoProvRemark')}
              historyKey="ETicketScreen"
              onTextChange={(text) => {
                // Token first, then reload, so that the request goes out with the new text.
                store.setSearchToken(text);
                reload();
              }}
            />
          </View>
          <OpenFilterButton isFiltered={hasDays} onPress={() => filter.current?.show()} />
        </View>
        <TabsView
          items={STATES.map(({ key, title }) => ({ key, item: { title: t(title) } }))}
          activeItemIndex={state}
          onTabItemClick={showState}
        />
        {openCount > 0 && filterParams.doneFlag === undefined ? (
          <AlertTip
            title={t('openReceipts', { count: openCount })}
            buttonTitle={t('showThem')}
            onPress={() => showState(1)}
          />
        ) : null}
        {openCount > 0 && filterParams.doneFlag === 0 && mayStore ? (
          <AlertTip
            title={t('openReceipts', { count: openCount })}
            buttonTitle={t('markReceived')}
            onPress={markReceived}
          />
        ) : null}
        <PagedList
          store={store}
          sections={store.sections}
          contentContainerStyle={styles.list}
          ItemSeparatorComponent={Gap}
          renderSectionHeader={({ section }: { section: TicketDay }) => (
            <Text style={styles.day}>{DateUtl.dateText(section.key)}</Text>
          )}
          renderItem={({ item }) => {
            // Both kinds of ticket are mixed within a day, so the cell is chosen row by row.
            const Cell = item.isPhoto ? ETicketPhotoCell : ETicketCell;
            return <Cell item={item} onPress={() => open(item)} />;
          }}
        />
      </DuoContentSafeAreaView>
      <SlideFilterComponent
        ref={filter}
        navigation={navigation}
        dataSource={[
          {
            key: 'shape',
            title: t('businessTime'),
            filterType: FilterType.DateType,
            showExt: true,
          },
        ]}
        onValueChanged={({ shape }) => {
          // The state tab is kept. When the dates are cleared, shape may be missing; start and end
          // become undefined, and the filter button no longer counts as active.
          store.setFilter({ ...store.filterParams, start: shape?.start, end: shape?.end });
          reload();
        }}
      />
    </Page>
  );
});

/**
 * Defined outside the screen so that it stays the same component on each render; one made inside
 * would be mounted anew every time.
 */
const Gap = () => <View style={{ height: 4 }} />;

/**
 * surface gives the links and the search row the same background, so they read as one block above
 * the list.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const surface = { backgroundColor: colors.qk_secondaryBackgroundColor };
  return StyleSheet.create({
    links: { ...surface, flexDirection: 'row', paddingTop: 4 },
    link: { flex: 1, alignItems: 'center', gap: 6, paddingVertical: 10, paddingHorizontal: 4 },
    linkText: { ...text.caption, textAlign: 'center', color: colors.qk_secondaryInfoColor },
    search: { ...surface, flexDirection: 'row', alignItems: 'center' },
    searchField: { flex: 1 },
    list: { paddingBottom: 24 },
    day: { ...text.note, paddingHorizontal: 20, paddingTop: 14, paddingBottom: 8 },
  });
}
