import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { FlatList, ScrollView, StyleSheet, Text, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../../components/form/keyboardOffset';
import { IconFont } from '../../../components/icons/IconFont';
import { useLayout } from '../../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { BusinessParamKeys } from '../../../core/BusinessParamKeys';
import { t } from '../../../core/i18n';
import { stores } from '../../../core/stores';
import { DuoBillSceneEditorBridge } from '../../../duo/DuoBillSceneBridges';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { RailCell } from '../../../duo/RailCell';
import { useUnsavedWork } from '../../../duo/useUnsavedWork';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { ResponsiveBillTotalSumDetailView } from '../../footer/ResponsiveBillTotalSumDetailView';
import { TotalBottomView } from '../../footer/TotalBottomView';
import { SuspendButton } from '../../pending/SuspendButton';
import { addGoodsByImage } from './addGoodsByImage';
import { checkAvailableThenPay, onBottomButtonClick } from './onBottomButtonClick';
import { SaleBillV2Footer } from './SaleBillV2Footer';
import type { SaleEditorParams } from './SaleEditor';
import { SaleEditorSession } from './SaleEditorSession';
import { SaleListFooter } from './SaleListFooter';
import { SaleListHeader } from './SaleListHeader';
import { SaleRow } from './SaleRow';
import { suspendBill } from './suspendBill';

/** From here on the particulars of the bill stand beside its goods. */
const WIDE = 900;

/** Makes a sale or a sale order and leads on to its payment. */
export const SaleBillEditor = observer(function SaleBillEditor(
  props: ScreenProps<SaleEditorParams | undefined>,
) {
  const { navigation, route } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [editor] = useState(() => new SaleEditorSession(navigation, route));
  const { store } = editor;
  const leave = useUnsavedWork({
    navigation,
    route,
    hasChanges: () => editor.hasUnsavedWork,
    ask: editor.mayLeave,
  });
  const isWide = useLayout().width >= WIDE;

  // Whoever sees the editor may scan: by then it must be listening.
  useLayoutEffect(() => {
    editor.open();
    return () => editor.close();
  }, [editor]);

  // The way to the payment must be open before the first customer waits, and without the network.
  useEffect(() => {
    import('../../paying/BillPayingScreen').catch(() => undefined);
  }, []);

  const knownParams = useRef(route.params);
  useEffect(() => {
    if (route.params === knownParams.current) return;
    knownParams.current = route.params;
    editor.reopen(route.params);
  }, [editor, route.params]);

  return (
    <View style={styles.page}>
      <DuoBillSceneEditorBridge
        navigation={navigation}
        route={route}
        store={store}
        ready={editor.isReady}
        onBeginNewBill={editor.billAgainHandler}
        onOpenGoods={() => editor.goSelectGoods(true)}
      />
      <Header editor={editor} onBack={leave} />
      <DuoContentSafeAreaView style={styles.page}>
        <View style={styles.body}>
          <Goods editor={editor} isWide={isWide} />
          {isWide ? (
            <ScrollView style={styles.side} keyboardShouldPersistTaps="handled">
              <SaleListHeader editor={editor} />
              <SaleListFooter editor={editor} />
            </ScrollView>
          ) : null}
        </View>
        <Foot editor={editor} />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </View>
  );
});

interface Props {
  editor: SaleEditorSession;
}

const Header = observer(function Header({ editor, onBack }: Props & { onBack: () => void }) {
  const { store, navigation, routeKey } = editor;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <NavigationHeaderWithRoute
      navigation={navigation}
      duoRail={!store.isOrder && store.type !== 'edit'}
      duoOwnerId={routeKey}
      backgroundColor={colors.gradientColor}
      navigationTitleItem={t(store.isOrder ? 'saleOrderTitle' : 'saleTitle')}
      themeStyle="light-content"
      titleItemTextStyle={styles.light}
      statusBarStyle="light-content"
      enableBackToHome="ask"
      onLeftClickHandler={onBack}
      renderDuoNavigationRightItem={({ placement }) => (
        <HeaderButtons editor={editor} isInRail={placement === 'rail'} />
      )}
    />
  );
});

const HeaderButtons = observer(function HeaderButtons(props: Props & { isInRail: boolean }) {
  const { editor, isInRail } = props;
  const { store, navigation } = editor;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { businessParams } = stores.commonStore;
  const findsByPhoto = businessParams[BusinessParamKeys.rofa_enable_image_search_spu] === '1';
  const findByPhoto = () => addGoodsByImage(editor);
  const photoButton = isInRail ? (
    <RailCell icon="ic_photo" title={t('findByPhoto')} onPress={findByPhoto} />
  ) : (
    <DebouncedTouchable
      style={styles.button}
      accessibilityRole="button"
      accessibilityLabel={t('findByPhoto')}
      onPress={findByPhoto}
    >
      <IconFont name="ic_photo" size={24} color={colors.qk_depthBgInfoColor} />
    </DebouncedTouchable>
  );
  return (
    <View style={!isInRail && styles.buttons}>
      {findsByPhoto ? photoButton : null}
      {store.type !== 'edit' && !store.isOrder ? (
        <SuspendButton
          store={store}
          navigation={navigation}
          isInRail={isInRail}
          onSuspend={() => suspendBill(editor)}
        />
      ) : null}
    </View>
  );
});

const Foot = observer(function Foot({ editor }: Props) {
  const { store } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <>
      {store.containNegativeFavor ? (
        <Text style={styles.warning}>{t('activityPriceWarning')}</Text>
      ) : null}
      {store.isOrder ? (
        <OrderFoot editor={editor} />
      ) : (
        <SaleBillV2Footer store={store} onPay={() => onBottomButtonClick(editor)} />
      )}
    </>
  );
});

const OrderFoot = observer(function OrderFoot({ editor }: Props) {
  const { store } = editor;
  return (
    <>
      <TotalBottomView
        buttonTitle={t('goPaying')}
        totalNum={store.totalNum}
        totalSum={store.salesMoney}
        onPress={() => checkAvailableThenPay(editor)}
        onTitleInfoClick={() => store.setIsTotalSumDetailViewVisible(true)}
      />
      <ResponsiveBillTotalSumDetailView
        visiable={store.isTotalSumDetailViewVisible}
        items={store.totalSumDetailItems}
        onDismiss={() => store.setIsTotalSumDetailViewVisible(false)}
      />
    </>
  );
});

/** On a phone the particulars of the bill scroll with its goods. */
const Goods = observer(function Goods({ editor, isWide }: Props & { isWide: boolean }) {
  const { store, isReady } = editor;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const rows = store.mode === 'SKU' ? store.saleSections : store.saleSpuSections;
  return (
    <FlatList
      style={styles.goods}
      data={rows as Parameters<typeof SaleRow>[0]['row'][]}
      keyExtractor={({ key }) => key}
      renderItem={({ item }) => <SaleRow editor={editor} row={item} isWide={isWide} />}
      initialNumToRender={12}
      windowSize={5}
      keyboardShouldPersistTaps="handled"
      ListHeaderComponent={isWide ? null : <SaleListHeader editor={editor} />}
      ListFooterComponent={isWide ? null : <SaleListFooter editor={editor} />}
      ListEmptyComponent={
        isReady ? (
          <View style={styles.empty}>
            <IconFont name="ic_scan" size={36} color={colors.qk_quatemaryInfoColor} />
            <Text style={styles.emptyText}>{t('scanOrAddGoods')}</Text>
          </View>
        ) : null
      }
      renderScrollComponent={(scrollProps) => (
        <KeyboardAwareScrollView
          {...scrollProps}
          bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}
        />
      )}
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    light: { color: colors.qk_depthBgInfoColor },
    buttons: { flexDirection: 'row', alignItems: 'center' },
    button: { height: 44, paddingHorizontal: 12, justifyContent: 'center' },
    body: { flex: 1, flexDirection: 'row' },
    goods: { flex: 1 },
    side: {
      width: 360,
      flexGrow: 0,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.qk_primaryBorderColor,
    },
    empty: { alignItems: 'center', gap: 12, paddingVertical: 48 },
    emptyText: { ...text.body, color: colors.qk_tertiaryInfoColor },
    warning: {
      ...text.caption,
      height: 30,
      lineHeight: 30,
      textAlign: 'center',
      color: colors.qk_primaryColor,
      backgroundColor: colors.qk_noticeBackgroundColor,
    },
  });
}
