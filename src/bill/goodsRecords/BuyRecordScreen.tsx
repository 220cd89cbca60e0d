import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { ActionSheet } from '../../components/popup/ActionSheet';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { loadInBackground } from '../../core/loading/loadAgain';
import type { GoodsItem } from '../../db/GoodsItem';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BillType } from '../BillType';
import { BuyRecordList } from './BuyRecordList';
import { LowerPage } from './LowerPage';
import { newBuyRecordsStore } from './newBuyRecordsStore';

interface Params {
  billType: BillType;
  /** The customer or supplier. */
  compId: number;
  goodsItem: GoodsItem;
}

const HEIGHT = 0.7;

/** What a customer or supplier dealt in a style before. */
export const BuyRecordScreen = observer(function BuyRecordScreen(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { billType, compId, goodsItem } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const height = useWindowDimensions().height * HEIGHT;
  const { bottom: paddingBottom } = useSafeAreaInsets();
  const [store] = useState(() => {
    const records = newBuyRecordsStore(billType);
    records.setCompId(compId);
    records.setGoodItem(goodsItem);
    return records;
  });
  useEffect(() => {
    loadInBackground(() => store.loadShopList());
  }, [store]);

  function chooseShop() {
    const { shopList } = store;
    const options = shopList.map(({ name }) => name);
    ActionSheet.showActionSheetWithOptions({ title: store.getShopDesc(), options }, (index) => {
      store.selectedShop(shopList[index].id);
      store.reload().catch(showError);
    });
  }

  return (
    <LowerPage navigation={navigation}>
      <View style={[styles.panel, { height, paddingBottom }]}>
        <Text style={styles.title} numberOfLines={1}>
          {goodsItem.name}
        </Text>
        {store.getShopHidden() ? null : (
          <FormEditorCell
            title={store.getShopDesc()}
            value={store.currentShopItem?.name}
            itemStyle={styles.row}
            onPress={chooseShop}
          />
        )}
        <BuyRecordList store={store} />
      </View>
    </LowerPage>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    panel: {
      borderTopLeftRadius: 8,
      borderTopRightRadius: 8,
      overflow: 'hidden',
      backgroundColor: theme.colors.qk_popupPrimaryBackgroundColor,
    },
    row: { paddingLeft: 16, paddingRight: 16 },
    title: { ...texts(theme).heading, lineHeight: 44, textAlign: 'center' },
  });
}
