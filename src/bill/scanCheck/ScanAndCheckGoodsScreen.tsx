import { observer } from 'mobx-react-lite';
import { createContext, useContext, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SearchView } from '../../components/filter/SearchView';
import { TabsView } from '../../components/filter/TabsView';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { endEditing } from '../../components/form/endEditing';
import { NumberField } from '../../components/form/NumberField';
import { EmptyView } from '../../components/list/EmptyView';
import { fieldScroll } from '../../components/list/fieldScroll';
import { RefreshableList } from '../../components/list/RefreshableList';
import { StatusTag } from '../../components/list/StatusTag';
import { useReading } from '../../components/list/useReading';
import { GoodsKZImageView } from '../../components/picture/GoodsKZImageView';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { shareLink } from '../../components/picture/shareLink';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { type TextKey, t } from '../../core/texts/i18n';
import { refuseCode } from '../../devices/refuseCode';
import { scannedGoods } from '../../devices/scannedGoods';
import { useScannedCodes } from '../../devices/useScannedCodes';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import {
  BoxCheckStatus,
  type CheckedBill,
  type CheckedRow,
  ScanAndCheckGoodsStore,
} from './ScanAndCheckGoodsStore';

const STATES: { type: BoxCheckStatus; title: TextKey; status: string }[] = [
  { type: BoxCheckStatus.all, title: 'all', status: 'default' },
  { type: BoxCheckStatus.noScan, title: 'checkNoScan', status: 'default' },
  { type: BoxCheckStatus.part, title: 'checkPart', status: 'warning' },
  { type: BoxCheckStatus.normal, title: 'checkNormal', status: 'success' },
  { type: BoxCheckStatus.exceed, title: 'checkExceed', status: 'orange' },
];

export const ScanAndCheckGoodsStoreContext = createContext<{ store?: ScanAndCheckGoodsStore }>({});

/** The counts of the page around a view. */
export function useISStore(): ScanAndCheckGoodsStore {
  const { store } = useContext(ScanAndCheckGoodsStoreContext);
  if (!store) throw new Error('useISStore 不能单独使用，请用 ScanAndCheckGoodsStoreContext 包裹');
  return store;
}

/** Counts what has come, piece by piece, before it is taken in. */
export const ScanAndCheckGoodsScreen = observer(function ScanAndCheckGoodsScreen(
  props: ScreenProps<{ billInfo: CheckedBill }>,
) {
  const [store] = useState(() => new ScanAndCheckGoodsStore(props.route.params.billInfo));
  return (
    <ScanAndCheckGoodsStoreContext.Provider value={{ store }}>
      <ScanAndCheckGoods {...props} />
    </ScanAndCheckGoodsStoreContext.Provider>
  );
});

const specsOf = ({ dresCode, vxCaption = {} }: CheckedRow) =>
  [dresCode, vxCaption.colorId, vxCaption.sizeId].filter(Boolean).join(' ');

/** Asks, and names the goods that are missing or too many. */
function agreesToDifference({
  totalInspection: counted,
  totalStock: all,
  takesCounts,
  differences,
}: ScanAndCheckGoodsStore) {
  const question = t(takesCounts ? 'countIsTaken' : 'countDiffers', { counted, all });
  const goods = differences.map(({ row, more }) => `${specsOf(row)} ${more > 0 ? '+' : ''}${more}`);
  return asyncConfirmAlert({ message: [question, ...goods].join('\n'), showCancelBtn: true });
}

async function find(store: ScanAndCheckGoodsStore, code: string) {
  const row = store.countCode(code);
  if (row) return row;
  // Some labels leave out the last characters, and some bills the barcodes.
  const goods = await scannedGoods.find(code);
  return goods ? store.countGoods(goods) : false;
}

const ScanAndCheckGoods = observer(function ScanAndCheckGoods({
  navigation,
  route,
}: ScreenProps<{ billInfo: CheckedBill }>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const store = useISStore();
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => store.hasChanges,
    draft: store.draft,
  });

  const reading = useRef<Promise<unknown>>(undefined);
  const { unread } = useReading(() => {
    const counts = store.loadData();
    reading.current = counts.catch(() => undefined);
    return counts;
  });

  useScannedCodes(async (code) => {
    try {
      // Who scans at once is counted once the goods are there.
      await reading.current;
      if (await find(store, code)) return;
      refuseCode(t('notOnThisBill', { code }));
    } catch (error) {
      showError(error);
    }
  });

  async function save() {
    endEditing();
    const { status, msg } = await withLoading(() => store.saveVerifyGoods());
    if (msg) showError(new Error(msg));
    return status;
  }

  async function saveAndSay() {
    if (await save()) Toast.show(t('saveSuccess'));
  }

  async function exportCounts() {
    try {
      if (store.hasChanges && !(await save())) return;
      const url = await withLoading(() => store.exportVerifyGoods());
      await shareLink({ title: store.billInfo.billNo, url });
    } catch (error) {
      showError(error);
    }
  }

  async function receive() {
    try {
      if (!store.hasChanges) await withLoading(() => store.loadData());
      else if (!(await save())) return;
      const { differs, takesCounts } = store;
      if (differs && !(await agreesToDifference(store))) return;
      navigation.goBack();
      await store.billInfo.propFn?.(differs, differs && takesCounts);
    } catch (error) {
      showError(error);
    }
  }

  const { selectType, dataSource } = store;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('scanAndCheckGoods')}
        onLeftClickHandler={leave}
        navigationRightItems={[t('export')]}
        onRightItemsClickHandler={exportCounts}
      />
      <DuoContentSafeAreaView>
        <View key={store.searchToken ? 'searched' : 'all'} style={styles.search}>
          <SearchView
            defaultValue={store.searchToken}
            onTextChange={(text) => store.setSearchToken(text.trim())}
          />
        </View>
        <TabsView
          items={STATES.map(({ type, title }) => ({ key: type, item: { title: t(title) } }))}
          activeItemIndex={STATES.findIndex(({ type }) => type === selectType)}
          onTabItemClick={(_index, { key }) => store.setSelectTypeWithSearchToken(key)}
        />
        {/* Who scans without a line goes on: it counts along with the rest once that is here. */}
        {unread && !store.isLoaded && !store.hasChanges ? (
          unread
        ) : (
          <RefreshableList
            renderScrollComponent={fieldScroll}
            headFreshEnable={false}
            data={dataSource}
            keyExtractor={({ key }) => key}
            keyboardShouldPersistTaps="handled"
            ListEmptyComponent={<EmptyView />}
            renderItem={({ item }) => <ScanAndCheckGoodsItem row={item} />}
          />
        )}
        <View style={styles.foot}>
          <Text style={styles.sum}>
            {t('checkedOf', { counted: store.totalInspection, all: store.totalStock })}
          </Text>
          <ConfirmButton
            style={styles.button}
            isOutlined={Boolean(store.billInfo.propFn)}
            text={t('save')}
            onPress={saveAndSay}
          />
          {store.billInfo.propFn ? (
            <ConfirmButton style={styles.button} text={t('receiveTransfer')} onPress={receive} />
          ) : null}
        </View>
      </DuoContentSafeAreaView>
    </Page>
  );
});

const ScanAndCheckGoodsItem = observer(function ScanAndCheckGoodsItem({
  row,
}: {
  row: CheckedRow;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const store = useISStore();
  const { title, status } = STATES.find(({ type }) => type === store.statusOf(row)) ?? STATES[0];
  const { dresName, docId, shopSpuFlag, num } = row;
  const specs = specsOf(row);
  return (
    <View style={styles.row}>
      <GoodsKZImageView
        name={dresName}
        style={styles.picture}
        source={getUrlFromAllByHeight.docURLWithWH(String(docId ?? '').split(',')[0], 100, 100)}
        shopSpuFlag={shopSpuFlag}
      />
      <View style={styles.texts}>
        <Text style={styles.name} numberOfLines={1}>
          {dresName}
        </Text>
        <Text style={styles.note}>{specs}</Text>
        <Text style={styles.note}>{row.barcode}</Text>
      </View>
      <View style={styles.figures}>
        <StatusTag text={t(title)} status={status} />
        <View style={styles.count}>
          <NumberField
            title={`${dresName} ${specs}`}
            value={store.numOf(row.key)}
            onlyInteger
            emptyToZero
            style={styles.field}
            onChange={(value) => store.changeScanNum(String(value), row)}
          />
          <Text style={styles.note}>{`/ ${num}`}</Text>
        </View>
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    search: { backgroundColor: colors.qk_secondaryBackgroundColor },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      paddingVertical: 10,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 50, height: 50, borderRadius: 6 },
    texts: { flex: 1, gap: 3 },
    name: text.value,
    note: text.note,
    figures: { alignItems: 'flex-end', gap: 8 },
    count: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    field: { width: 64, textAlign: 'center' },
    foot: {
      minHeight: 60,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 10,
      paddingHorizontal: 16,
      paddingVertical: 8,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sum: { ...text.body, flex: 1 },
    button: { minWidth: 96, height: 42, paddingHorizontal: 14 },
  });
}
