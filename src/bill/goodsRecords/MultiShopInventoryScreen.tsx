import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { IconFont } from '../../components/icons/IconFont';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { GoodsSvc } from '../../db/GoodsSvc';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { LowerPage } from './LowerPage';
import { OtherShopsSheet } from './OtherShopsSheet';
import { StrideShopStockStore } from './StrideShopStockStore';

const variantName = ({ colorName, sizeName }: GoodsItem) =>
  [colorName, sizeName].filter(Boolean).join(' ');

/** What other shops have of goods, also in another colour or size, and who has most. */
export const MultiShopInventoryScreen = observer(function MultiShopInventoryScreen(
  props: ScreenProps<{ goodsItem: GoodsItem }>,
) {
  const { navigation, route } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const [isByStock, setIsByStock] = useState(false);
  const [store] = useState(() => {
    const stock = new StrideShopStockStore();
    stock.setGoodsItem(route.params.goodsItem);
    return stock;
  });
  const { goodsItem = route.params.goodsItem, shops } = store;

  async function choose() {
    const variants = await GoodsSvc.fetchGoodsItemsWithID(goodsItem.spuID);
    const options = variants.map(variantName);
    ActionSheet.showActionSheetWithOptions({ title: t('colorAndSize'), options }, (index) =>
      store.setGoodsItem(variants[index]),
    );
  }

  return (
    <LowerPage navigation={navigation}>
      <OtherShopsSheet
        // Other goods are read anew.
        key={goodsItem.key}
        store={store}
        shops={isByStock ? shops.slice().sort((a, b) => b.stockNum - a.stockNum) : shops}
        caption={
          <TouchableOpacity
            style={styles.order}
            accessibilityRole="button"
            aria-pressed={isByStock}
            onPress={() => setIsByStock(!isByStock)}
          >
            <Text style={[styles.text, isByStock && styles.chosen]}>{t('inventory')}</Text>
            <IconFont
              name="ic_arrow_10_down"
              size={10}
              color={isByStock ? colors.qk_primaryColor : colors.qk_tertiaryInfoColor}
            />
          </TouchableOpacity>
        }
        onClose={() => navigation.goBack()}
      >
        <FormEditorCell
          title={t('colorAndSize')}
          value={variantName(goodsItem)}
          itemStyle={styles.row}
          onPress={() => choose().catch(showError)}
        />
      </OtherShopsSheet>
    </LowerPage>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    order: { width: 60, height: 44, flexDirection: 'row', alignItems: 'center', gap: 4 },
    text: { ...texts(theme).body, color: colors.qk_secondaryInfoColor },
    chosen: { color: colors.qk_primaryColor },
    row: { paddingLeft: 16, paddingRight: 16 },
  });
}
