/*
 * Shows a ranking of staff whose state lives in one store: period, tab, sort order, chosen staff
 * and the loaded rows. The screen is a MobX observer, so it redraws when store values it has read
 * change. Tabs, sorting and the staff filter write to the store through one helper that then
 * reloads, while the period control sets its value and reports the change separately. Person draws
 * the staff cell of a ranking row, and StaffOption draws a choice in the staff filter.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import {
  MultiSelectSearchBar,
  type OptionProps,
} from '../../components/filter/MultiSelectSearchBar';
import { TabsView } from '../../components/filter/TabsView';
import { HighlightText } from '../../components/form/HighlightText';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { Tick } from '../../components/icons/Tick';
import { showError } from '../../components/popup/showError';
import { TipModal } from '../../components/popup/TipModal';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { loadInBackground } from '../../core/loading/loadAgain';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { bracketed } from '../../core/texts/punctuation';
import { searchFor } from '../../core/texts/searchable';
import type { Staff } from '../../db/tables/Staff';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { RankedPerson } from '../reportRows';
import { CustomDataCard } from '../reports/CustomDataCard';
import { ReportRanking } from '../reports/ReportRanking';
import { ReportTopView } from '../reports/ReportTopView';
import { PerformanceModal } from './PerformanceModal';
import { SalesStatisticStaffPerformanceStore } from './SalesStatisticStaffPerformanceStore';

/**
 * A member of staff is found by either userName or namePy. Being declared outside the component,
 * the function keeps its identity between renders.
 */
const matches = ({ userName, namePy }: Staff, keyword: string) =>
  searchFor(keyword)(userName, namePy);

/**
 * The route can be opened with no params at all. A caller may hand over a prepared store, for
 * example one with a tab already set, and a title that takes precedence over the store's own.
 */
type Params = { store?: SalesStatisticStaffPerformanceStore; title?: string } | undefined;

/** The staff by what they sold, or by what customers paid in with them. */
export const ClerkPerformanceScreen = observer(function ClerkPerformanceScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  // The initialiser runs on the first render only, so the store and its filters last as long as
  // the mounted screen. Params that arrive later do not replace it.
  const [store] = useState(() => route.params?.store ?? new SalesStatisticStaffPerformanceStore());
  // Failures are caught here and shown, so callers such as the header's backHandler and the
  // ranking's refresh can call it without handling a rejection.
  const reload = () => store.reload().catch(showError);
  // Carries out a filter or sort change and then fetches the rows for it. The order matters: the
  // store must hold the new choice before reload reads it. Pass a synchronous function, because
  // writes made after an await would fall outside the action and come too late for this reload.
  const change = (apply: () => void) => {
    runInAction(apply);
    reload();
  };

  // Depends on the store alone, which stays the same while the screen is mounted, so ordinary
  // redraws do not load again. That is also why load is declared inside: the outer reload is a new
  // function on each render and would have to be a dependency.
  useEffect(() => {
    const { PERFORMANCE_SETTING_CHANGE } = EventTypes;
    const load = () => store.reload().catch(showError);
    load();
    PerformanceModal.showOnce();
    // The staff list only feeds the filter, so it loads apart from the ranking, which does not
    // wait for it.
    loadInBackground(() => store.loadStaff());
    // What the subscription returns becomes the effect's cleanup, so React calls it on unmount.
    // Without it, a later settings change would still reload the store of a closed screen.
    return EventBus.on(PERFORMANCE_SETTING_CHANGE, load);
  }, [store]);

  // Only a boss gets the settings button; others get an empty list of header items.
  const maySet = stores.userStore.isBoss();
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={route.params?.title ?? store.title}
        showHintIcon
        hintIconClick={() => TipModal.show({ title: t('explain'), contentText: store.tipText })}
        navigationRightItems={maySet ? [t('performanceSet')] : []}
        onRightItemsClickHandler={() =>
          navigation.navigate('PerformanceSetScreen', { backHandler: reload })
        }
      />
      <DuoContentSafeAreaView>
        <ReportTopView
          store={store}
          onPeriod={(period) => store.setPeriod(period)}
          onChange={reload}
        />
        <TabsView
          items={store.tabItems}
          activeItemIndex={store.tabItems.findIndex(({ key }) => key === store.tabKey)}
          onTabItemClick={(_index, { key }) => change(() => store.setTab(key))}
        />
        <View style={styles.sums}>
          <View style={styles.cards}>
            <CustomDataCard dataSource={store.tiles} />
          </View>
          {store.tabKey === 'sale' && (
            <Touchable
              role="button"
              aria-label={t('sort')}
              hitSlop={10}
              onPress={() => change(() => store.stepOrderMode())}
            >
              <IconFont name="stockChangeIcon" size={18} color={colors.qk_secondaryInfoColor} />
            </Touchable>
          )}
        </View>
        {PermissionSvc.hasPermission(Features.diary.staffPerformance) && (
          <MultiSelectSearchBar
            value={store.ownerIds}
            placeholder={t('searchByClerkName')}
            options={store.staffList}
            matches={matches}
            onSelectedChange={(ids) => change(() => store.setOwnerIds(ids))}
            renderItem={(option) => <StaffOption {...option} />}
          />
        )}
        <ReportRanking
          store={store}
          onRefresh={reload}
          orderBy={store.orderBy}
          onOrder={(key) => change(() => store.setOrder(key))}
          subject={{
            key: 'ownerId',
            title: t('staff'),
            // salesOf decides whether the name is a link: when it gives nothing for a row, Person
            // shows plain text.
            cell: (row) => <Person row={row} sales={store.salesOf(row)} navigation={navigation} />,
          }}
          columns={store.columns.map((column) => ({
            key: column.field,
            title: t(column.title),
            isSortable: true,
            // The column's field serves as the key that setOrder receives on a tap in the header,
            // so comparing it with orderBy.key finds the sorted column and makes its figures bold.
            cell: (row: RankedPerson) => (
              <Text style={[styles.figure, column.field === store.orderBy.key && styles.sorted]}>
                {store.textIn(column, row)}
              </Text>
            ),
          }))}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

interface PersonProps extends Pick<ScreenProps, 'navigation'> {
  row: RankedPerson;
  /** How the list of his sales opens. */
  sales?: object;
}

/**
 * Captions are display texts, so vxCaption.ownerId is the name to show and not an id. A row
 * without captions falls back to an empty object and still renders. Without sales the cell has no
 * link role and is disabled, which keeps the press handler from opening the bill history with no
 * params.
 */
function Person({ row: { vxCaption = {} }, sales, navigation }: PersonProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable
      role={sales && 'link'}
      hitSlop={12}
      disabled={!sales}
      style={styles.person}
      onPress={() => navigation.push('BillHistoryScreen', sales)}
    >
      <Text style={[styles.name, sales && styles.link]} numberOfLines={1}>
        {vxCaption.ownerId}
      </Text>
      {vxCaption.shopId ? (
        <Text style={styles.note} numberOfLines={1}>
          {vxCaption.shopId}
        </Text>
      ) : null}
    </Touchable>
  );
}

function StaffOption({ item, keyword, selected, onSelect }: OptionProps<Staff>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const isChosen = selected.includes(item.id);
  const { shops } = stores.commonStore;
  // The shop is named only where there is more than one to tell apart. With a single shop this is
  // false, and with an unknown shopId it is undefined; both draw nothing below. The id is turned
  // into a number because === would not match text: '12' becomes 12 and then equals a shopId of
  // 12.
  const shop = shops.length > 1 && shops.find(({ id }) => Number(id) === item.shopId);
  return (
    <Touchable
      role="checkbox"
      aria-checked={isChosen}
      style={styles.option}
      onPress={() => onSelect(item)}
    >
      <Text style={styles.clerk} numberOfLines={1}>
        <HighlightText style={styles.name} text={item.userName ?? ''} keyword={keyword} />
        {shop ? <Text style={styles.note}>{bracketed(shop.name)}</Text> : null}
      </Text>
      {isChosen && <Tick isOn />}
    </Touchable>
  );
}

/**
 * Shared by the screen, Person and StaffOption. Some entries are meant to be layered: link goes
 * after name and sorted after figure, since the later style in an array wins and supplies the bold
 * weight.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sums: {
      flexDirection: 'row',
      alignItems: 'center',
      paddingRight: 16,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    cards: { flex: 1 },
    person: { gap: 4 },
    name: { ...text.body, color: colors.qk_primaryInfoColor },
    link: { fontWeight: '600' },
    note: text.caption,
    figure: {
      ...text.body,
      color: colors.qk_primaryInfoColor,
      textAlign: 'center',
    },
    sorted: { fontWeight: '600', color: colors.qk_primaryInfoColor },
    clerk: { flex: 1 },
    option: {
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 14,
    },
  });
}
