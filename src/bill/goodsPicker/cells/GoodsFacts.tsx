import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FontType } from '../../../components/theme/FontType';
import { ScreenScale } from '../../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { isChineseLocale, t } from '../../../core/texts/i18n';
import { amountText, moneyText } from '../../../core/texts/moneyText';
import { inUnits } from '../../../core/texts/unitText';
import { GoodsItem } from '../../../db/GoodsItem';
import { FittingText } from '../../../platform/FittingText';
import { isOnOffer, priceTypeName, priceTypeOf, seesPrice } from '../../grid/goodsPrice';
import type { CellProps } from './CellProps';
import { pricedVariants, priceSpans } from './stylePrices';

const HIDDEN = '**';

/** Whether goods are given away on this bill, or else are on special offer. */
export const GoodsTag = observer(function GoodsTag({ goodsItem, store }: CellProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const isGift = store.editStore.hasGift(goodsItem);
  if (!isGift && !isOnOffer(store.editStore, goodsItem)) return null;
  return (
    <Text style={[styles.tag, isGift ? styles.gift : styles.special]}>
      {t(isGift ? 'containGift' : 'specialPrice')}
    </Text>
  );
});

const spanText = ([lowest, highest]: [number, number?]) =>
  moneyText(lowest) + (highest === undefined ? '' : `~${amountText(highest)}`);

interface PriceProps extends CellProps {
  /** Across the foot of the picture, where the bill's own price needs no name. */
  isOnPicture?: boolean;
}

/** What a piece costs on this bill today, beside a higher list price, and what the customer paid last. */
export const GoodsAddSPUPriceItem = observer(function GoodsAddSPUPriceItem(props: PriceProps) {
  const { goodsItem, store, isOnPicture } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { editStore } = store;
  const variants = useVariants(goodsItem);
  if (!seesPrice(editStore, goodsItem)) return null;

  const lastPrice = Number(store.lastPriceOf(goodsItem));
  const spans = priceSpans(editStore, GoodsItem.copy(goodsItem, { lastPrice }), variants);
  const [price, listPrice] = [spans.now, spans.listed].map(spanText);
  const isCheaper = spans.now[0] < spans.listed[0];
  if (isOnPicture) {
    return (
      <View style={styles.bar}>
        <FittingText style={styles.barPrice}>
          {isCheaper ? `${price} ` : price}
          {isCheaper ? <Text style={styles.barFormer}>{listPrice}</Text> : null}
        </FittingText>
        {lastPrice ? (
          <FittingText style={styles.barText}>
            {[t('lastPrice'), moneyText(lastPrice)].join(' ')}
          </FittingText>
        ) : null}
      </View>
    );
  }
  return (
    <View style={styles.line}>
      <Text style={styles.text}>
        {`${priceTypeName(priceTypeOf(editStore, goodsItem))} `}
        <Text style={styles.price}>{isCheaper ? `${price} ` : price}</Text>
        {isCheaper ? <Text style={styles.former}>{listPrice}</Text> : null}
      </Text>
      {lastPrice ? (
        <Text style={styles.text} numberOfLines={1}>
          {`${t('lastPrice')} `}
          <Text style={styles.price}>{moneyText(Number(lastPrice))}</Text>
        </Text>
      ) : null}
    </View>
  );
});

/** A row may show other goods by the time that the prices are read. */
function useVariants(goodsItem: GoodsItem) {
  const [read, setRead] = useState<{ of: GoodsItem; variants: GoodsItem[] }>();
  useEffect(() => {
    let isShown = true;
    pricedVariants(goodsItem)
      .then((variants) => {
        if (isShown && variants.length) setRead({ of: goodsItem, variants });
      })
      .catch((error) => kzlog(`同款不同价 loadSKUs ${(error as Error).message}`));
    return () => {
      isShown = false;
    };
  }, [goodsItem]);
  return read?.of === goodsItem ? read.variants : [];
}

/** Without a network nobody knows what is there. */
const UNKNOWN = '–';

export const GoodsStock = observer(function GoodsStock({ goodsItem, store }: CellProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { editStore, goodsSelectionMode, spuInventoryTotals } = store;
  const { tenantSpuId, unitName } = goodsItem;
  if (goodsItem.isServGoods) return null;
  const gap = isChineseLocale() ? '' : ' ';
  const stock =
    goodsSelectionMode === 'SKU'
      ? store.stockOf(goodsItem)
      : spuInventoryTotals.get(String(tenantSpuId));
  return (
    <Text style={styles.text} numberOfLines={1}>
      {[
        `${t('inventory')}:`,
        inUnits(editStore.showInv ? HIDDEN : (stock ?? UNKNOWN), unitName),
      ].join(gap)}
    </Text>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    tag: {
      paddingHorizontal: 5,
      borderRadius: 2,
      overflow: 'hidden',
      fontSize: ScreenScale.font(FontType.smallTitle),
      lineHeight: 18,
    },
    gift: { color: '#333', backgroundColor: colors.qk_yellowColor },
    special: { color: '#fff', backgroundColor: colors.qk_greenTagColor },
    line: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 10 },
    text: text.body,
    bar: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      paddingHorizontal: 8,
      paddingVertical: 4,
      backgroundColor: '#14171acc',
    },
    barPrice: { ...text.value, fontWeight: '600', color: '#fff' },
    barFormer: {
      ...text.caption,
      fontWeight: '400',
      color: '#fff',
      textDecorationLine: 'line-through',
    },
    barText: { ...text.caption, color: '#fff' },
    price: { fontWeight: '600', color: colors.qk_primaryInfoColor },
    former: { color: colors.qk_tertiaryInfoColor, textDecorationLine: 'line-through' },
  });
}
