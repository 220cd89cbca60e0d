import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useRef, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { Touchable } from '../../components/form/Touchable';
import { EmptyView } from '../../components/list/EmptyView';
import { fieldScroll } from '../../components/list/fieldScroll';
import { TickedBar } from '../../components/list/TickedBar';
import { useReading } from '../../components/list/useReading';
import { ModalManager } from '../../components/popup/ModalManager';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { userAlert } from '../../components/popup/userAlert';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import { useUnsavedWork } from '../../duo/useUnsavedWork';
import type { ChosenGoods } from '../../goods/goodsWithIds';
import type { PickedPair } from '../../goods/picker/BatchPickGoodsStore';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BatchEditView } from './BatchEditView';
import { DiscountGoodsStore } from './DiscountGoodsStore';
import { GoodsPriceEditView } from './GoodsPriceEditView';
import type { GoodsRule } from './goodsRule';

interface Params {
  rules: GoodsRule[];
  enableEdit: boolean;
  /** What other activities of the same days have; -1 for all. */
  conflictSpuIds?: number[];
  /** Begins with the choice of goods. */
  shouldAutoJumpToChooseScreen?: boolean;
  /** Saves at once: the page stays until that has succeeded. */
  saveHandler?: (rules: GoodsRule[]) => Promise<unknown>;
  onConfirm?: (rules: GoodsRule[]) => void;
}

/** Gives each of a discount's goods its discount or its price. */
export const TLDiscountActGoodsEditor = observer(function TLDiscountActGoodsEditor(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { rules, enableEdit, conflictSpuIds, saveHandler, onConfirm } = route.params;
  const { shouldAutoJumpToChooseScreen } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new DiscountGoodsStore(rules));
  const isSaving = useRef(false);
  const leave = useUnsavedWork({ navigation, route, hasChanges: () => store.hasChanges });

  const { unread } = useReading(() => store.load());
  const chooseGoods = useCallback(() => {
    navigation.navigate('BatchPickGoodsScreen', {
      selectedSpuIds: [...store.rules.keys()],
      conflictSpuIds,
      onSelectEnd: ([goods, others]: PickedPair) =>
        store
          .choose([...goods.map(({ tenantSpuId }) => String(tenantSpuId)), ...others])
          .catch(showError),
    });
  }, [navigation, store, conflictSpuIds]);

  useEffect(() => {
    if (shouldAutoJumpToChooseScreen) chooseGoods();
  }, [chooseGoods, shouldAutoJumpToChooseScreen]);

  async function setAll() {
    const noSelGoodsLength = store.rules.size;
    const isAll = !store.selectedGoodsItems.size;
    try {
      if (isAll) await userAlert({ message: t('batchSetForNoSel', { noSelGoodsLength }) });
      BatchEditView.show({
        onValueChanged(rule) {
          store.setAll(rule);
          ModalManager.shared().hide();
        },
      });
    } catch (error) {
      showError(error);
    }
  }

  async function confirm() {
    await endEditing();
    if (isSaving.current) return;
    if (!store.isComplete) return Toast.show(t('setEachDiscount'));
    isSaving.current = true;
    try {
      const edited = [...store.rules.values()];
      if (saveHandler) await withLoading(() => saveHandler(edited), t('isSaving'));
      store.markSaved();
      onConfirm?.(edited);
      navigation.goBack();
    } catch (error) {
      showError(error);
    } finally {
      isSaving.current = false;
    }
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('discountGoods')}
        navigationRightItem={enableEdit ? t('addDiscountGoods') : undefined}
        onRightClickHandler={chooseGoods}
        onLeftClickHandler={leave}
      />
      <DuoContentSafeAreaView>
        <FlatList
          renderScrollComponent={fieldScroll}
          data={store.goodsItems}
          keyExtractor={({ key }: ChosenGoods) => key}
          renderItem={({ item }) => (
            <GoodsPriceEditView store={store} goods={item} canEdit={enableEdit} />
          )}
          keyboardShouldPersistTaps="handled"
          ListEmptyComponent={unread ?? <EmptyView desc={t('selDiscountGoods')} />}
        />
        {enableEdit && store.isChoose ? (
          <TickedBar
            ticked={store.selectedGoodsItems}
            rows={store.goodsItems}
            action={t('allSet')}
            onPress={setAll}
          >
            <Link title={t('cancel')} onPress={() => store.setChoosing(false)} />
          </TickedBar>
        ) : null}
        {enableEdit && !store.isChoose && store.goodsItems.length ? (
          <View style={styles.bar}>
            <Link title={t('allSet')} onPress={setAll} />
            <Link title={t('tickGoods')} onPress={() => store.setChoosing(true)} />
            <ConfirmButton
              style={styles.confirm}
              text={t(saveHandler ? 'save' : 'confirm')}
              onPress={confirm}
            />
          </View>
        ) : null}
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </Page>
  );
});

function Link({ title, onPress }: { title: string; onPress: () => void }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <Touchable hitSlop={10} accessibilityRole="button" onPress={onPress}>
      <Text style={styles.link}>{title}</Text>
    </Touchable>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    bar: {
      minHeight: 56,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 20,
      paddingHorizontal: 16,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    link: texts(theme).link,
    confirm: { minWidth: 120, marginLeft: 'auto', paddingHorizontal: 20 },
  });
}
