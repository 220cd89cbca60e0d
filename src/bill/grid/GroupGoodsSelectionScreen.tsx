import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, Text, type TextInput, View } from 'react-native';
import { AppAlert } from '../../components/popup/AppAlert';
import { Toast } from '../../components/popup/Toast';
import { FontType } from '../../components/theme/FontType';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/i18n';
import { stores } from '../../core/stores';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillType } from '../BillType';
import type { SPUItem } from '../editor/SPUItem';
import { NumberField } from '../goodsPicker/controls/NumberField';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import type { ColorSizeItem } from './ColorSizeItem';
import { GridPage } from './GridPage';
import { GroupGoodsSelectionHeader } from './GroupGoodsSelectionHeader';
import { GroupGoodsSelectionStore } from './GroupGoodsSelectionStore';
import { SizeEditorCell } from './SizeEditorCell';

interface Params {
  /** The editor of the bill. */
  store: PickerEditorStore;
  /** The style without lines, as `SPUItemWithItem` makes it. */
  item: SPUItem;
  /** "none" on bills that don't deal with money. */
  priceType?: string;
  isWr?: boolean;
  isMoveGoods?: boolean;
  saleTrackingSource?: string;
  filterSpuItems?: { tenantSpuId: number; colorId: number; sizeId: number }[];
  injectStockNum?: number;
}

const HIDDEN = '**';

const showError = (error: Error) => Toast.show(error.message);

/** Enters the quantities of one style: choose colours, then type a quantity for each size. */
export const GroupGoodsSelectionScreen = observer(function GroupGoodsSelectionScreen(
  props: ScreenProps<Params>,
) {
  const { navigation, route } = props;
  const { store: billStore, item, isWr, priceType, saleTrackingSource, ...options } = route.params;
  const [store] = useState(
    () =>
      new GroupGoodsSelectionStore(item, billStore, {
        ...options,
        onlyNegative: isWr && billStore.billType === BillType.PURCHASE,
      }),
  );

  useEffect(() => {
    store.load().catch((error: Error) => AppAlert.alert(error.message));
    store.addObs();
    return () => store.remvveObs();
  }, [store]);

  return (
    <GridPage
      navigation={navigation}
      store={store}
      saleTrackingSource={saleTrackingSource}
      header={<GroupGoodsSelectionHeader store={store} priceType={priceType} />}
    >
      <SizeRows store={store} />
      <GiftRows store={store} />
    </GridPage>
  );
});

const SizeRows = observer(function SizeRows({ store }: { store: GroupGoodsSelectionStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const fields = useRef(new Map<number, TextInput | null>());
  const { billStore, item, options, sizeItems, selectedColors } = store;
  const isDisabled = !selectedColors.length;
  const enableNegative = Boolean(billStore.enableNegativeGoods);

  const focusAfter = (size?: ColorSizeItem) => () => {
    const next = sizeItems[size ? sizeItems.indexOf(size) + 1 : 0];
    if (next) fields.current.get(next.ID)?.focus();
  };

  const title =
    selectedColors.length > 1
      ? t('quantityOfEachColor', { count: selectedColors.length })
      : stores.commonStore.spec2.name;

  return (
    <View style={styles.sizes}>
      <View style={styles.sizeHeader}>
        <Text style={styles.sizeTitle}>{isDisabled ? t('chooseColorFirst') : title}</Text>
        {sizeItems.length > 1 ? (
          <NumberField
            title={t('allSizes')}
            placeholder={t('allSizes')}
            style={[styles.all, isDisabled && styles.disabled]}
            editable={!isDisabled}
            negativeEnable={enableNegative}
            onChange={(num) => store.updateDetailItems(num)}
            onSubmitEditing={focusAfter()}
          />
        ) : null}
      </View>
      {sizeItems.map((size) => (
        <SizeEditorCell
          key={size.ID}
          ref={(field) => {
            fields.current.set(size.ID, field);
          }}
          size={size.name}
          num={store.sizeNum(size)}
          stock={billStore.showInv ? HIDDEN : store.sizeStock(size)}
          unit={item.goodsItem.unitName}
          disabled={isDisabled}
          enableNegative={enableNegative || Boolean(options.onlyNegative)}
          enableGift={store.enableGift}
          isFill={store.isBoughtAgain(size)}
          onValueChange={(num) => store.updateDetailItems(num, size)}
          onValueStepped={(step) => store.addDetailItems(step, size).catch(showError)}
          onDeletePress={() => store.deleteDetailItems(size)}
          onAddGift={() => store.addGifts(size).catch(showError)}
          onSubmit={focusAfter(size)}
        />
      ))}
    </View>
  );
});

const GiftRows = observer(function GiftRows({ store }: { store: GroupGoodsSelectionStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billStore, item, giftItem, giftColorSizeItems, invData, selectedColors } = store;
  if (!giftColorSizeItems.length) return null;
  return (
    <View style={styles.gifts}>
      <Text style={styles.giftTitle}>{t('gift')}</Text>
      {giftColorSizeItems.map((cell) => (
        <SizeEditorCell
          key={cell.key}
          color={cell.color.name}
          size={cell.size.name}
          num={giftItem.details.get(cell.key)?.num}
          stock={billStore.showInv ? HIDDEN : (invData?.[cell.key]?.stockNum ?? 0)}
          unit={item.goodsItem.unitName}
          disabled={!selectedColors.length}
          enableNegative={Boolean(billStore.enableNegativeGoods)}
          onValueChange={(num) => store.updateGift(cell, num)}
          onValueStepped={(step) => store.stepGift(cell, step).catch(showError)}
          onDeletePress={() => store.deleteGift(cell)}
        />
      ))}
    </View>
  );
});

function getStyles({ colors }: Theme) {
  const padding = 15 * ScreenScale.marginScale();
  const text = {
    fontSize: ScreenScale.font(FontType.subTitle),
    color: colors.qk_secondaryInfoColor,
  };
  return StyleSheet.create({
    sizes: { marginTop: 9 },
    sizeHeader: {
      height: 44 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: padding,
      borderBottomWidth: 1,
      borderBottomColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sizeTitle: { ...text, flex: 1 },
    // Above the fields of the sizes.
    all: { width: 64, marginRight: 93 },
    disabled: { opacity: 0.35 },
    gifts: { marginTop: 11 },
    giftTitle: {
      height: 40,
      lineHeight: 40,
      paddingLeft: 21,
      fontSize: 13,
      color: colors.qk_secondaryInfoColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
  });
}
