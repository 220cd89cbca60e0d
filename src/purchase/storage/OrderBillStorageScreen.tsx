import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { BillCopyAsOptions } from '../../bill/copyAs/BillCopyAsOptions';
import { copyBillAs } from '../../bill/copyAs/copyBillAs';
import { TotalBottomView } from '../../bill/footer/TotalBottomView';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { askAboutEntry } from '../../components/form/endEditing';
import { NumberField } from '../../components/form/NumberField';
import { Stepper } from '../../components/form/Stepper';
import { EmptyView } from '../../components/list/EmptyView';
import { fieldScroll } from '../../components/list/fieldScroll';
import { List } from '../../components/list/List';
import { KZImageView } from '../../components/picture/KZImageView';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { minus, plus } from '../../core/numbers/DecimalMath';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { variantText } from '../../core/texts/variantText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import { frontNavigation } from '../../navigation/frontNavigation';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { OrderRecord } from '../../orders/delivery/OrderDetailsStore';
import { OrderBillStorageStore, type StorageLine } from './OrderBillStorageStore';
import { OrderPricesNote } from './OrderPricesNote';

/** Says line by line what has come of an order, and stores it at once. */
export const OrderBillStorageScreen = observer(function OrderBillStorageScreen(
  props: ScreenProps<{ order: OrderRecord }>,
) {
  const { navigation, route } = props;
  const [store] = useState(() => new OrderBillStorageStore(route.params.order));
  const isBusy = useRef(false);
  const isDone = useRef(false);
  const hasChanges = () => store.canStorage && !isDone.current;
  const leave = useUnsavedWork({ navigation, route, hasChanges });

  async function commit() {
    if (isBusy.current) return;
    isBusy.current = true;
    try {
      if (!store.canStorage) {
        AppAlert.alert(t('enterStorageNum'));
        return;
      }
      const numberOfStorage = await store.commitOrderStorage();
      isDone.current = true;
      const { surplusBill } = store;
      navigation.replace('PutStorageCompeleteScreen', { numberOfStorage });
      if (surplusBill) {
        const { PURCHASE_BILL } = BillCopyAsOptions;
        await copyBillAs(PURCHASE_BILL, surplusBill, frontNavigation, { keepsParty: true });
      }
    } catch (error) {
      showError(error);
    } finally {
      isBusy.current = false;
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('orderStorage')}
        statusBarStyle="dark-content"
        navigationRightItem={t(store.isAllStorage && store.canStorage ? 'clear' : 'storeAll')}
        onRightClickHandler={() => store.storageAll()}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <List
          renderScrollComponent={fieldScroll}
          data={store.orderStorageInfo}
          keyExtractor={({ key }: StorageLine) => String(key)}
          ListEmptyComponent={() => <EmptyView desc={t('noGoodsToStore')} />}
          renderItem={({ item }: { item: StorageLine }) => <LineRow line={item} store={store} />}
        />
        <OrderPricesNote order={store.order} />
        <TotalBottomView
          buttonTitle={t('confirmStorage')}
          totalNum={store.totalStorageNum}
          onPress={commit}
        />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

const LineRow = observer(function LineRow(props: {
  line: StorageLine;
  store: OrderBillStorageStore;
}) {
  const { line, store } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { key, title, dresCode, color, size, image, price, unStorageNum, storageNum } = line;
  const name = variantText(color, size, dresCode);

  async function change(num: number) {
    store.editStorageNum(key, num);
    const more = minus(num, unStorageNum);
    if (more <= 0) return;
    if (!PermissionSvc.hasPermission(Features.purchase.add)) {
      throw new Error(t('exceededMaximumNumOfWarehousing'));
    }
    const message = t('moreThanOrdered', { open: unStorageNum, more });
    const ask = () => asyncConfirmAlert({ message, showCancelBtn: true });
    if (await askAboutEntry(ask)) store.noteSurplus(key, more);
  }

  return (
    <View style={styles.row}>
      <KZImageView
        name={name}
        style={styles.picture}
        source={image}
        userInteractionEnabled={false}
      />
      <View style={styles.main}>
        <Text style={styles.name} numberOfLines={1}>
          {title}
        </Text>
        <Text style={styles.note} numberOfLines={1}>
          {name}
        </Text>
        <Text style={styles.note}>{`${price} · ${t('notInStockNum')} ${unStorageNum}`}</Text>
      </View>
      <NumberField
        title={name}
        value={storageNum}
        emptyToZero
        style={styles.field}
        onChange={change}
      />
      <Stepper
        title={name}
        num={storageNum}
        maxNum={unStorageNum}
        onValueChange={(step) => store.editStorageNum(key, plus(storageNum, step))}
      />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 76,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 12,
      paddingVertical: 8,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 50, height: 50, borderRadius: 6 },
    main: { flex: 1, gap: 3 },
    name: text.value,
    note: text.note,
    field: { width: 48 },
  });
}
