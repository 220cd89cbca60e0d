import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { getUrlFromAllByHeight } from '../../components/picture/getUrlFromAllByHeight';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import { inUnits } from '../../core/texts/unitText';
import { GoodsItem } from '../../db/GoodsItem';
import { useBillGoodsEditableDetail } from '../goodsPicker/cells/useBillGoodsEditableDetail';
import { BillGoodsBaseView } from '../goodsPicker/kit/BillGoodsBaseView';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { isOnOffer, priceTypeName, priceTypeOf, seesPrice } from './goodsPrice';
import { OtherShopStock } from './OtherShopStock';

interface Props {
  billStore: PickerEditorStore;
  goodsItem: GoodsItem;
  price: number;
  stockNum?: number;
  /** "none" on bills that don't deal with money. */
  priceType?: string;
  /** Stands at the right end. */
  children?: ReactNode;
}

const HIDDEN = '**';
const { originDocURL, docURLWithWH } = getUrlFromAllByHeight;

const pictures = (docIds: string) =>
  docIds
    .split(',')
    .filter(Boolean)
    .map((id) => ({ org: [originDocURL(id)], h360: [docURLWithWH(id, 360, 360)] }));

/** The goods for which quantities are entered: picture, name, code, price and stock. */
export const SPUGoodsView = observer(function SPUGoodsView(props: Props) {
  const { billStore, goodsItem, price, stockNum, priceType, children } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const openDetail = useBillGoodsEditableDetail(goodsItem);

  const isGift = billStore.hasGift(goodsItem);
  const isPriceShown = seesPrice(billStore, goodsItem, priceType);
  const stock = billStore.showInv ? HIDDEN : (stockNum ?? UNKNOWN_SUM);

  return (
    <BillGoodsBaseView
      style={styles.goods}
      goodsItem={GoodsItem.copy(goodsItem, {
        vxDocCaptions: goodsItem.vxDocCaptions ?? pictures(goodsItem.docId),
      })}
      onTitlePress={() => openDetail()}
      renderTitleItem={() =>
        isGift || isOnOffer(billStore, goodsItem) ? (
          <Text style={[styles.tag, isGift && styles.gift]}>
            {t(isGift ? 'containGift' : 'specialPrice')}
          </Text>
        ) : null
      }
      renderRightItem={() => children}
      renderBottomItem={() => (
        <View style={styles.line}>
          {isPriceShown ? (
            <Text style={styles.text}>
              {`${priceTypeName(priceTypeOf(billStore, goodsItem))} `}
              <Text style={styles.price}>{moneyText(price)}</Text>
            </Text>
          ) : null}
          {isPriceShown && Number(goodsItem.lastPrice) ? (
            <Text style={styles.text}>
              {`${t('lastPrice')} `}
              <Text style={styles.price}>{moneyText(Number(goodsItem.lastPrice))}</Text>
            </Text>
          ) : null}
          {goodsItem.isServGoods ? null : (
            <OtherShopStock
              goodsItem={goodsItem}
              style={styles.text}
              text={`${t('inventory')} ${inUnits(stock, goodsItem.unitName)}`}
            />
          )}
        </View>
      )}
    />
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    goods: { minHeight: 117 * ScreenScale.heightScale() },
    line: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 12, rowGap: 2 },
    text: text.body,
    price: { fontWeight: '600', color: colors.qk_primaryInfoColor },
    tag: {
      ...text.caption,
      paddingHorizontal: 5,
      borderRadius: 2,
      overflow: 'hidden',
      color: '#fff',
      backgroundColor: colors.qk_greenTagColor,
    },
    gift: { color: '#333', backgroundColor: colors.qk_yellowColor },
  });
}
