/*
 * Shows the goods that lie about, with filters, sorting and ticks, and hands the ticked ones to
 * the editor of a marketing activity. The store that comes in as a prop holds rows, order, search
 * and ticks, so they outlast this screen. The list and the popup of ticked goods draw their rows
 * through the same function, and each row reads its tick from the store. Buttons for the
 * activities go to TagActions, filtered by the user's rights.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ListFilters } from '../../components/filter/ListFilters';
import { Touchable } from '../../components/form/Touchable';
import type { IconName } from '../../components/icons/IconFontSet';
import { Tick } from '../../components/icons/Tick';
import { PagedList } from '../../components/list/PagedList';
import { TickedCount } from '../../components/list/TickedCount';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { SolidColors } from '../../components/theme/ThemeKit';
import { loadInBackground } from '../../core/loading/loadAgain';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { track } from '../../core/usage/track';
import { usageName } from '../../core/usage/usageName';
import { GoodPurchaseSaleStockStore } from '../../goods/stockSheet/GoodPurchaseSaleStockStore';
import { openStockSheet } from '../../goods/stockSheet/GoodPurchaseSaleStockView';
import { type ActivityKind, activityKinds } from '../../marketing/activities/activityKinds';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsFiguresRow } from '../GoodsFiguresRow';
import { SortBar } from '../goods/SortBar';
import type { RestingGoods } from '../reportRows';
import { CustomDataCard } from '../reports/CustomDataCard';
import { GoodUnsalableAnalyseOrderMode } from '../statisticsConstants';
import type { SmartTagUnsalableStore } from './smartTagStores';
import { TagActions } from './TagActions';

const { byUnsalableDays, byLastSalesDate, byMarketDays } = GoodUnsalableAnalyseOrderMode;

/**
 * The activities offered here, in the order of their buttons. A further one needs just a line
 * here, as its title, right and editor come from its kind.
 */
const OFFERS: [kind: ActivityKind, icon: IconName, color: string][] = [
  [activityKinds.countPrice, 'zengzhiyingyong-xianshizhekou', SolidColors.purple],
  [activityKinds.buyXFreeY, 'zengzhiyingyong-tuijianyouli', SolidColors.blue],
];

interface Props {
  store: SmartTagUnsalableStore;
  navigation: ScreenProps['navigation'];
}

/** What lies about, and the way to put it on offer. */
export const UnsalableTagView = observer(function UnsalableTagView({ store, navigation }: Props) {
  // Settled at the first render, because an initialiser of useState runs once. A store that has
  // rows already is shown as it was left; an empty one lets the list load by itself. Worked out
  // again at each render, it would change as soon as rows arrive.
  const [isNew] = useState(() => !store.rowsByKey.size);

  useEffect(() => {
    loadInBackground(() => store.loadShops());
  }, [store]);

  // Opens the activity's editor with the ticked goods, of which it hands over id and name. Without
  // ticks it says so and stays; the usage is counted after that check, so an empty press isn't
  // counted.
  function offer({ editor, title }: ActivityKind) {
    const spus = store.ticked.rows.map(({ tenantSpuId, name }) => ({ tenantSpuId, name }));
    if (!spus.length) return Toast.show(t('goodsNotNull'));
    track('UA_DIARY_GOODS_SMART_TAG', { step: usageName(title) });
    navigation.navigate(editor, { type: 'create', from: 'smartTag', spus });
  }

  // Where no kind is permitted this is empty, and TagActions then leaves out its card with title
  // and note.
  const actions = OFFERS.filter(([kind]) => PermissionSvc.hasPermission(kind.add)).map(
    ([kind, icon, color]) => ({ icon, color, title: t(kind.title), onPress: () => offer(kind) }),
  );

  // One stock sheet store for all rows, made at the first render and kept, instead of one for each
  // row.
  const [sheet] = useState(() => new GoodPurchaseSaleStockStore());
  // Stays the same function between renders while store, sheet and navigation do, so the list
  // isn't given a new one at each render. Ticks needn't be among the dependencies, since Row reads
  // them itself.
  const renderRow = useCallback(
    ({ item }: { item: RestingGoods }) => (
      <Row item={item} store={store} sheet={sheet} navigation={navigation} />
    ),
    [store, sheet, navigation],
  );

  return (
    <View style={styles.page}>
      <TagActions
        rule={store.ruleLabel()}
        title={t('clearStock')}
        description={t('clearStockNote')}
        actions={actions}
      />
      <ListFilters
        store={store}
        navigation={navigation}
        historyKey="GoodsList"
        hint={t('searchByNameSku')}
      />
      <SortBar
        items={store.sortDataSource}
        orderBy={store.orderBy}
        isDesc={store.orderByDesc}
        onSort={(key) => {
          // The order has to be set before the reload starts, or the rows would be asked for in
          // the former one. A failed reload is shown to the user, as nothing awaits it here.
          store.updateSort(key);
          store.reload().catch(showError);
        }}
      />
      <View style={styles.page}>
        <PagedList
          store={store}
          autoLoad={isNew}
          estimatedItemSize={110}
          keyboardShouldPersistTaps="handled"
          renderItem={renderRow}
        />
      </View>
      <View style={styles.count}>
        <TickedCount ticked={store.ticked} renderItem={renderRow} />
      </View>
      <CustomDataCard dataSource={store.sumBarItems} isUnknown={store.isUnknown} />
    </View>
  );
});

interface RowProps extends Props {
  item: RestingGoods;
  /**
   * Shared by all rows and handed on to openStockSheet.
   */
  sheet: GoodPurchaseSaleStockStore;
}

/** A tick draws only its own row again. */
const Row = observer(function Row(props: RowProps) {
  const { item, store, sheet, navigation } = props;
  const { ticked } = store;
  const isOn = ticked.has(item);

  function open() {
    // Without the right to query goods the press ends here, before the details are opened.
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.goods.query)) return;
    navigation.navigate('GoodsDetailsScreen', { type: 'check', goodsId: item.tenantSpuId });
  }

  /** Where the pieces lie, by colour, size and shop. */
  function openStock() {
    const { tenantSpuId: key, name, code, docId } = item;
    // docId may hold several ids with commas between them, of which the first gives the picture:
    // 'a1,b2' becomes 'a1'. The fallback keeps String from turning a missing one into the word
    // 'undefined'.
    const imageURL = getUrlFromAllByHeight.docURL(String(docId ?? '').split(',')[0]);
    openStockSheet(sheet, { key, name, code, imageURL }, navigation);
  }

  // The keys of the figures are order modes, to be matched with sortedBy. The stock has none, but
  // can be pressed to see where it lies. A missing date is shown as a dash, and so are 0 days on
  // the shelves, because || takes 0 for missing as well.
  return (
    <GoodsFiguresRow
      item={item}
      sortedBy={store.orderBy}
      keyword={store.searchToken}
      onPress={open}
      before={
        <Touchable
          role="checkbox"
          aria-checked={isOn}
          aria-label={item.name}
          hitSlop={12}
          onPress={() => ticked.toggle(item)}
        >
          <Tick isOn={isOn} />
        </Touchable>
      }
      figures={[
        { key: byUnsalableDays, title: t('unsalableDayShort'), value: item.unsalableDay },
        {
          key: byLastSalesDate,
          title: t('lastSaleDate'),
          value: DateUtl.dateText(item.lastSalesDate) || '-',
        },
        { title: t('totalStockNum'), value: item.stockNum, onPress: openStock },
        { key: byMarketDays, title: t('daysOnShelves'), value: item.marketDay || '-' },
      ]}
    />
  );
});

/**
 * The page style serves twice: for the whole screen and for the box around the list, which so
 * takes the height that the bars above and below leave.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  count: { flexDirection: 'row', paddingHorizontal: 16, paddingVertical: 10 },
});
