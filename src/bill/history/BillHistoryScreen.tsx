/*
 * Draws one screen that switches between the lists of a container of sales or of purchases. The
 * outer component finds that container from the route and keys the inner one, so that other
 * content, another date or another search starts it afresh. The inner one holds the kind of the
 * chosen list in state and keeps a single HistoryLists, from which it takes the store for that
 * kind. The menu, the route's tabKey and the event after a scanned purchase order change the list
 * by setting that kind. The store's class then decides which of the two fragments is drawn.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { FirstTimeHint } from '../../components/guide/FirstTimeHint';
import { IconFont, type IconFontProps } from '../../components/icons/IconFont';
import type { ListParams } from '../../components/list/ListBaseStore';
import { useTheme } from '../../components/theme/ThemeKit';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { tellUnreached } from '../../core/market/tellUnreached';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { MenuTitle } from '../../duo/MenuTitle';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { storagePicker } from '../../home/quick/storagePicker';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillSubType } from '../BillSubType';
import { BillType } from '../BillType';
import type { BillHistoryCoreStore } from './BillHistoryCoreStore';
import { BillHistoryFragment } from './BillHistoryFragment';
import { getBillHistoryContentKey } from './getBillHistoryContentKey';
import { HistoryLists } from './HistoryLists';
import type { HistoryOpening } from './HistoryOpening';
import { LineHistoryFragment } from './lines/LineHistoryFragment';
import { LineHistoryStore } from './lines/LineHistoryStore';
import { OrdersToCome } from './orderRecords/OrdersToCome';

interface Params extends HistoryOpening {
  /** The lists of sales or of purchases. */
  store?: BillHistoryCoreStore;
  /** Says the same where the opener has no store at hand. */
  billType?: BillType;
  /** Which list is to open first, by its kind or its place. */
  tabKey?: BillSubType;
  /**
   * Counts from 0 among the container's titleItems. It matters only without a tabKey, and counts
   * as 0 if left out.
   */
  tabIdx?: number;
  /** Conditions of one customer's buy records. */
  filters?: ListParams;
  /** The customer whose bills are listed. */
  dwxxId?: number;
}

/** What was sold or bought: its bills, orders and payments, and the lines of the bills. */
export const BillHistoryScreen = observer(function BillHistoryScreen(props: ScreenProps<Params>) {
  const { store, billType, date, search } = props.route.params ?? {};
  // Anything but SALE, also a billType left out, leads to the purchase store. This has an effect
  // only if the route brings no store itself.
  const standard =
    billType === BillType.SALE ? stores.saleBillHistoryStore : stores.purchaseHistoryStore;
  const container = store ?? standard;
  if (!container) return null;
  // A new key discards the inner component with its state, including the HistoryLists, which takes
  // up date and search just once. JSON.stringify compares by content, so equal dates in different
  // objects keep the lists.
  const key = `${getBillHistoryContentKey(container)} ${JSON.stringify([date, search])}`;
  return <BillHistory key={key} {...props} container={container} />;
});

interface Props extends ScreenProps<Params> {
  /**
   * Found by the outer component, so it is present here even if the route names no store.
   */
  container: BillHistoryCoreStore;
}

const BillHistory = observer(function BillHistory({ container, navigation, route }: Props) {
  const { colors } = useTheme();
  // What remains after these four goes on to HistoryLists as the opening.
  const { tabKey, tabIdx = 0, filters, dwxxId, ...opening } = route.params ?? {};
  const { titleItems } = container;
  // tabKey wins over tabIdx. An index past the end gives undefined, which the lookup of current
  // below turns into the first list.
  const [chosen, setChosen] = useState(tabKey ?? titleItems[tabIdx]?.key);
  // A customer's id alone makes these buy records, even if the opener didn't say so.
  const isFromBuyRecords = opening.isFromBuyRecords || Boolean(dwxxId);
  // The initialiser runs once per mount, so later params without a new key don't reach these
  // lists.
  const [lists] = useState(() => {
    // Later spreads win: a compId in filters replaces dwxxId, and the opening's own conditions
    // replace both. Without a dwxxId the first spread adds nothing.
    const passedFilterParam = {
      ...(dwxxId && { compId: dwxxId }),
      ...filters,
      ...opening.passedFilterParam,
    };
    // isFromBuyRecords stands after the spread so that the value worked out above replaces the
    // route's.
    return new HistoryLists({ ...opening, isFromBuyRecords, passedFilterParam });
  });
  const [isChoosing, setIsChoosing] = useState(false);
  // A right may be gone since, and the list with it.
  const current = Math.max(
    titleItems.findIndex((item) => item.key === chosen),
    0,
  );
  // For a chosen list that is gone, findIndex gives -1 and Math.max makes it 0, so key can differ
  // from chosen. Use key for whatever concerns the list on screen. titleItems must have at least
  // one entry, or this destructuring throws.
  const { key, title } = titleItems[current];
  const store = lists.getStore(key);
  const isPurchase = container.billType === BillType.PURCHASE;
  const isPicker = Boolean(opening.backHandler);
  const isOrder = key === BillSubType.PURCHASE_ORDER;
  const { purchase, purchaseOrder } = Features;
  // One of these rights is enough for the add button, which asks with some().
  const addRights = isOrder ? [purchaseOrder.add] : [purchase.add, purchase.storage];

  // What follow returns goes to React as the cleanup, to run on unmount or before other lists are
  // followed.
  useEffect(() => container.follow(lists), [container, lists]);

  // Who has just made an order is led to the orders, also where the list was open with purchases.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same list may be asked for again
  useEffect(() => {
    // The effect hangs on the params object and not on tabKey, since the user may have switched
    // lists between two requests for the same one. Params without a tabKey leave the choice alone.
    if (tabKey) setChosen(tabKey);
  }, [route.params]);

  useEffect(() => {
    if (!isPurchase) return;
    const showOrders = () => setChosen(BillSubType.PURCHASE_ORDER);
    // The result of on is handed to React as the cleanup, so it has to be what ends the
    // subscription.
    return EventBus.on(EventTypes.SCAN_PURCHASE_ORDER_SUCCESS, showOrders);
  }, [isPurchase]);

  const openMenu = () =>
    navigation.navigate('MenuScreen', {
      options: titleItems.map((item) => t(item.title)),
      currSelected: current,
      // The options were made from titleItems in the same order, so the index fits that array. The
      // answer of turn, not the picked kind itself, becomes the chosen one.
      onSelect: (index: number) => setChosen(lists.turn(key, titleItems[index].key)),
    });

  function add() {
    const byHand = () =>
      navigation.navigate('PurchaseBillEditor', isOrder ? { billSubType: key } : {});
    // An order goes straight to the editor. A purchase passes the storage picker first, which
    // receives byHand as its way to the same editor.
    if (isOrder) byHand();
    else storagePicker.show({ navigation, byHand });
  }

  // Filtered before the header sees it, so that the index of a pressed icon fits this very array.
  // A picker gets no actions.
  const actions = [
    {
      isOffered: key === BillSubType.SALE && stores.commonStore.showLogistics,
      item: (
        // Only for shops that send something.
        <FirstTimeHint
          key="express"
          storageKey="isFirstLookExpressBatch"
          text={t('expressBatchGuide')}
          isReady={store.dataSource.some((row) => 'logisNo' in row && row.logisNo)}
          isForEverybody
        >
          <HeaderIcon label={t('expressShipping')} name="ic_delivery" />
        </FirstTimeHint>
      ),
      run: () => {
        if (!tellUnreached('express')) navigation.navigate('LogisShippingSelectScreen');
      },
    },
    {
      isOffered: key === BillSubType.PURCHASE,
      item: (
        <HeaderIcon
          key="tags"
          label={t('printTags')}
          name="danju-dayin"
          color={isChoosing ? colors.qk_primaryColor : undefined}
        />
      ),
      // A second press ends the choosing. The state outlasts a change of list, but the fragment
      // hears of it only under PURCHASE.
      run: () => setIsChoosing(!isChoosing),
    },
    {
      isOffered:
        isPurchase &&
        key !== BillSubType.PAYMENT_BILL &&
        addRights.some(PermissionSvc.hasPermission),
      item: <HeaderIcon key="add" label={t('add')} name="shouye-xinzeng" />,
      run: add,
    },
  ].filter(({ isOffered }) => isOffered && !isPicker);

  // The key on either fragment mounts it anew when the kind changes, so local state doesn't pass
  // from one list to another.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={
          isPicker ? t(title) : <MenuTitle title={t(title)} onPress={openMenu} />
        }
        navigationRightItems={actions.map(({ item }) => item)}
        onRightItemsClickHandler={(index) => actions[index].run()}
      />
      {store instanceof LineHistoryStore ? (
        <LineHistoryFragment key={key} store={store} navigation={navigation} />
      ) : (
        <BillHistoryFragment
          key={key}
          store={store}
          billSubType={key}
          navigation={navigation}
          backHandler={opening.backHandler}
          isChoosing={isChoosing && key === BillSubType.PURCHASE}
        >
          {key === BillSubType.PURCHASE && !isPicker && !isFromBuyRecords ? (
            <OrdersToCome onPress={() => setChosen(BillSubType.PURCHASE_ORDER)} />
          ) : null}
        </BillHistoryFragment>
      )}
    </Page>
  );
});

/**
 * color comes after the spread, so that an undefined one falls back to the theme's colour instead
 * of overriding it.
 */
function HeaderIcon({ label, ...icon }: Pick<IconFontProps, 'name' | 'color'> & { label: string }) {
  const { colors } = useTheme();
  return (
    <View accessibilityLabel={label}>
      <IconFont size={20} {...icon} color={icon.color ?? colors.qk_primaryInfoColor} />
    </View>
  );
}
