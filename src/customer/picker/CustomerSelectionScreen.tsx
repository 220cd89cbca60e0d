import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { stopping } from '../../bill/refund/withConsent';
import { SearchView } from '../../components/filter/SearchView';
import { clickThrottle } from '../../components/form/clickThrottle';
import { Touchable } from '../../components/form/Touchable';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { PagedList } from '../../components/list/PagedList';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { type SwipeAction, SwipeRow } from '../../components/list/SwipeRow';
import { PersonRow } from '../../components/picker/PersonRow';
import { AppAlert } from '../../components/popup/AppAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { userAlert } from '../../components/popup/userAlert';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { useScannedCodes } from '../../devices/useScannedCodes';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { CustomerApiSvc } from '../CustomerApiSvc';
import { CustomerItem } from '../CustomerItem';
import {
  isDuoProfileSelectionCallback,
  isDuoProfileSelectionRejected,
  rejectDuoProfileSelection,
} from '../duoProfileSelection';
import { PartyPageMode } from '../PartyPageMode';
import { TargetType } from '../TargetType';
import { CustomerSelectionStore } from './CustomerSelectionStore';

interface Params {
  /** "customer", otherwise suppliers; only "provider" remembers who was chosen. */
  type: string;
  /** Gets nobody when the user chose the first row. */
  itemSelectedHandler?: (item?: CustomerItem) => unknown;
  /** Gets what is scanned here, and tells whether somebody was chosen by his card. */
  readCode?: (code: string) => Promise<boolean>;
  /** Asks before a membership card is bound to the choice. */
  isBindVipCard?: boolean;
  /** Marks suppliers who are shops of this system. */
  isBindFlag?: boolean;
  hideAdd?: boolean;
  /** Somebody must be chosen. */
  emptyHidden?: boolean;
  /** What the first row says where nobody stands for everybody. */
  nobodyTitle?: string;
}

const PRESS_MS = 1000;
const nobody = new CustomerItem();

/** Lets the user choose a customer or supplier, or nobody. */
const CustomerSelectionScreen = observer(function CustomerSelectionScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { params } = route;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new CustomerSelectionStore(params.type));
  const { isCustomer, filterText } = store;
  const addCount = useRef(0);

  useEffect(() => {
    const load = () => store.reloadShown().catch(showError);
    const event = store.isCustomer ? EventTypes.SYNC_CUSTOMER : EventTypes.SYNC_PROVIDER;
    EventBus.on(event, load);
    store.syncTables().then((hasChanged) => {
      if (hasChanged) load();
    });
    store.getSearchHistory();
    return () => EventBus.off(event, load);
  }, [store]);

  const { readCode } = params;
  useScannedCodes(
    readCode &&
      (async (code) => {
        if ((await readCode(code)) && navigation.isFocused()) navigation.goBack();
      }),
  );

  function finish(item: CustomerItem) {
    const result = params.itemSelectedHandler?.(item.id ? item : undefined);
    if (!isDuoProfileSelectionRejected(result)) navigation.goBack();
    return result;
  }

  function choose(item: CustomerItem) {
    store.setLastSearchSuppId(item.id).catch(() => undefined);
    if (!params.isBindVipCard) {
      finish(item);
      return;
    }
    AppAlert.alert(t('reminder'), t('confirmBind') + item.name, [
      { text: t('cancel') },
      { text: t('bind'), onPress: () => finish(item) },
    ]);
  }

  // Of two quick taps on two rows only the first counts.
  const chooseOnce = useRef(choose);
  chooseOnce.current = choose;
  const itemPress = useMemo(
    () => clickThrottle((item: CustomerItem) => chooseOnce.current(item), PRESS_MS),
    [],
  );

  const newAddCompletedHander = (item: CustomerItem) => params.itemSelectedHandler && finish(item);

  function addHandler() {
    const { itemSelectedHandler } = params;
    let addCompletedHandler = newAddCompletedHander;
    if (itemSelectedHandler && isDuoProfileSelectionCallback(itemSelectedHandler)) {
      addCount.current += 1;
      const count = addCount.current;
      addCompletedHandler = (item) =>
        count === addCount.current ? newAddCompletedHander(item) : rejectDuoProfileSelection();
    }
    if (isCustomer && stores.commonStore.userParams.rofa_new_cust_front === '1') {
      navigation.navigate('CustomerEditV2Screen', { addCompletedHandler, sought: filterText });
      return;
    }
    navigation.navigate('CustomerDetailScreen', {
      targetType: isCustomer ? TargetType.customer : TargetType.supplier,
      dwxxSubType: PartyPageMode.add,
      addCompletedHandler,
      sought: filterText,
    });
  }

  async function onEdit({ id }: CustomerItem) {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.provider.update)) return;
    Toast.loading();
    try {
      if (!(await stores.partyLists.supplier.fetch(id))) throw new Error(t('supplierNotFound'));
      navigation.navigate('CustomerDetailScreen', {
        dwxxId: id,
        targetType: TargetType.supplier,
        dwxxSubType: PartyPageMode.edit,
      });
    } catch (error) {
      showError(error);
    } finally {
      Toast.dismiss();
    }
  }

  async function onStop({ id, name }: CustomerItem) {
    if (!PermissionSvc.hasPermissionAndShowMessage(Features.provider.update)) return;
    try {
      await userAlert({
        message: t('confirmStopSupplier', { name }),
        confirmBtnTxt: t('stopUsing'),
      });
      await stopping(CustomerApiSvc.disableSupplier)({ id });
      await DbSyncSvc.execTask('sc_org_supp', true);
      await store.reloadShown();
    } catch (error) {
      showError(error);
    }
  }

  const canAdd =
    !params.hideAdd &&
    PermissionSvc.hasPermission(isCustomer ? Features.customer.add : Features.provider.add);
  const hidesPhones = isCustomer && !PermissionSvc.hasPermission(Features.customer.checkPhone);

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t(isCustomer ? 'customer' : 'provider')}
        navigationRightItem={canAdd && t('add')}
        onRightClickHandler={addHandler}
        enableBackToHome="ask"
      />
      {params.type === 'provider' && (
        <UseGuideView
          title={t('swipeLeftToEdit')}
          storageKey="swipe-left-to-edit-and-stop-customer"
          rowCount={store.dataSource.length}
        />
      )}
      <SearchView
        hint={t('customerSearchHint')}
        historyKey={`CustomerSelection${params.type}`}
        onTextChange={(text) => store.setFilterText(text).catch(showError)}
      />
      {store.suppHistoryList.length > 0 && (
        <SupplierHistory suppliers={store.suppHistoryList} onSelect={itemPress} />
      )}
      <View style={styles.list}>
        <PagedList
          store={store}
          extraData={filterText}
          estimatedItemSize={60}
          ListHeaderComponent={
            params.emptyHidden ? null : (
              <>
                <TouchableOpacity
                  style={styles.nobody}
                  accessibilityRole="button"
                  onPress={() => itemPress(nobody)}
                >
                  <Text style={styles.nobodyText}>
                    {params.nobodyTitle ?? t(isCustomer ? 'noCustomer' : 'noProvider')}
                  </Text>
                </TouchableOpacity>
                <SeparatorLine />
              </>
            )
          }
          footerNoMoreDataText=""
          {...(!filterText && {
            emptyText: t(isCustomer ? 'noCustomersYet' : 'noSuppliersYet'),
            emptyOffer: canAdd ? { title: t('add'), onPress: addHandler } : undefined,
          })}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => (
            <PartyRow
              item={item}
              store={store}
              hidesPhone={hidesPhones}
              isBoundShown={params.type === 'provider' && params.isBindFlag}
              onPress={itemPress}
              onEdit={onEdit}
              onStop={onStop}
            />
          )}
        />
      </View>
    </Page>
  );
});

export default CustomerSelectionScreen;

interface RowProps {
  item: CustomerItem;
  store: CustomerSelectionStore;
  hidesPhone: boolean;
  isBoundShown?: boolean;
  onPress: (item: CustomerItem) => void;
  onEdit: (item: CustomerItem) => void;
  onStop: (item: CustomerItem) => void;
}

const PartyRow = observer(function PartyRow(props: RowProps) {
  const { item, store, hidesPhone, isBoundShown, onPress } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const actions: SwipeAction[] = [
    { text: t('edit'), isSafe: true, onPress: () => props.onEdit(item) },
    {
      text: t('stopUsing'),
      onPress: () => props.onStop(item),
    },
  ];
  const phone = hidesPhone && item.mobile ? HIDDEN : item.mobile;
  const isBound = isBoundShown && item.isBound;
  const { debt, credit } = item;
  const money = (
    <View style={styles.money}>
      {debt ? <Text style={styles.debt}>{`${t('customerOwes')} ${moneyText(debt)}`}</Text> : null}
      {credit ? <Text style={styles.bound}>{`${t('balance')} ${moneyText(credit)}`}</Text> : null}
    </View>
  );
  return (
    <SwipeRow disabled={store.isCustomer} rightActions={actions}>
      <PersonRow
        name={store.displayName(item)}
        description={isBound ? undefined : phone}
        keyword={store.filterText}
        tag={isBound ? <Text style={styles.bound}>{t('bound')}</Text> : money}
        onPress={() => onPress(item)}
      />
    </SwipeRow>
  );
});

interface HistoryProps {
  suppliers: CustomerItem[];
  onSelect: (item: CustomerItem) => void;
}

function SupplierHistory({ suppliers, onSelect }: HistoryProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.history}>
      <Text style={styles.historyTitle}>{t('selectionHistory')}</Text>
      {suppliers.map((supplier) => (
        <Touchable
          key={supplier.id}
          hitSlop={7}
          style={styles.chip}
          accessibilityRole="button"
          onPress={() => onSelect(supplier)}
        >
          <Text style={styles.chipText} numberOfLines={1}>
            {supplier.name}
          </Text>
        </Touchable>
      ))}
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const tag = {
    paddingHorizontal: 6,
    paddingVertical: 2,
    borderRadius: 4,
    overflow: 'hidden' as const,
    fontSize: ScreenScale.fontSize(11),
  };
  return StyleSheet.create({
    list: { flex: 1 },
    nobody: {
      height: 48,
      paddingHorizontal: 16,
      justifyContent: 'center',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    nobodyText: { ...text.name, color: colors.qk_primaryColor },
    bound: {
      ...tag,
      color: colors.qk_blueColor,
      backgroundColor: colors.qk_blueBackgroundColor,
    },
    money: { flexDirection: 'row', gap: 4 },
    debt: { ...tag, color: colors.qk_redColor, backgroundColor: `${colors.qk_redColor}22` },
    history: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 16,
      paddingBottom: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    historyTitle: text.note,
    chip: {
      maxWidth: 160,
      height: 30,
      paddingHorizontal: 12,
      borderRadius: 15,
      justifyContent: 'center',
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    chipText: { ...text.note, color: colors.qk_primaryInfoColor },
  });
}
