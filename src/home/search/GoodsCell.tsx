import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { priceTypeName } from '../../bill/grid/goodsPrice';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { HighlightText } from '../../components/form/HighlightText';
import { KZImageView } from '../../components/picture/KZImageView';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl, shopDayText } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { shownPriceType } from '../../core/rights/shownPriceType';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { GoodsItem } from '../../db/GoodsItem';
import { soldPriceType } from '../../goods/prices/soldPrice';
import { navigationRef } from '../../navigation/navigationRef';
import { useGlobalSearchStore } from './GlobalSearchContext';
import { GlobalSearchType } from './GlobalSearchType';

/** The sale price that the goods list shows and the purchase price, as far as the user may see them. */
function pricesOf(item: GoodsItem) {
  const type = shownPriceType(item);
  const prices: { name: string; price: number; isSale?: boolean }[] = [];
  if (PermissionSvc.hasPermission(Features.goods[`stdprice${type}`])) {
    const priceOf = (one: number) => Number(item[`price${one as 1}`]);
    const sold = soldPriceType(priceOf, type, stores.commonStore.sellingPriceType);
    prices.push({ name: priceTypeName(sold), price: priceOf(sold), isSale: true });
  }
  if (PermissionSvc.hasGeneralPermission(Generals.purprice)) {
    prices.push({ name: priceTypeName(0), price: item.purchasePrice });
  }
  return prices;
}

export const GoodsCell = observer(function GoodsCell({ item }: { item: GoodsItem }) {
  const store = useGlobalSearchStore();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { tenantSpuId, name, code, marketDate } = item;
  const keyword = store.answeredToken(GlobalSearchType.GOODS);
  const pictures = store.realImagesMap.get(String(tenantSpuId));

  function open() {
    store.saveHistory();
    navigationRef.navigate('GoodsDetailsScreen', {
      type: 'check',
      goodsId: tenantSpuId,
      imageURL: pictures?.[0],
      disabledEdit: false,
    });
  }

  return (
    <DebouncedTouchable role="button" style={styles.card} onPress={open}>
      <KZImageView name={name} style={styles.picture} source={pictures} />
      <View style={styles.facts}>
        <HighlightText style={styles.name} numberOfLines={1} text={name} keyword={keyword} />
        <HighlightText style={styles.code} numberOfLines={1} text={code} keyword={keyword} />
        <View style={styles.prices}>
          {pricesOf(item).map(({ name: type, price, isSale }) => (
            <Text key={type} style={styles.price} numberOfLines={1}>
              {`${type} `}
              <Text style={isSale && styles.salePrice}>{moneyText(Number(price))}</Text>
            </Text>
          ))}
        </View>
        {marketDate ? (
          <Text
            style={styles.date}
          >{`${t('marketDate')} ${DateUtl.dateText(shopDayText(marketDate))}`}</Text>
        ) : null}
      </View>
    </DebouncedTouchable>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      minHeight: 110,
      flexDirection: 'row',
      gap: 12,
      marginHorizontal: 10,
      marginBottom: 10,
      paddingHorizontal: 11,
      paddingVertical: 10,
      borderRadius: 4,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    picture: { width: 90, height: 90, borderRadius: 4 },
    facts: { flex: 1 },
    name: { ...text.value, lineHeight: 20 },
    code: { ...text.note, marginTop: 4 },
    prices: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      columnGap: 12,
      marginTop: 'auto',
      marginBottom: 4,
    },
    price: { ...text.note, color: colors.qk_primaryInfoColor },
    salePrice: { fontWeight: '600', color: colors.qk_primaryInfoColor },
    date: { fontSize: ScreenScale.fontSize(10), color: colors.qk_tertiaryInfoColor },
  });
}
