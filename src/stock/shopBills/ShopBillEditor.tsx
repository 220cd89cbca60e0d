import { observer } from 'mobx-react-lite';
import { type ReactElement, useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { KeyboardAwareScrollView } from 'react-native-keyboard-controller';
import { addScannedGoods } from '../../bill/editor/addScannedGoods';
import { BillDetailItem } from '../../bill/editor/BillDetailItem';
import { BillGoodsList } from '../../bill/editorPage/BillGoodsList';
import { BillParticulars } from '../../bill/editorPage/BillParticulars';
import { editorTitle } from '../../bill/editorPage/editorTitle';
import { GoodsButtons } from '../../bill/editorPage/GoodsButtons';
import { MaxDetailsCountLimitItem } from '../../bill/footer/MaxDetailsCountLimitItem';
import { TotalBottomView } from '../../bill/footer/TotalBottomView';
import { CustomKeyboardToolbar } from '../../components/form/CustomKeyboardToolbar';
import { FormEditorBaseCell1 } from '../../components/form/FormEditorBaseCell1';
import { KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET } from '../../components/form/keyboardOffset';
import { DropdownMenu } from '../../components/popup/DropdownMenu';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { ScanBillAdaptor } from '../../devices/ScanBillAdaptor';
import { DuoBillSceneEditorBridge } from '../../duo/DuoBillSceneBridges';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ShopBillLineRow, ShopBillStyleRows } from './ShopBillRows';
import type { ShopBillSession } from './ShopBillSession';
import type { OtherShop } from './ShopBillStore';

/** From here on the particulars of the bill stand beside its goods. */
const WIDE = 900;

interface Props {
  editor: ShopBillSession;
  route: ScreenProps['route'];
  onBack: () => void;
  /** What the shop at the other end does. */
  shopTitle: string;
}

/** Goods that go from one shop to another, or are asked for. */
export const ShopBillEditor = observer(function ShopBillEditor(props: Props) {
  const { editor, route, onBack } = props;
  const { store, navigation } = editor;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const isWide = useLayout().width >= WIDE;

  const header = <Head {...props} />;
  const footer = <BillParticulars editor={editor} />;
  return (
    <View style={styles.page}>
      <DuoBillSceneEditorBridge
        navigation={navigation}
        route={route}
        ready={editor.duoBillSceneReady}
        onOpenGoods={editor.openGoodsPicker}
      />
      <NavigationHeaderWithRoute
        navigation={navigation}
        backgroundColor={colors.chromeColor}
        navigationTitleItem={editorTitle(store, store.title)}
        themeStyle="light-content"
        titleItemTextStyle={styles.light}
        statusBarStyle="light-content"
        enableBackToHome="ask"
        onLeftClickHandler={onBack}
      />
      <DuoContentSafeAreaView style={styles.page}>
        <View style={styles.body}>
          <Goods
            editor={editor}
            isWide={isWide}
            header={isWide ? null : header}
            footer={isWide ? null : footer}
          />
          {isWide ? (
            <KeyboardAwareScrollView
              bottomOffset={KEYBOARD_AWARE_SCROLLVIEW_BOTTOM_OFFSET}
              style={styles.side}
              keyboardShouldPersistTaps="handled"
            >
              {header}
              {footer}
            </KeyboardAwareScrollView>
          ) : null}
        </View>
        <Foot editor={editor} />
      </DuoContentSafeAreaView>
      <CustomKeyboardToolbar />
    </View>
  );
});

interface GoodsProps {
  editor: ShopBillSession;
  isWide: boolean;
  header: ReactElement | null;
  footer: ReactElement | null;
}

/** By itself, since each scanned piece may change it. */
const Goods = observer(function Goods({ editor, isWide, header, footer }: GoodsProps) {
  const { store, isReady } = editor;
  const rows: (BillDetailItem | (typeof store.sections)[number])[] =
    store.mode === 'SKU' ? store.detailItems : store.sections;
  return (
    <BillGoodsList
      rows={rows}
      renderItem={({ item }) =>
        item instanceof BillDetailItem ? (
          <ShopBillLineRow editor={editor} line={item} isWide={isWide} />
        ) : (
          <ShopBillStyleRows
            editor={editor}
            style={item.item}
            isOpen={item.data.length > 0}
            isWide={isWide}
          />
        )
      }
      isReady={isReady}
      header={header}
      footer={footer}
    />
  );
});

const Foot = observer(function Foot({ editor }: { editor: ShopBillSession }) {
  const { totalNum, enableShowPrice, salesMoney } = editor.store;
  return (
    <TotalBottomView
      buttonTitle={t('save')}
      totalNum={totalNum}
      totalSum={enableShowPrice ? salesMoney : undefined}
      onPress={editor.confirmBill}
    />
  );
});

/** Above the goods: the other shop, and the ways to put goods on the bill. */
const Head = observer(function Head({ editor, shopTitle }: Props) {
  const { store, isReady } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [shops, setShops] = useState<OtherShop[]>();
  // Where a bill goes that is on the server already, it stays.
  const isFixed = store.type === 'edit' && Boolean(store.shop?.unitId);

  const readShops = useCallback(async () => setShops(await store.otherShops()), [store]);

  useEffect(() => {
    // Before that, the store doesn't know yet whether goods leave the business. What fails is read by the menu.
    if (isReady) readShops().catch(() => undefined);
  }, [readShops, isReady]);

  function scan() {
    const adaptor = new ScanBillAdaptor();
    adaptor.setResultCb(async (goodsItem) => {
      await addScannedGoods(store, goodsItem, 'add', 'camera_scan');
      return true;
    });
    return ScanSvc.shared().scan(adaptor);
  }

  const row = (
    <FormEditorBaseCell1
      title={shopTitle}
      value={store.shop?.name}
      placeholder={t('select')}
      required
    />
  );
  return (
    <View style={styles.group}>
      {isFixed ? (
        row
      ) : (
        <DropdownMenu
          items={shops?.map((shop) => ({ key: shop.id, title: shop.name, shop }))}
          read={readShops}
          onSelectItem={({ shop }) => store.setShop(shop)}
        >
          {row}
        </DropdownMenu>
      )}
      <GoodsButtons onScan={scan} onAdd={editor.openGoodsPicker} />
      <MaxDetailsCountLimitItem
        maxCount={store.maxLines}
        currCount={store.alreadyAddedDetailsCount}
      />
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    light: { color: colors.qk_depthBgInfoColor },
    body: { flex: 1, flexDirection: 'row' },
    side: {
      width: 360,
      flexGrow: 0,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.qk_primaryBorderColor,
    },
    group: { backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
