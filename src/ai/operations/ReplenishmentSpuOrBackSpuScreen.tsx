/*
 * Serves two lists with one screen: goods to order and goods to send back, told apart by the
 * route's type. The list store loads the rows, while its purchase object keeps ticks and suppliers
 * and makes the bills. Rows, bar and supplier box all work on that pair, so a supplier chosen in a
 * row counts at once for the bar. After the bills are made, finish() tidies up and loads the list
 * anew.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { openEditorOf } from '../../bill/editor/BillEditorSession';
import { Touchable } from '../../components/form/Touchable';
import { fieldScroll } from '../../components/list/fieldScroll';
import { PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { TickedBar } from '../../components/list/TickedBar';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { makeSuggestedBills } from '../../statistics/tags/makeSuggestedBills';
import { ReplenishItem } from '../../statistics/tags/ReplenishItem';
import { keyOfSku, type ReplenishRow } from '../../statistics/tags/SuggestedPurchase';
import { ReplenishmentSpuOrBackSpuStore } from './ReplenishmentSpuOrBackSpuStore';
import { SuggestionPage } from './SuggestionPage';

interface Params {
  /**
   * Passed to the store when it is made; titles and button texts then follow the store's type, not
   * the route's.
   */
  type: 'backSpu' | 'replenishmentSpu';
}

/** What to order from the suppliers, or to send back to them: one bill for each. */
export const ReplenishmentSpuOrBackSpuScreen = observer(function ReplenishmentSpuOrBackSpuScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const [store] = useState(() => new ReplenishmentSpuOrBackSpuStore(route.params.type));
  const { purchase } = store;
  const isReturn = store.type === 'backSpu';
  // This right decides two things together: whether a row gets a box to choose a supplier, and
  // which reason is given when one is missing. Who may not choose is not told to do so.
  const mayChoose = PermissionSvc.hasGeneralPermission(Generals.provider);
  const missingSupplier = mayChoose ? 'chooseSupplierFirst' : 'noSupplierToOrder';

  // Asks after earlier saves that got no answer, once per purchase object, before the user makes
  // new bills.
  useEffect(() => {
    purchase.checkFormer().catch(showError);
  }, [purchase]);

  // One function for both the list and the bar, so rows look and behave the same in either. It
  // stays the same between renders unless something it uses changes.
  const renderRow = useCallback(
    ({ item }: { item: ReplenishRow }) => (
      <ReplenishItem
        item={item}
        store={purchase}
        supplier={
          mayChoose ? <SupplierBox item={item} store={store} navigation={navigation} /> : undefined
        }
      />
    ),
    [purchase, store, navigation, mayChoose],
  );

  // Catches its own errors, so callers can start it without waiting for it.
  const reload = () => store.reload().catch(showError);

  // An editor may not be open at all, hence the optional call; an open one is left if it is empty.
  // The purchase is finished before the reload, so the new rows don't meet the state of bills
  // already made.
  function finish() {
    openEditorOf(stores.purchaseEditorStore)?.leaveIfEmpty();
    purchase.finish();
    reload();
  }

  // whyNot gives a reason only for rows without a supplier, since each bill needs one to go to;
  // undefined means that nothing stands in the way. makeSuggestedBills gets both finish and the
  // bare reload, so the list can also be renewed without finishing the purchase.
  return (
    <SuggestionPage
      title={t(isReturn ? 'returnSuggestions' : 'replenishSuggestions')}
      store={store}
      navigation={navigation}
      route={route}
      bar={
        <TickedBar
          ticked={purchase.ticked}
          rows={store.dataSource}
          list={store}
          renderItem={renderRow}
          whyNot={(row) => (purchase.hasSupplier(row) ? undefined : t(missingSupplier))}
          action={t(isReturn ? 'generateReturnBill' : 'genReplenishmentOrder')}
          onPress={() => makeSuggestedBills(purchase, finish, reload)}
        />
      }
    >
      <PagedList
        renderScrollComponent={fieldScroll}
        store={store}
        keyExtractor={keyOfSku}
        estimatedItemSize={130}
        keyboardShouldPersistTaps="handled"
        ItemSeparatorComponent={SeparatorLine}
        emptyText={store.emptyText}
        renderItem={renderRow}
      />
    </SuggestionPage>
  );
});

interface BoxProps extends Pick<ScreenProps, 'navigation'> {
  item: ReplenishRow;
  store: ReplenishmentSpuOrBackSpuStore;
}

/** Who gets the bill. */
const SupplierBox = observer(function SupplierBox({ item, store, navigation }: BoxProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Read inside an observer of its own, so that a new supplier can redraw this box without the
  // whole list.
  const { name } = store.purchase.supplierOf(item);
  const choose = () =>
    navigation.navigate('CustomerSelection', {
      type: 'provider',
      emptyHidden: true,
      // Called without a supplier, it leaves the present one in place. The change goes through the
      // list store and not straight to the purchase object.
      itemSelectedHandler(supplier?: { id: number; name: string }) {
        if (supplier) store.changeSupplier(item, supplier);
      },
    });
  // An empty name counts as missing too: the box then shows the general word for a supplier, and
  // the missing style, being last in the array, overrides the colour of the name.
  return (
    <Touchable role="button" hitSlop={6} style={styles.box} onPress={choose}>
      <Text style={[styles.name, !name && styles.missing]} numberOfLines={2}>
        {name || t('provider')}
      </Text>
    </Touchable>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    box: {
      width: 80,
      minHeight: 28,
      justifyContent: 'center',
      paddingHorizontal: 4,
      borderRadius: 4,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    name: { ...texts(theme).caption, color: colors.qk_primaryInfoColor, textAlign: 'center' },
    missing: { color: colors.qk_orangeTagColor },
  });
}
