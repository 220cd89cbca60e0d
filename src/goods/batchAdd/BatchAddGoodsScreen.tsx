import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { AppState, FlatList, StyleSheet, Text, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { fieldScroll } from '../../components/list/fieldScroll';
import { BillFooterBar } from '../../components/picker/BillFooterBar';
import { AppAlert } from '../../components/popup/AppAlert';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { EventBus } from '../../core/events/EventBus';
import { EventTypes } from '../../core/events/EventTypes';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ShopsWithoutGoodsDialog } from '../editor/ShopsWithoutGoodsDialog';
import { BatchAddConflictBar } from './BatchAddConflictBar';
import { BatchAddGoodsStore, type BatchRow } from './BatchAddGoodsStore';
import { GoodsHeaderCell } from './GoodsHeaderCell';
import { GoodsSpecCell } from './GoodsSpecCell';
import { PropCommonHeader } from './PropCommonHeader';

type Shops = Awaited<ReturnType<BatchAddGoodsStore['asyncToOtherShopConfirm']>>;

const agreesToShare = (shopList: Shops) =>
  new Promise<boolean>((resolve) => {
    ShopsWithoutGoodsDialog.show(
      { shopList },
      () => resolve(false),
      () => resolve(true),
    );
  });

function tellArrived() {
  EventBus.emit(EventTypes.REFRESH_GOODS_LIST);
  AppAlert.alert(t('hint'), t('batchAddedBefore'));
}

const keyOf = ({ type, item }: BatchRow) =>
  typeof item === 'string'
    ? `${type} ${item}`
    : [item.uniqueId, item.spec1.codeValue, item.spec2.codeValue].join(' ');

/** Several new goods in one list, which are made by one save. */
export const BatchAddGoodsScreen = observer(function BatchAddGoodsScreen({
  navigation,
  route,
}: ScreenProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new BatchAddGoodsStore());
  const list = useRef<FlatList<BatchRow>>(null);
  const [lack, setLack] = useState<ReturnType<BatchAddGoodsStore['requireCheck']>>();
  // What was entered is kept; a picture that isn't stored yet would be lost.
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.isUploading });

  // The list may have been a narrowed one until now.
  useEffect(() => {
    if (lack) list.current?.scrollToIndex({ index: lack.index, viewPosition: 0 });
  }, [lack]);

  useEffect(() => {
    let isOpen = true;
    async function begin() {
      await store.loadLocalConfig();
      const message = t('batchDraftFound');
      const answers = { confirmBtnTxt: t('keepEditing'), cancelBtnTxt: t('discardDraft') };
      const arrived = await store.takeUpDraft(async () => {
        const isWanted = await asyncConfirmAlert({ message, showCancelBtn: true, ...answers });
        // Whoever has left the page answers nothing about it.
        return isWanted || !isOpen;
      });
      if (arrived) tellArrived();
      if (!isOpen) return;
      if (!store.ids.length) store.addEmptyGoods();
      store.startStash();
    }
    begin().catch(showError);
    const background = AppState.addEventListener('change', (state) => {
      if (state !== 'active' && store.isStashing) store.stash();
    });
    return () => {
      isOpen = false;
      background.remove();
      if (store.isStashing) store.stash();
      store.stopStashTimer();
      for (const pictures of store.pictures.values()) pictures.disposeGoodsImageUploads();
    };
  }, [store]);

  /** Whether all goods can be saved; if not, the user sees which can't, and why. */
  function isComplete() {
    const found = store.requireCheck();
    if (found) {
      store.toggleFilterConflictGoodsMode(false);
      setLack(found);
      Toast.show(t(found.propKeys[0] === 'name' ? 'batchNameMissing' : 'batchSpecsMissing'));
      return false;
    }
    if (store.conflicts.conflictUniqueIDs.length) {
      store.toggleFilterConflictGoodsMode(true);
      Toast.show(
        t('num_conflicting_goods_unprocessed', { num: store.conflicts.conflictUniqueIDs.length }),
      );
      return false;
    }
    return [...store.pictures.values()].every((one) => one.ensureGoodsImageUploadReady());
  }

  /** Whether goods without a price are meant to have none. */
  async function agreesToPrices() {
    const [first, ...others] = store.unpriced;
    if (!first) return true;
    const message = t('batchPriceMissing', { num: others.length + 1 });
    const isMeant = await asyncConfirmAlert({ message, showCancelBtn: true });
    if (!isMeant) setLack(first);
    return isMeant;
  }

  async function showSuccess(ids: string) {
    await store.clearStash();
    navigation.replace('BatchAddGoodsSuccess', { count: ids.split(',').length });
  }

  async function save() {
    endEditing();
    try {
      // Goods that are there already would be in their own way.
      const hasConflicts = store.conflicts.conflictUniqueIDs.length > 0;
      const arrived = hasConflicts && (await withLoading(() => store.dropArrived()));
      if (arrived) tellArrived();
      if (arrived && !store.ids.length) return showSuccess(arrived);
      if (!isComplete() || !(await agreesToPrices())) return;
      const shops = await withLoading(() => store.asyncToOtherShopConfirm());
      if (shops.length && !(await agreesToShare(shops))) return;
      const { ids, wasSaved } = await withLoading(() => store.commit());
      EventBus.emit(EventTypes.REFRESH_GOODS_LIST);
      await showSuccess(ids);
      if (wasSaved) tellArrived();
    } catch (error) {
      showError(error);
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('batchAddGoods')}
        onLeftClickHandler={leave}
        navigationRightItem={t('setting')}
        onRightClickHandler={() => navigation.navigate('BatchAddGoodsConfigScreen', { store })}
      />
      <DuoContentSafeAreaView>
        <BatchAddConflictBar store={store} />
        <FlatList
          renderScrollComponent={fieldScroll}
          ref={list}
          data={store.filterDataSource}
          keyExtractor={keyOf}
          keyboardShouldPersistTaps="handled"
          // A field that is scrolled far away is gone, and what was typed in it with it.
          onScrollBeginDrag={endEditing}
          initialNumToRender={16}
          ListHeaderComponent={<PropCommonHeader store={store} navigation={navigation} />}
          onScrollToIndexFailed={({ index, averageItemLength }) =>
            list.current?.scrollToOffset({ offset: index * averageItemLength })
          }
          renderItem={({ item: { type, item } }) => {
            if (type === 'cell') return <GoodsSpecCell store={store} row={item} />;
            if (type === 'footer') return <View style={styles.gap} />;
            return <GoodsHeaderCell store={store} uniqueID={item} navigation={navigation} />;
          }}
        />
        <BillFooterBar confirmTitle={t('save')} hideSpacer onConfirm={save}>
          <Touchable
            style={styles.add}
            accessibilityRole="button"
            onPress={() => {
              store.toggleFilterConflictGoodsMode(false);
              store.addEmptyGoods();
              list.current?.scrollToOffset({ offset: 0 });
            }}
          >
            <IconFont name="jia" size={16} color={colors.qk_primaryColor} />
            <Text style={styles.addText}>{t('addOneGoods')}</Text>
          </Touchable>
          <Sums store={store} />
        </BillFooterBar>
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

/** Each typed number changes them, and draws nothing else. */
const Sums = observer(function Sums({ store }: { store: BatchAddGoodsStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.sums}>
      <Text style={styles.note}>{t('goodsCount', { count: store.ids.length })}</Text>
      {store.prices.seesPurchasePrice ? (
        <Text style={styles.note}>{moneyText(store.totalSum)}</Text>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    gap: { height: 12 },
    add: {
      height: 48,
      flexShrink: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 16,
    },
    addText: { ...text.value, flexShrink: 1, color: colors.qk_primaryColor },
    sums: { flexGrow: 1, alignItems: 'flex-end', paddingRight: 12 },
    note: text.note,
  });
}
