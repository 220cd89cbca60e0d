import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { CustomKeyboardToolbar } from '../../../components/form/CustomKeyboardToolbar';
import { DebouncedTouchable } from '../../../components/form/DebouncedTouchable';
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
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { BillGoodsList } from '../../editorPage/BillGoodsList';
import { editorTitle } from '../../editorPage/editorTitle';
import { useBillEditorPage } from '../../editorPage/useBillEditorPage';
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
  const leave = useBillEditorPage(editor, props);
  const isWide = useLayout().width >= WIDE;

  return (
    <View style={styles.page}>
      <DuoBillSceneEditorBridge
        navigation={navigation}
        route={route}
        ready={editor.duoBillSceneReady}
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
      navigationTitleItem={editorTitle(store, t(store.isOrder ? 'saleOrderTitle' : 'saleTitle'))}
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
  const rows = store.mode === 'SKU' ? store.saleSections : store.saleSpuSections;
  return (
    <BillGoodsList
      rows={rows as Parameters<typeof SaleRow>[0]['row'][]}
      renderItem={({ item }) => <SaleRow editor={editor} row={item} isWide={isWide} />}
      isReady={isReady}
      header={isWide ? null : <SaleListHeader editor={editor} />}
      footer={isWide ? null : <SaleListFooter editor={editor} />}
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
    side: {
      width: 360,
      flexGrow: 0,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.qk_primaryBorderColor,
    },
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
