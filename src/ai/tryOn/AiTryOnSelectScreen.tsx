/*
 * Lets the user tick goods and share them as a card that opens the fitting room.
 * `AiTryOnSelectStore` holds the list, its filter and the ticked goods; `TryOnShareStore` holds
 * the price setting and the balance, and makes the card. Sharing goes from the bar at the bottom
 * to a dialog that asks for the limits, then to the request for the card, and ends in the share
 * window.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CheckBoxText } from '../../components/form/CheckBoxText';
import { Touchable } from '../../components/form/Touchable';
import { PagedList } from '../../components/list/PagedList';
import { TickedBar } from '../../components/list/TickedBar';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { GoodsItemView } from '../../goods/picker/GoodsItemView';
import { GoodsSelectionContext } from '../../goods/picker/useGoodsSelectionStore';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { AiTryOnSelectStore } from './AiTryOnSelectStore';
import { AiTryOnShareModal } from './AiTryOnShareModal';
import { formatCost } from './aiTryOnUtils';
import { EmptyView } from './EmptyView';
import { FilterHeader } from './FilterHeader';
import { NoPicturesNote } from './NoPicturesNote';
import { openRecharge } from './openRecharge';
import { ShareConfirmDialog } from './ShareConfirmDialog';
import { TryOnGoodsCell } from './TryOnGoodsCell';
import { TryOnShareStore } from './TryOnShareStore';

/**
 * Stands between the cells, at both edges and below each row; the column arithmetic and the row
 * style both count on it.
 */
const GAP = 12;
/**
 * The width a cell should at least have; it decides how many columns fit.
 */
const NARROWEST = 150;

export const AiTryOnSelectScreen = observer(function AiTryOnSelectScreen({
  navigation,
}: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new AiTryOnSelectStore());
  const [sharing] = useState(() => new TryOnShareStore());
  const { width } = useLayout();
  // One gap is taken off for the left edge, and each column then takes a cell and the gap after
  // it. At 390 that is 378 / 162, so 2 columns. At least two are kept even where that makes the
  // cells narrower than `NARROWEST`.
  const columns = Math.max(2, Math.floor((width - GAP) / (NARROWEST + GAP)));
  // Rounded down so that a row never outgrows the screen: at 390 it is 378 / 2 - 12 = 177, and two
  // cells with three gaps make 390 again.
  const cellWidth = Math.floor((width - GAP) / columns) - GAP;

  // True only once the list has ended without a failure, so the empty view does not flash up while
  // loading or hide an error. It may be true with goods present as well, but the list uses the
  // view only when it has no rows.
  const isEmpty = store.isNoMoreData && !store.isReloading && !store.hasFailed;

  useEffect(() => {
    sharing.loadShowsPrice();
    // Whoever comes back from paying has more than before.
    const load = () => sharing.loadBalance().catch(() => undefined);
    // Loads at once and again on each focus. A failure is swallowed, since the balance is only a
    // hint here and sharing does not wait for it. The returned function takes the listener off
    // when the screen goes.
    load();
    return navigation.addListener('focus', load);
  }, [navigation, sharing]);

  function openRecords() {
    // The check itself tells the user when the right is missing, so nothing more is said here.
    const mayOpen = PermissionSvc.hasPermissionAndShowMessage(Features.customer.query);
    if (mayOpen) navigation.navigate('AiTryOnRecordScreen');
  }

  // Both limits come from the dialog. The goods are read at this moment, and the window opens only
  // when the card is ready; if making it fails, the error is shown and the goods stay ticked for
  // another try.
  async function share(most: number, mostPerCustomer: number) {
    try {
      const goods = store.ticked.rows;
      const card = await withLoading(() => sharing.cardOf(goods, most, mostPerCustomer));
      const { user } = stores.userStore;
      AiTryOnShareModal.show({ card, shopName: user?.shopName, name: card.title });
    } catch (error) {
      showError(error);
    }
  }

  // With nothing ticked it stops at a hint, so the dialog and `share` can count on at least one
  // item. Whoever goes to recharge from the dialog finds the balance loaded again on coming back.
  function confirm() {
    if (!store.ticked.size) return Toast.show(t('aiTryOnSelectFirst'));
    ShareConfirmDialog.ask({
      onConfirm: share,
      onRecharge: () => openRecharge(navigation),
    }).catch(showError);
  }

  // The column count is part of the list's key because React Native's `FlatList` can't change
  // `numColumns` while mounted; another width, as after unfolding, thus builds the list anew. The
  // balance is compared with undefined so that a balance of 0 is still shown, while the way to
  // recharge stays there in either case. The rows in the bar get the store through the context, as
  // `GoodsItemView` takes no store of its own.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('aiTryOn')}
        navigationRightItem={t('aiTryOnRecords')}
        onRightClickHandler={openRecords}
      />
      <DuoContentSafeAreaView>
        <NoPicturesNote />
        <FilterHeader store={store} navigation={navigation} />
        <View style={styles.settings}>
          <CheckBoxText
            text={t('aiTryOnShowPrice')}
            value={sharing.showsPrice}
            onValueChange={() => sharing.setShowsPrice(!sharing.showsPrice)}
          />
          <Touchable
            role="button"
            hitSlop={10}
            style={styles.credits}
            onPress={() => openRecharge(navigation)}
          >
            {sharing.balance === undefined ? null : (
              <Text style={styles.note}>
                {t('aiTryOnBalance', { num: formatCost(sharing.balance) })}
              </Text>
            )}
            <Text style={styles.link}>{t('aiTryOnRecharge')}</Text>
          </Touchable>
        </View>
        <PagedList
          key={`cols-${columns}`}
          store={store}
          numColumns={columns}
          columnWrapperStyle={styles.row}
          ItemSeparatorComponent={undefined}
          keyboardShouldPersistTaps="handled"
          {...(isEmpty && { ListEmptyComponent: <EmptyView /> })}
          renderItem={({ item }) => <TryOnGoodsCell store={store} goods={item} width={cellWidth} />}
        />
        <TickedBar
          ticked={store.ticked}
          rows={store.dataSource}
          all="none"
          action={t('aiTryOnShare')}
          onPress={confirm}
          renderItem={({ item }) => (
            <GoodsSelectionContext value={store}>
              <GoodsItemView goods={item} />
            </GoodsSelectionContext>
          )}
        />
      </DuoContentSafeAreaView>
    </Page>
  );
});

/**
 * The row's padding does the spacing between the rows, which is why the list is given no
 * separator.
 */
function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    settings: {
      minHeight: 44,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'space-between',
      paddingHorizontal: 16,
    },
    credits: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    note: text.note,
    link: text.link,
    row: { gap: GAP, paddingHorizontal: GAP, paddingBottom: GAP },
  });
}
