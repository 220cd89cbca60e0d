/*
 * Shows a style in a sheet over a page, either as figures or as the list of corrections to its
 * stock. `openStockSheet` puts the style into the store and then opens the modal; the view loads
 * the figures through that store and gives them to the table. Two navigations are involved: that
 * of the modal closes the sheet, that of the page below leads on to other screens. The store
 * outlives the sheet, so the view empties it on leaving, unless another opening has taken it over.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FormFooter } from '../../components/form/FormFooter';
import { PagedList } from '../../components/list/PagedList';
import { useReading } from '../../components/list/useReading';
import { KZImageView } from '../../components/picture/KZImageView';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { type TextKey, t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsStockModifyCell } from '../editor/stock/GoodsStockModifyCell';
import { stockToCorrect } from '../editor/stock/stockToCorrect';
import type { GoodPurchaseSaleStockStore, SheetGoods } from './GoodPurchaseSaleStockStore';
import { StockFigureTable } from './StockFigureTable';

type Navigation = ScreenProps['navigation'];

interface Props {
  /**
   * Owned by the caller and used again by later sheets.
   */
  store: GoodPurchaseSaleStockStore;
  /** Of the page that the sheet lies on. */
  navigation: Navigation;
  /**
   * Goes back in the modal's own navigation, not in that of the page.
   */
  onClose: () => void;
}

/**
 * Titles are matched to figures by position, here and in the table, so this order must stay that
 * of `FIGURES`: sold, stock, returned, moved out, moved in.
 */
const SUMS: TextKey[] = ['soldNum', 'inventory', 'returnedNum', 'movedOut', 'movedIn'];

/** Lays the sheet about a style over the page. */
export function openStockSheet(
  store: GoodPurchaseSaleStockStore,
  goods: SheetGoods,
  navigation: Navigation,
) {
  // Has to come before the sheet is mounted, since the view remembers the store's `goodItem` of
  // that moment as its own opening.
  store.setGoodItem(goods);
  navigation.navigate('ModalScreen', {
    renderContent: (sheet: Navigation) => (
      <GoodPurchaseSaleStockView
        store={store}
        navigation={navigation}
        onClose={() => sheet.goBack()}
      />
    ),
  });
}

/** The figures of a style by colour, size and shop, and who corrected its stock. */
const GoodPurchaseSaleStockView = observer(function GoodPurchaseSaleStockView({
  store,
  navigation,
  onClose,
}: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const { goodItem, showModifyRecord, isLoaded, isLoading, dataSource } = store;

  const { hasPermission, Features } = PermissionSvc;
  // Both are needed: the goods are not from another shop's list, and the user has the right to
  // change stock.
  const mayCorrect = !goodItem?.isElsewhere && hasPermission(Features.goods.modifyInv);

  // `read` also serves the table's pull to refresh, while `emptiness` takes the table's place as
  // long as there are no rows.
  const { read, emptiness } = useReading(() => store.load());

  useEffect(() => {
    // Kept from the time of mounting. If read only in the cleanup, it would be whatever style is
    // open by then, and closing an old sheet would empty the new one.
    const opened = store.goodItem;
    return () => store.close(opened);
  }, [store]);

  /** The sheet makes way for the list of all goods, and stands there again afterwards. */
  function showAllRecords() {
    // Taken before closing, because the cleanup of the sheet resets the store and `goodItem` would
    // be undefined by the time the user comes back.
    const { goodItem: goods } = store;
    onClose();
    navigation.navigate('GoodsStockModifyScreen', {
      onBackHandler: () => {
        if (!goods) return;
        // Opening resets the store, including `showModifyRecord`, so `showRecords` has to follow
        // it. In the reverse order the sheet would return with its figures.
        openStockSheet(store, goods, navigation);
        store.showRecords();
      },
    });
  }

  async function correct() {
    // Held in a constant so that the style stays the same while the stock is being fetched.
    const { goodItem: goods } = store;
    if (!goods) return;
    try {
      // Fetched while the sheet is still open: if this fails, the error is shown and the user
      // stays where they were. Only with the stock at hand does the sheet close and the next
      // screen open.
      const stock = await withLoading(() => stockToCorrect(goods.key));
      onClose();
      navigation.navigate('GoodsInventoryManagerScreen', stock);
    } catch (error) {
      showError(error);
    }
  }

  return (
    <View style={[styles.sheet, { paddingBottom: bottom }]}>
      <View style={styles.header}>
        <KZImageView
          name={goodItem?.name}
          style={styles.picture}
          source={goodItem?.imageURL}
          userInteractionEnabled={false}
        />
        <View style={styles.texts}>
          <Text style={styles.name} numberOfLines={2}>
            {goodItem?.name}
          </Text>
          <Text style={styles.note} numberOfLines={1}>
            {[goodItem?.code, goodItem?.price].filter(Boolean).join('  ')}
          </Text>
        </View>
        <TouchableOpacity
          style={styles.turn}
          accessibilityRole="button"
          onPress={store.toggleRecords}
        >
          <Text style={styles.link}>{t(showModifyRecord ? 'stockFigures' : 'adjustRecord')}</Text>
        </TouchableOpacity>
      </View>
      {showModifyRecord ? (
        <>
          <View style={styles.body}>
            <PagedList
              key={goodItem?.key}
              store={store.records}
              renderItem={({ item }) => <GoodsStockModifyCell item={item} />}
            />
          </View>
          <FormFooter title={t('viewAllAdjustRecord')} isOutlined onPress={showAllRecords} />
        </>
      ) : (
        <>
          <View style={styles.sums}>
            {SUMS.map((title, index) => (
              <View key={title} style={styles.sum}>
                <Text style={styles.note}>{t(title)}</Text>
                <Text style={styles.figure}>{isLoaded ? store.sums[index] : '-'}</Text>
              </View>
            ))}
          </View>
          <Text style={styles.scope}>
            {[
              t(store.enableShowAllShop ? 'allShops' : 'thisShop'),
              t('allTime'),
              t('soldBeforeReturns'),
            ].join(' · ')}
          </Text>
          <View style={styles.body}>
            {dataSource.length ? (
              <StockFigureTable
                rows={dataSource}
                titles={SUMS.map((title) => t(title))}
                showsShops={store.enableShowAllShop}
                isRefreshing={isLoading}
                onRefresh={read}
              />
            ) : (
              emptiness
            )}
          </View>
        </>
      )}
      {mayCorrect && <FormFooter title={t('correctStock')} onPress={correct} />}
    </View>
  );
});

/**
 * Each sum takes a third of the width, so the five of them wrap into a line of three and a line of
 * two. The sheet has a fixed share of the height, and `body` fills what the other parts leave,
 * which gives the lists a bounded height to scroll in.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    sheet: {
      height: '82%',
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    header: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 16 },
    picture: { width: 56, height: 56 },
    texts: { flex: 1, gap: 4 },
    name: text.name,
    note: text.note,
    scope: { ...text.note, textAlign: 'center', marginBottom: 8 },
    turn: { minHeight: 44, justifyContent: 'center' },
    link: text.link,
    sums: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      paddingBottom: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sum: { width: `${100 / 3}%`, alignItems: 'center', gap: 2, paddingVertical: 6 },
    figure: text.amount,
    body: { flex: 1 },
  });
}
