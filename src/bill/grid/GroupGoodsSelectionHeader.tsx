import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { StyleSheet, Text, type TextInput, View } from 'react-native';
import { endEditing } from '../../components/form/endEditing';
import { LabelledSwitch } from '../../components/form/LabelledSwitch';
import { NumberField } from '../../components/form/NumberField';
import { UseGuideView } from '../../components/guide/UseGuideView';
import { FontType } from '../../components/theme/FontType';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { round } from '../../core/numbers/DecimalMath';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { BuyRecordsButton, hasBuyRecords } from '../goodsRecords/BuyRecordsButton';
import { ColorGroupView } from './ColorGroupView';
import type { GroupGoodsSelectionStore } from './GroupGoodsSelectionStore';
import { mayEditPrice, seesPrice } from './goodsPrice';
import { HeldPriceHint } from './HeldPriceHint';
import { SPUGoodsView } from './SPUGoodsView';

interface Props {
  store: GroupGoodsSelectionStore;
  priceType?: string;
}

/** The style, its price on the bill and the choice of its colours. */
export const GroupGoodsSelectionHeader = observer(function GroupGoodsSelectionHeader(props: Props) {
  const { store, priceType } = props;
  const priceField = useRef<TextInput>(null);
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billStore, item, showColorItems, isMultiple, differentPrices } = store;
  const { goodsItem } = item;
  const { priceScale } = stores.commonStore;
  const hasPrice = seesPrice(billStore, goodsItem, priceType);

  return (
    <View>
      {billStore.enableGift ? (
        <UseGuideView title={t('swipeLeftForGift')} storageKey="swipe-left-in-color-size-grid" />
      ) : null}
      <SPUGoodsView
        billStore={billStore}
        goodsItem={goodsItem}
        price={item.price}
        stockNum={store.showStockNum}
        priceType={priceType}
      />
      {hasPrice || hasBuyRecords(billStore) ? (
        <View style={styles.priceRow}>
          {hasPrice ? (
            <>
              <Text style={styles.label} onPress={() => priceField.current?.focus()}>
                {t('unitPrice')}
              </Text>
              <NumberField
                ref={priceField}
                title={t('unitPrice')}
                style={styles.price}
                value={differentPrices ? undefined : round(store.shownPrice, priceScale)}
                placeholder={differentPrices}
                isMoney
                takesSame
                editable={mayEditPrice(billStore, goodsItem)}
                onChange={(price) => store.updateRealPrice(round(price, priceScale))}
              />
            </>
          ) : null}
          <View style={styles.space} />
          <BuyRecordsButton billStore={billStore} goodsItem={goodsItem} />
        </View>
      ) : null}
      {hasPrice ? <HeldPriceHint bill={billStore} goodsItem={goodsItem} /> : null}
      <View style={styles.colors}>
        <ColorGroupView
          colors={showColorItems}
          isSelected={(color) => store.isSelected(color)}
          numOf={(color) => store.colorNum(color)}
          onPress={(color) => store.toggleColorItem(color)}
          isMissing={store.lacksColor}
        >
          {showColorItems.length > 1 ? (
            <LabelledSwitch
              accessibilityLabel={t('severalColors')}
              value={isMultiple}
              onValueChange={(isOn) => {
                endEditing();
                store.setMultiple(isOn);
              }}
            >
              <Text style={styles.multiple}>{t('severalColors')}</Text>
            </LabelledSwitch>
          ) : null}
        </ColorGroupView>
      </View>
    </View>
  );
});

function getStyles({ colors }: Theme) {
  const small = ScreenScale.font(FontType.subTitle);
  return StyleSheet.create({
    priceRow: {
      minHeight: 44 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'center',
      gap: 8,
      paddingHorizontal: 15 * ScreenScale.marginScale(),
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    label: { fontSize: small, color: colors.qk_primaryInfoColor },
    price: { width: 90, height: 44 },
    space: { flex: 1 },
    colors: {
      marginTop: 9,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    multiple: { marginRight: 8, fontSize: small, color: colors.qk_secondaryInfoColor },
  });
}
