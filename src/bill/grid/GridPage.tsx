import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { endEditing } from '../../components/form/endEditing';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskManager } from '../../components/guide/newbie/NewbieTaskManager';
import { BillFooterBar } from '../../components/picker/BillFooterBar';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { FontType } from '../../components/theme/FontType';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { countText } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { spaced } from '../../core/texts/punctuation';
import { unitText } from '../../core/texts/unitText';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillType } from '../BillType';
import { useEntryPage } from '../editorPage/useEntryPage';
import type { CellGridStore } from './CellGridStore';
import { CountNote } from './CountNote';

interface Props extends Pick<ScreenProps, 'navigation' | 'route'> {
  store: CellGridStore;
  saleTrackingSource?: string;
  /** The style and its colours; beside the quantities where there is room. */
  header: ReactNode;
  /** The quantities. */
  children: ReactNode;
}

const WIDE = 800;

/** The page around the quantities of one style, which it puts on the bill in the end. */
export const GridPage = observer(function GridPage(props: Props) {
  const { navigation, route, store, saleTrackingSource, header, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isWide = useLayout().width >= WIDE;
  const { dueOf } = NewbieTaskManager.shared();
  const step = dueOf('createSalesBillAddGoods3', 'createPurBackBillSelGoods2');
  const isReturn = store.totalNum < 0;
  const isFilled = step === 'createPurBackBillSelGoods2' ? isReturn : Boolean(store.totalNum);

  useEffect(() => {
    if (isReturn) NewbieTaskManager.shared().report('createPurBackBillSelGoodsMinus');
  }, [isReturn]);

  const commit = () => store.commit(saleTrackingSource);
  const close = useEntryPage({
    navigation,
    route,
    bill: store.billStore,
    hasEntries: () => store.hasEntries,
    hasGoods: () => store.hasEntries,
    commit,
    draft() {
      const { store: _bill, item: _item, SPUItem: _style, ...params } = route.params;
      return { params: { ...params, typed: store.typed } };
    },
  });

  async function done() {
    try {
      await store.settle();
      if (!store.hasEntries) Toast.show(t('noQuantityYet'));
      else if (await commit()) close();
    } catch (error) {
      showError(error);
    }
  }

  // A delivery can bring a colour or size that the style hasn't had.
  const mayEditGoods =
    store.billStore.billType === BillType.PURCHASE &&
    PermissionSvc.hasPermission(Features.goods.goodsEditSpec);

  function editGoods() {
    const { tenantSpuId, spuID } = store.item.goodsItem;
    navigation.push('GoodsEditScreen', { type: 'edit', goodsId: tenantSpuId || spuID });
  }

  function clear() {
    endEditing();
    store.clear();
  }

  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('enterQuantities')}
        navigationRightItem={mayEditGoods ? t('goodsEdit') : undefined}
        onRightClickHandler={editGoods}
      />
      <CountNote store={store} />
      <View style={styles.columns}>
        {isWide ? (
          <ScrollView style={styles.column} keyboardShouldPersistTaps="handled">
            {header}
          </ScrollView>
        ) : null}
        <KeyboardAwareScrollView
          bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}
          style={styles.column}
          keyboardShouldPersistTaps="handled"
        >
          {isWide ? null : header}
          {children}
        </KeyboardAwareScrollView>
      </View>
      <BillFooterBar
        onConfirm={done}
        onRefused={() => store.settle().catch(showError)}
        taskStepKey={isFilled ? step : undefined}
      >
        <Text style={styles.total}>
          {t('sum1') + t('colon')}
          <Text style={styles.num}>{countText(store.shownNum)}</Text>
          {spaced('', unitText(store.shownNum, store.item.goodsItem.unitName))}
        </Text>
        <Touchable accessibilityRole="button" hitSlop={10} onPress={clear}>
          <Text style={styles.clear}>{t('clear')}</Text>
        </Touchable>
      </BillFooterBar>
      <CustomKeyboardToolbar />
    </Page>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const roles = texts(theme);
  const text = roles.body;
  return StyleSheet.create({
    columns: { flex: 1, flexDirection: 'row', gap: 9 },
    column: { flex: 1 },
    total: { ...text, marginLeft: 15 * ScreenScale.marginScale(), marginRight: 16 },
    num: {
      fontSize: ScreenScale.font(FontType.primaryTitle),
      fontWeight: '600',
      color: colors.qk_primaryInfoColor,
    },
    clear: { ...text, marginRight: 8 },
  });
}
