import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { SearchBar } from '../../components/filter/SearchBar';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { List } from '../../components/list/List';
import { SwipeRow } from '../../components/list/SwipeRow';
import { useReading } from '../../components/list/useReading';
import { showError } from '../../components/popup/showError';
import { userAlert } from '../../components/popup/userAlert';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { seenCustomer } from '../../core/rights/seenCustomer';
import { seesCosts } from '../../core/rights/seesCosts';
import { stores } from '../../core/stores';
import { HIDDEN } from '../../core/texts/hidden';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { piecesText } from '../../core/texts/piecesText';
import { DbSyncSvc } from '../../db/DbSyncSvc';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { useWhenBack } from '../../navigation/useWhenBack';
import { BillType } from '../BillType';
import { billKind } from '../billKinds';
import { BillPendingStore } from './BillPendingStore';
import { type PendingBill, PendingBillSvc } from './PendingBillSvc';

interface Params {
  /** `BillType.SALE` or `BillType.PURCHASE`. */
  billType: BillType;
  custId?: number;
}

const GOODS_TABLES = ['dres_style', 'dres_style_detail', 'sc_dict'];

function historyOf(billType: BillType) {
  const { historyStore } = billKind(billType);
  return historyStore && stores[historyStore];
}

/** The bills that were put aside. A tap takes one up again. */
export const BillPendingScreen = observer(function BillPendingScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { billType, custId } = route.params;
  const isSale = billType === BillType.SALE;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new BillPendingStore(billType, custId));
  const { read, list } = useReading(async () => {
    const num = await store.loadPendingBill();
    // Whoever takes a bill up needs its goods on the device.
    DbSyncSvc.execTasks(GOODS_TABLES, num > 0).catch(() => undefined);
  });
  // A bill that was taken up may be paid or put aside anew by then.
  useWhenBack(read);

  useEffect(() => {
    const history = historyOf(billType);
    if (history) history.pendingStore = store;
    return () => {
      if (history?.pendingStore === store) history.pendingStore = undefined;
    };
  }, [store, billType]);

  async function takeUp({ id }: PendingBill) {
    try {
      const readAnew = () => PendingBillSvc.load(id);
      const data = await withLoading(readAnew);
      const { editorRoute } = billKind(billType);
      if (editorRoute) navigation.navigate(editorRoute, { type: 'pending', data, readAnew });
    } catch (error) {
      showError(error);
    }
  }

  async function remove(bill: PendingBill) {
    try {
      await userAlert({ message: t('deletePendingBill', { billNo: bill.billNo }) });
      await withLoading(() => store.remove(bill));
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('suspendedList')}
        statusBarStyle="dark-content"
      />
      <UseGuideView
        title={t('swipe_left_del_', { val: t('单据').toLowerCase() })}
        storageKey="BillPendingScreen"
        rowCount={store.showDataSource.length}
      />
      <View style={styles.gap} />
      <SearchBar
        hint={t(isSale ? 'searchByCustName' : 'searchBySupp')}
        value={store.searchToken}
        onChangeText={(text) => store.setSearchToken(text)}
        onSubmitSearch={read}
      />
      <View style={styles.list}>
        <List
          data={store.showDataSource}
          keyExtractor={({ id }: PendingBill) => String(id)}
          {...list}
          renderItem={({ item }: { item: PendingBill }) => (
            <PendingRow
              bill={item}
              isSale={isSale}
              onPress={() => takeUp(item)}
              onDelete={() => remove(item)}
            />
          )}
        />
      </View>
    </Page>
  );
});

interface RowProps {
  bill: PendingBill;
  isSale: boolean;
  onPress: () => void;
  onDelete: () => void;
}

const PendingRow = observer(function PendingRow(props: RowProps) {
  const { bill, isSale, onPress, onDelete } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billNo, createdDate, totalNum, totalMoney, rem, vxCaption } = bill;
  const party = isSale
    ? seenCustomer(vxCaption?.compId) || t('withoutCustomer')
    : vxCaption?.compId || t('withoutProvider');
  // Several clerks may share a login.
  const seller = vxCaption?.ownerIds || vxCaption?.ownerId;
  const isVeiled = totalMoney === undefined || !(isSale || seesCosts());
  const remove = { text: t('delete'), onPress: onDelete };
  return (
    <SwipeRow rightActions={[remove]}>
      <TouchableOpacity style={styles.row} accessibilityRole="button" onPress={onPress}>
        <View style={styles.main}>
          <Text style={styles.name} numberOfLines={1}>
            {party}
          </Text>
          <Text style={styles.text} numberOfLines={1}>
            {[billNo, DateUtl.dateTimeText(createdDate), seller].filter(Boolean).join(' · ')}
          </Text>
          {rem ? (
            <Text style={styles.text} numberOfLines={1}>
              {rem}
            </Text>
          ) : null}
        </View>
        <View style={styles.sums}>
          <Text style={styles.money}>{isVeiled ? HIDDEN : moneyText(Number(totalMoney))}</Text>
          <Text style={styles.text}>{piecesText(totalNum)}</Text>
        </View>
      </TouchableOpacity>
    </SwipeRow>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    gap: { height: 10 },
    list: { flex: 1 },
    row: {
      minHeight: 68,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    main: { flex: 1, gap: 4 },
    name: text.heading,
    text: text.note,
    sums: { alignItems: 'flex-end', gap: 4 },
    money: text.heading,
  });
}
