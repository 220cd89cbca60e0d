import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, TouchableOpacity } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { t } from '../../core/i18n';
import type { GoodsItem } from '../../db/GoodsItem';
import { BillType } from '../BillType';
import type { PickerEditorStore } from '../goodsPicker/PickerEditorStore';
import { GoodBuyRecordsView } from './GoodBuyRecordsView';
import { PurchageGoodBuyRecordsStore } from './PurchageGoodBuyRecordsStore';
import { SaleGoodBuyRecordsStore } from './SaleGoodBuyRecordsStore';

interface Props {
  billStore: PickerEditorStore;
  goodsItem: GoodsItem;
}

/** Opens what the bill's customer or supplier dealt in the goods before. */
export const BuyRecordsButton = observer(function BuyRecordsButton(props: Props) {
  const { billStore, goodsItem } = props;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store, setStore] = useState<SaleGoodBuyRecordsStore | PurchageGoodBuyRecordsStore>();
  const { billType, customer } = billStore;
  const isPurchase = billType === BillType.PURCHASE;
  if (!customer || (!isPurchase && billType !== BillType.SALE)) return null;

  function open() {
    const records =
      store ?? (isPurchase ? new PurchageGoodBuyRecordsStore() : new SaleGoodBuyRecordsStore());
    records.setCompId(customer?.id ?? 0);
    records.setGoodItem(goodsItem);
    records.setVisiable(true);
    setStore(records);
  }

  return (
    <>
      <TouchableOpacity
        style={styles.buyRecordsWrapper}
        hitSlop={8}
        accessibilityRole="button"
        onPress={open}
      >
        <Text style={styles.text}>{t('buyRecords')}</Text>
      </TouchableOpacity>
      {store ? (
        <GoodBuyRecordsView
          visiable={store.visiable}
          onDismiss={() => store.setVisiable(false)}
          store={store}
        />
      ) : null}
    </>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    buyRecordsWrapper: {
      paddingHorizontal: 8,
      paddingVertical: 3,
      borderRadius: 5,
      borderWidth: StyleSheet.hairlineWidth * 2,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    text: { fontSize: 12, color: colors.qk_secondaryInfoColor },
  });
}
