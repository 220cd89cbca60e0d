import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { EmptyView } from '../../components/list/EmptyView';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { counted, spaced } from '../../core/texts/punctuation';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { LogisShippingStore, type ShippedBill } from './LogisShippingStore';
import {
  type ExpressProvider,
  LogisticsApi,
  type ReceiverAddress,
  type ShippableBill,
} from './LogisticsApi';
import { orderParcels } from './orderParcels';

interface Params {
  selected: ShippableBill[];
  /** The bills that have a parcel now. */
  onDone?: (billIds: number[]) => void;
}

const ADDRESSES = 'CustomerAddressBookScreen';

export const buildLogisShippingKeyboardAwareScrollProps = () =>
  ({
    keyboardShouldPersistTaps: 'handled',
    bottomOffset: KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET,
  }) as const;

const addressText = ({ province, city, district, detailAddress }: ReceiverAddress) =>
  [province, city, district, detailAddress]
    .filter(Boolean)
    .reduce<string>((text, part) => (text ? spaced(text, part) : (part ?? '')), '');

const choose = (title: string, options: string[]) =>
  new Promise<number>((resolve) => {
    ActionSheet.showActionSheetWithOptions({ title, options }, resolve, () => resolve(-1));
  });

/** Says for each customer where his goods go, who brings them and how heavy they are; then they go. */
export const LogisShippingConfirmScreen = observer(function LogisShippingConfirmScreen({
  navigation,
  route,
}: ScreenProps<Params>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const { selected, onDone } = route.params;
  const [store] = useState(() => new LogisShippingStore(selected));
  const [isShipping, setShipping] = useState(false);
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => isShipping,
    ask: () => asyncConfirmAlert({ message: t('leaveWhileShipping'), showCancelBtn: true }),
  });

  // A customer's usual address needs no choice; any may just have been written down or corrected.
  useEffect(() => {
    const load = () => {
      for (const dwid of new Set(store.selected.map((bill) => bill.dwid))) {
        LogisticsApi.fetchReceiverAddressList(dwid)
          .then(({ data }) => store.renewReceivers(dwid, data.rows ?? []))
          .catch(() => undefined);
      }
    };
    load();
    return navigation.addListener('focus', load);
  }, [navigation, store]);

  async function ship() {
    if (isShipping) return;
    await endEditing();
    setShipping(true);
    const isOpen = () => navigation.getState().routes.some(({ key }) => key === route.key);
    try {
      await orderParcels({
        store,
        isOpen,
        openShop: () =>
          navigation.navigate('ShopDetailScreen', { shopId: stores.commonStore.shopId }),
        onDone: (billIds) => onDone?.(billIds),
        leave: () => {
          setShipping(false);
          if (navigation.isFocused()) setTimeout(() => navigation.goBack());
        },
      });
    } catch (error) {
      showError(error);
    } finally {
      setShipping(false);
    }
  }

  const customers = [...new Set(store.selected.map(({ dwid }) => dwid))];
  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('expressShipping')}
        statusBarStyle="dark-content"
        onLeftClickHandler={leave}
      />
      <KeyboardAwareScrollView
        {...buildLogisShippingKeyboardAwareScrollProps()}
        style={styles.fill}
      >
        {customers.map((dwid) => (
          <CustomerCard key={dwid} store={store} dwid={dwid} navigation={navigation} />
        ))}
        {customers.length ? null : <EmptyView desc={t('parcelsAllOrdered')} />}
      </KeyboardAwareScrollView>
      {store.printProgress && isShipping ? (
        <Text style={styles.progress}>{t('waybillsPrinting', store.printProgress)}</Text>
      ) : null}
      <View style={[styles.bar, { paddingBottom: 10 + bottom }]}>
        {store.missing && customers.length ? (
          <Text style={styles.progress}>{t(store.missing)}</Text>
        ) : null}
        <ConfirmButton
          style={store.missing || isShipping ? styles.dimmed : undefined}
          text={t('shipAndPrint') + counted(store.selected.length)}
          disabled={isShipping || !customers.length}
          onPress={ship}
        />
      </View>
      <CustomKeyboardToolbar />
    </DuoContentSafeAreaView>
  );
});

interface CardProps extends Pick<ScreenProps, 'navigation'> {
  store: LogisShippingStore;
  dwid: number;
}

/** The bills of a customer go in one parcel, unless somebody wants it otherwise. */
const CustomerCard = observer(function CustomerCard({ store, dwid, navigation }: CardProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const isByBill = store.isDivided(dwid);
  const bills = store.selected.filter((bill) => bill.dwid === dwid);
  const [first] = bills;
  if (!first) return null;

  return (
    <View style={styles.card}>
      <Text style={styles.name}>{`${first.dwname} (${bills.length})`}</Text>
      {bills.length > 1 ? (
        <FormSwitchCell
          title={t('parcelForEachBill')}
          value={isByBill}
          onValueChange={(isOn) => (isOn ? store.divide(dwid) : store.unite(dwid))}
        />
      ) : null}
      {(isByBill ? bills : [first]).map((bill) => (
        <View key={bill.billid}>
          {isByBill ? <Text style={styles.note}>{bill.billNo}</Text> : null}
          <Parcel
            bill={bill}
            navigation={navigation}
            onChange={(field, value) =>
              isByBill
                ? store.setItemField(bill.billid, field, value)
                : store.setByComp(dwid, field, value)
            }
          />
        </View>
      ))}
    </View>
  );
});

interface ParcelProps extends Pick<ScreenProps, 'navigation'> {
  bill: ShippedBill;
  onChange: <Field extends 'receiver' | 'provider' | 'weight'>(
    field: Field,
    value: ShippedBill[Field],
  ) => void;
}

function Parcel({ bill, navigation, onChange }: ParcelProps) {
  const { receiver, provider, weight = '' } = bill;

  async function chooseReceiver() {
    try {
      const { data } = await withLoading(() => LogisticsApi.fetchReceiverAddressList(bill.dwid));
      const { rows = [] } = data;
      const options = [
        ...rows.map((one) => `${one.contactName} ${one.contactPhone} ${addressText(one)}`),
        t('customerAddresses'),
      ];
      const index = rows.length ? await choose(t('receiverAddress'), options) : 0;
      if (rows[index]) onChange('receiver', rows[index]);
      else if (index >= 0) {
        navigation.navigate(ADDRESSES, {
          compId: bill.dwid,
          onChoose: (address: ReceiverAddress) => onChange('receiver', address),
        });
      }
    } catch (error) {
      showError(error);
    }
  }

  async function chooseProvider() {
    try {
      const { data } = await withLoading(() => LogisticsApi.getMyListForHost({}));
      const rows: ExpressProvider[] = data.rows ?? [];
      const index = await choose(
        t('chooseExpress'),
        rows.map(({ name }) => name),
      );
      if (rows[index]) onChange('provider', { id: rows[index].id, name: rows[index].name });
    } catch (error) {
      showError(error);
    }
  }

  const isDefault = Number(receiver?.isDefault) === 1;
  const person = receiver && [receiver.contactName, receiver.contactPhone].join(' ');
  return (
    <View>
      <FormEditorCell
        title={t('receiverAddress')}
        value={person && (isDefault ? `${person} (${t('defaultAddress')})` : person)}
        placeholder={t('chooseAddress')}
        onPress={chooseReceiver}
        showSeparator
      />
      {receiver ? <AddressLine text={addressText(receiver)} /> : null}
      <FormEditorCell
        title={t('expressProvider')}
        value={provider?.name}
        placeholder={t('chooseExpress')}
        onPress={chooseProvider}
        showSeparator
      />
      <FormEditorCell
        title={t('parcelWeight') + counted('kg')}
        value={weight}
        placeholder={t('pleaseInput')}
        type="num"
        clearShouldCheckVal
        // The button below follows every key.
        onValueChangeCheck={(text) => {
          onChange('weight', text);
          return null;
        }}
      />
    </View>
  );
}

function AddressLine({ text }: { text: string }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return <Text style={styles.address}>{text}</Text>;
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    fill: { flex: 1 },
    card: { marginTop: 10, backgroundColor: colors.qk_secondaryBackgroundColor },
    name: { ...text.heading, paddingHorizontal: 20, paddingVertical: 12 },
    note: { ...text.note, paddingHorizontal: 20, paddingTop: 10 },
    address: { ...text.note, paddingHorizontal: 20, paddingVertical: 8, textAlign: 'right' },
    progress: { ...text.note, padding: 8, textAlign: 'center' },
    bar: {
      paddingTop: 10,
      paddingHorizontal: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    dimmed: { opacity: 0.5 },
  });
}
