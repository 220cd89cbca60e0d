/*
 * Shows the purchase that a distribution bill turns into and either stores it or hands it on to be
 * paid. The route's params build one ChainPurchaseStore, which the list, its header and footer and
 * the bottom bar read and change. The bottom button runs confirm, which needs a supplier and then
 * takes one of two ways: with payment first it reads the balance again and opens the paying page
 * with the store's payParams, otherwise save checks the day, stores the bill and leaves. What was
 * entered counts as unsaved until the store's end is called.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useRef } from 'react';
import { FlatList, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { BusinessDayRow } from '../../bill/editorPage/BusinessDayRow';
import { OperatorRow } from '../../bill/editorPage/OperatorRow';
import { TotalBottomView } from '../../bill/footer/TotalBottomView';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { RemarkView } from '../../components/form/RemarkView';
import { IconFont } from '../../components/icons/IconFont';
import { fieldScroll } from '../../components/list/fieldScroll';
import { AppAlert } from '../../components/popup/AppAlert';
import { isDateMeant } from '../../components/popup/isDateMeant';
import { mentionError } from '../../components/popup/mentionError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { onMoneyMoved } from '../../core/events/onMoneyMoved';
import { shopNow } from '../../core/numbers/DateUtl';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import { captioned } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { isDuoNavigatorCapableAtLaunch } from '../../duo/isDuoNavigatorCapableAtLaunch';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { ownedNavigation } from '../../duo/ownedNavigation';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import { navigationRef } from '../../navigation/navigationRef';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ChainPurchaseStore, type PurchaseGroup } from './ChainPurchaseStore';
import type {
  ChainSupplier,
  CodeStrategy,
  DistributionBill,
  DistributionLine,
  SpuPrices,
} from './DistributionBill';
import { explainRefusal, leaveStockIn } from './leaveStockIn';
import { SkuChips } from './SkuChips';

/**
 * A suppItem with a suppId fixes the supplier for good. Without it the row can be pressed, and
 * confirm goes no further until one is chosen.
 */
interface Params {
  details: DistributionLine[];
  chainBillInfo: DistributionBill;
  suppItem?: ChainSupplier;
  prices: SpuPrices[];
  codeRepeatStrategy: CodeStrategy;
  isWr: boolean;
}

/** The purchase that a distribution bill becomes: by whom, on which day, from whom. */
export const ChainPurchaseScreen = observer(function ChainPurchaseScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const { details, chainBillInfo, suppItem, prices, codeRepeatStrategy, isWr } = route.params;
  // One store lives as long as the params stay the same objects. A new one starts from the bill
  // again, so staff, day and remark entered before would be gone; don't add a dependency that
  // changes with each render.
  const store = useMemo(
    () =>
      new ChainPurchaseStore(suppItem, chainBillInfo, details, prices, codeRepeatStrategy, isWr),
    [suppItem, chainBillInfo, details, prices, codeRepeatStrategy, isWr],
  );
  // A ref and not state: it changes at once, so a second tap that comes before the next render
  // already finds it set. Nothing on the page is drawn from it.
  const isSaving = useRef(false);
  // The paying page has it, and closes this one with itself.
  const hasChanges = () => store.isTouched && navigation.isFocused();
  // hasChanges is passed as a function, so it reads the store and the focus at the moment it is
  // called, not as they were at the last render.
  const leave = useUnsavedWork({ navigation, route, hasChanges });

  // The balance is read when the page opens and again after each event of moved money. It depends
  // on the store alone, because the supplier is looked up inside loadBalance: one chosen later is
  // found without subscribing anew.
  useEffect(() => {
    const loadBalance = () => {
      // Without a supplier the request would go out with the id 0.
      if (store.suppItem) store.loadScoreAndBalance();
    };
    loadBalance();
    // The returned value is the effect's cleanup, so the listener goes with the page or with a
    // replaced store.
    return onMoneyMoved(loadBalance);
  }, [store]);

  // Stores the bill without the paying page, as wholly unpaid apart from what was paid before a
  // change. Errors of the storing end here, so confirm needs no handling of its own for them.
  async function save() {
    const renewDate = () => store.setDate(shopNow());
    // Only a bill taken in before carries former, from which the store has already set its staff,
    // day and remark.
    const isChanged = Boolean(chainBillInfo.former);
    // A bill that has changed since stays on the day on which it was taken in.
    if (!isChanged && !(await isDateMeant(store, store.date, renewDate))) return;
    try {
      // The argument is awaited first, so the page is left only after a reply. By then
      // quickStorage has called end, and leaving finds no unsaved work.
      leaveStockIn(navigation, store, await store.quickStorage(), isChanged);
    } catch (error) {
      // After a failure isTouched is still as it was, so the entries stay guarded. End is handed
      // over for the case in which the bill can't be saved any more.
      explainRefusal(error, navigation, store.end);
    }
  }

  // The order matters: the supplier is checked before either way is taken, since both the balance
  // and the saved purchase need one.
  async function confirm() {
    if (!store.suppItem) {
      AppAlert.alert(t('pleaseSelProviderFirst'));
      return;
    }
    if (store.isPaidFirst) {
      const { navigate } = ownedNavigation(navigation);
      // A failed reading is reported by mentionError and doesn't stop the way to the paying page.
      // The balance then stays as last read, or undefined if it never was.
      await withLoading(() => store.readBalance()).catch(mentionError);
      // The payParams are read only after the wait, so they carry the balance just fetched. Where
      // the launch check is false, spreading false adds no key at all.
      navigate('ChainBillPayingScreen', {
        ...store.payParams,
        ...(isDuoNavigatorCapableAtLaunch && { duoBillEditorRouteKey: route.key }),
      });
      return;
    }
    if (isSaving.current) return;
    // Set before the first wait, which may be the question about the date. Otherwise a second tap
    // during it could store the purchase twice.
    isSaving.current = true;
    // Runs on each outcome, also when the date is declined or an error is thrown; without it the
    // button would stay dead after the first attempt.
    await save().finally(() => {
      isSaving.current = false;
    });
  }

  // The row key is built like the one in dealData, so no two rows share it: style A12 at 50 and at
  // 60 gives "A12_50" and "A12_60". The list's header and footer are observers themselves and
  // follow the store without the list being drawn anew. The sum is left undefined for those who
  // may not see costs.
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(store.totalNum < 0 ? 'aPurchaseReturn' : 'aPurchase')}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FlatList
          renderScrollComponent={fieldScroll}
          data={store.dealResult}
          keyExtractor={({ dresCode, price }) => `${dresCode}_${price}`}
          keyboardShouldPersistTaps="handled"
          ListHeaderComponent={<Supplier store={store} navigation={navigation} />}
          renderItem={({ item }) => <Group group={item} onPress={() => store.toggle(item)} />}
          ListFooterComponent={<Circumstances store={store} navigation={navigation} />}
        />
        <TotalBottomView
          buttonTitle={t(
            store.isPaidFirst ? (store.isReturn ? 'goPaying' : 'goPayingOut') : 'save',
          )}
          totalNum={store.totalNum}
          totalSum={seesCosts() ? store.totalMoney : undefined}
          onPress={confirm}
        />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

/**
 * Both parts get the store and not its values, so that each is drawn again just for the fields it
 * reads itself.
 */
interface PartProps extends Pick<ScreenProps, 'navigation'> {
  store: ChainPurchaseStore;
}

const Supplier = observer(function Supplier({ store, navigation }: PartProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // Whether the row is locked was settled when the store was built. A supplier chosen here doesn't
  // lock it, so the choice can be changed again.
  const { suppItem, realBalance, disableEditSupp, isWr } = store;
  // An undefined balance means not read yet and leaves the caption without a figure, while 0 is
  // shown as an amount.
  const seesBalance = PermissionSvc.hasGeneralPermission(Generals.providerBalance);

  function choose() {
    navigation.navigate('ChainSelectProviderScreen', {
      isWr,
      // The choosing page is closed first, then chooseSupplier clears the old balance and fetches
      // the new one. The pop goes through navigationRef because this page is not on top at that
      // moment.
      selectProviderHandler(supplier: ChainSupplier) {
        navigationRef.pop();
        store.chooseSupplier(supplier);
      },
    });
  }

  return (
    <TouchableOpacity
      style={styles.supplier}
      accessibilityRole="button"
      disabled={disableEditSupp}
      onPress={choose}
    >
      <View style={styles.wide}>
        <Text style={styles.name} numberOfLines={1}>
          {suppItem?.suppName || t('provider')}
        </Text>
        {suppItem && seesBalance ? (
          <Text style={styles.note}>
            {captioned(t('balance'), realBalance === undefined ? '' : moneyText(realBalance), ':')}
          </Text>
        ) : null}
      </View>
      {disableEditSupp ? null : <IconFont name="ic_arrow_10" color="#8C8C8C" size={13} />}
    </TouchableOpacity>
  );
});

/** A tap shows its colours and sizes. */
function Group({ group, onPress }: { group: PurchaseGroup; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // This is no observer: toggle puts a new object in place of the pressed group, and the new prop
  // draws the row. The price holds for all its lines, as it is part of the grouping key. Two lines
  // of 3 and 2 pieces at 50, with 150 and 100 of money, show 5 pieces and 250.
  const { dresName, dresCode, price, totalNum, totalMoney, goodsLines, select } = group;
  return (
    <TouchableOpacity
      style={styles.group}
      accessibilityRole="button"
      aria-expanded={Boolean(select)}
      onPress={onPress}
    >
      <View style={styles.line}>
        <Text style={[styles.name, styles.wide]} numberOfLines={1}>
          {dresName}
        </Text>
        <Text style={styles.value}>{piecesText(totalNum)}</Text>
      </View>
      <View style={styles.line}>
        <Text style={[styles.note, styles.wide]}>{dresCode}</Text>
        {seesCosts() ? (
          <Text style={styles.note}>{`${moneyText(price)}   ${moneyText(totalMoney)}`}</Text>
        ) : null}
      </View>
      {select ? <SkuChips lines={goodsLines} /> : null}
    </TouchableOpacity>
  );
}

/**
 * Until someone is chosen, the signed-in user's name stands in for the staff. The setters are
 * passed bare, which works only because the store is made with autoBind.
 */
const Circumstances = observer(function Circumstances({ store, navigation }: PartProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.circumstances}>
      <OperatorRow
        navigation={navigation}
        name={store.staff?.name ?? stores.userStore.user?.userName}
        isSaved={Boolean(store.chainBillInfo.former)}
        onSelect={store.setStaff}
      />
      <BusinessDayRow date={store.date} onSelect={store.setDate} />
      <RemarkView value={store.rem} onChangeText={store.setRem} />
    </View>
  );
});

/**
 * In a row, wide takes the space left over, so a long name is cut and the pieces or the arrow keep
 * their place.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    supplier: {
      height: 70,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 16,
      marginBottom: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    wide: { flex: 1, gap: 6 },
    name: text.name,
    note: text.note,
    value: text.value,
    group: {
      gap: 6,
      paddingVertical: 10,
      paddingHorizontal: 16,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    line: { flexDirection: 'row', alignItems: 'center', gap: 10 },
    circumstances: { marginVertical: 10 },
  });
}
