import { observer } from 'mobx-react-lite';
import { useContext, useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { endEditing } from '../../../components/form/endEditing';
import { Touchable } from '../../../components/form/Touchable';
import { FirstTimeHint } from '../../../components/guide/FirstTimeHint';
import { Tick } from '../../../components/icons/Tick';
import { type SwipeAction, SwipeRow, type SwipeRowHandle } from '../../../components/list/SwipeRow';
import { mentionError } from '../../../components/popup/mentionError';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { GoodsItem } from '../../../db/GoodsItem';
import { AccordionItem } from '../kit/AccordionItem';
import { BillGoodsBaseView } from '../kit/BillGoodsBaseView';
import type { CellProps } from './CellProps';
import { CountBadges } from './CountBadges';
import { GoodsAddItemSKUNumCell } from './GoodsAddItemSKUNumCell';
import { GoodsAddItemSKUPriceCell } from './GoodsAddItemSKUPriceCell';
import { GoodsAddSPUPriceItem, GoodsStock, GoodsTag } from './GoodsFacts';
import { PickerActionsContext } from './PickerActions';
import { useBillGoodsEditableDetail } from './useBillGoodsEditableDetail';

interface Props extends CellProps {
  isPriceEditable?: boolean;
  /** Price and quantity of what is picked stand elsewhere. */
  staysClosed?: boolean;
}

const INSET = 6;

/** One colour and size. A tap picks it or puts it back; picked goods open their price and quantity. */
export const SkuGoodsRow = observer(function SkuGoodsRow(props: Props) {
  const { goodsItem, store, isPriceEditable, staysClosed } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { openBuyRecords, openOtherShopStock } = useContext(PickerActionsContext);
  const openDetail = useBillGoodsEditableDetail(goodsItem);
  const { editStore, buyCountData, realImagesMap } = store;
  const { key, tenantSpuId } = goodsItem;
  const isPicked = store.stashDetails.has(key);
  const isGiven = store.stashGiftDetails.has(key);
  // Most rows never open, and a long list is drawn faster without the means to do so.
  const [wasPicked, setWasPicked] = useState(false);
  if ((isPicked || isGiven) && !wasPicked && !staysClosed) setWasPicked(true);
  const hasRecords = isPicked && buyCountData.has(String(tenantSpuId));
  const facts = { goodsItem, store };
  const swipeRow = useRef<SwipeRowHandle>(null);

  function toggle() {
    endEditing();
    store.toggle(goodsItem).catch(mentionError);
  }

  const addGift: SwipeAction = {
    text: t('addGift'),
    isSafe: true,
    onPress: () => store.addGift(goodsItem).catch(mentionError),
  };
  const otherShops: SwipeAction = {
    text: t('otherShopStock'),
    isSafe: true,
    onPress: () => {},
  };

  /** The swipe alone shows what other shops have. */
  function handleOpen(side: 'left' | 'right') {
    if (side !== 'left') return;
    swipeRow.current?.close();
    openOtherShopStock(goodsItem);
  }

  return (
    <View style={styles.cell}>
      <SwipeRow
        ref={swipeRow}
        onOpen={handleOpen}
        leftActions={store.showsOtherShops ? [otherShops] : undefined}
        rightActions={editStore.enableGift ? [addGift] : undefined}
      >
        <TouchableOpacity activeOpacity={0.7} accessible={false} focusable={false} onPress={toggle}>
          <BillGoodsBaseView
            goodsItem={GoodsItem.copy(goodsItem, {
              vxDocCaptions: realImagesMap.get(String(tenantSpuId)),
            })}
            contentStyle={hasRecords && styles.bought}
            onBasicItemClick={hasRecords ? () => openBuyRecords(goodsItem) : undefined}
            onTitlePress={() => openDetail()}
            renderTitleItem={() => <GoodsTag {...facts} />}
            renderImageCover={() => <CountBadges {...facts} />}
            renderBottomItem={() => (
              <>
                <GoodsAddSPUPriceItem {...facts} />
                <View style={styles.lastLine}>
                  <FirstTimeHint
                    storageKey="isFirstLookSkuStock"
                    text={t('swipeForOtherShops')}
                    isReady={store.showsOtherShops && store.dataSource[0] === goodsItem}
                  >
                    <GoodsStock {...facts} />
                  </FirstTimeHint>
                  {hasRecords ? <Text style={styles.records}>{t('buyRecords')}</Text> : null}
                </View>
              </>
            )}
            renderRightItem={() => (
              <Touchable
                style={styles.pick}
                hitSlop={12}
                accessibilityRole="checkbox"
                aria-checked={isPicked}
                accessibilityLabel={[
                  goodsItem.name,
                  goodsItem.code,
                  goodsItem.colorName,
                  goodsItem.sizeName,
                ].join(' ')}
                onPress={toggle}
              >
                <Tick isOn={isPicked} />
              </Touchable>
            )}
          />
        </TouchableOpacity>
      </SwipeRow>
      {wasPicked ? (
        <AccordionItem isExpanded={isPicked || isGiven}>
          {isPicked && isPriceEditable ? <GoodsAddItemSKUPriceCell {...facts} /> : null}
          {isPicked ? <GoodsAddItemSKUNumCell {...facts} /> : null}
          {isGiven ? <GoodsAddItemSKUNumCell {...facts} isGift /> : null}
        </AccordionItem>
      ) : null}
    </View>
  );
});

export const PlainSkuRow = (props: CellProps) => <SkuGoodsRow {...props} staysClosed />;

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    cell: {
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    bought: {
      marginLeft: 15 * ScreenScale.marginScale() - INSET,
      marginVertical: -INSET,
      padding: INSET,
      borderRadius: INSET,
      backgroundColor: 'rgba(255,85,0,0.12)',
    },
    lastLine: { flexDirection: 'row', justifyContent: 'space-between', gap: 8 },
    records: { ...text.body, color: colors.qk_primaryColor },
    pick: { paddingLeft: 12 },
  });
}
