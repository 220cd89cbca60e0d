import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { addScannedGoods } from '../../bill/editor/addScannedGoods';
import { BillDetailItem } from '../../bill/editor/BillDetailItem';
import { BillEditorHeader } from '../../bill/editorPage/BillEditorHeader';
import { BillEditorPage } from '../../bill/editorPage/BillEditorPage';
import { BillParticulars } from '../../bill/editorPage/BillParticulars';
import { editorTitle } from '../../bill/editorPage/editorTitle';
import { GoodsAndParticulars } from '../../bill/editorPage/GoodsAndParticulars';
import { GoodsButtons } from '../../bill/editorPage/GoodsButtons';
import { MaxDetailsCountLimitItem } from '../../bill/footer/MaxDetailsCountLimitItem';
import { TotalBottomView } from '../../bill/footer/TotalBottomView';
import { FormEditorBaseCell1 } from '../../components/form/FormEditorBaseCell1';
import { DropdownMenu } from '../../components/popup/DropdownMenu';
import { ScanSvc } from '../../components/scan/ScanSvc';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/texts/i18n';
import { ScanBillAdaptor } from '../../devices/ScanBillAdaptor';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { ShopBillLineRow, ShopBillStyleRows } from './ShopBillRows';
import type { ShopBillSession } from './ShopBillSession';
import type { OtherShop } from './ShopBillStore';

interface Props {
  editor: ShopBillSession;
  route: ScreenProps['route'];
  onBack: () => void;
  /** What the shop at the other end does. */
  shopTitle: string;
}

/** Goods that go from one shop to another, or are asked for. */
export const ShopBillEditor = observer(function ShopBillEditor(props: Props) {
  const { editor, route, onBack, shopTitle } = props;
  const { store, navigation } = editor;
  return (
    <BillEditorPage
      navigation={navigation}
      route={route}
      ready={editor.duoBillSceneReady}
      onOpenGoods={editor.openGoodsPicker}
      header={
        <BillEditorHeader
          navigation={navigation}
          navigationTitleItem={editorTitle(store, store.title)}
          enableBackToHome="ask"
          onLeftClickHandler={onBack}
        />
      }
    >
      <Goods editor={editor} shopTitle={shopTitle} />
      <Foot editor={editor} />
    </BillEditorPage>
  );
});

type GoodsProps = Pick<Props, 'editor' | 'shopTitle'>;

/** By itself, since each scanned piece may change it. */
const Goods = observer(function Goods({ editor, shopTitle }: GoodsProps) {
  const { store, isReady } = editor;
  const rows: (BillDetailItem | (typeof store.sections)[number])[] =
    store.mode === 'SKU' ? store.detailItems : store.sections;
  return (
    <GoodsAndParticulars
      rows={rows}
      renderRow={(row, isWide) =>
        row instanceof BillDetailItem ? (
          <ShopBillLineRow editor={editor} line={row} isWide={isWide} />
        ) : (
          <ShopBillStyleRows
            editor={editor}
            style={row.item}
            isOpen={row.data.length > 0}
            isWide={isWide}
          />
        )
      }
      isReady={isReady}
      header={<Head editor={editor} shopTitle={shopTitle} />}
      footer={<BillParticulars editor={editor} />}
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
const Head = observer(function Head({ editor, shopTitle }: GoodsProps) {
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
    const adaptor = new ScanBillAdaptor(store);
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
    group: { backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
