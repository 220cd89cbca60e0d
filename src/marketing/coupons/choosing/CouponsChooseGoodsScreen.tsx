import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ListFilters } from '../../../components/filter/ListFilters';
import { CheckBoxText } from '../../../components/form/CheckBoxText';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { PagedList } from '../../../components/list/PagedList';
import { TickedCount } from '../../../components/list/TickedCount';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { t } from '../../../core/i18n';
import { DuoContentSafeAreaView } from '../../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../../duo/NavigationHeaderWithRoute';
import { CommonGoodsSelectionStore } from '../../../goods/picker/CommonGoodsSelectionStore';
import { GOODS_ROW_HEIGHT, GoodsItemView } from '../../../goods/picker/GoodsItemView';
import { GoodsSelectionContext } from '../../../goods/picker/useGoodsSelectionStore';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import { CouponGoodsRange } from '../Coupon';
import type { CouponsStore } from '../CouponsStore';

/** Chooses the goods of a coupon: those that are ticked in the list as it stands. */
export const CouponsChooseGoodsScreen = observer(function CouponsChooseGoodsScreen(
  props: ScreenProps<{ store: CouponsStore }>,
) {
  const { navigation, route } = props;
  const coupons = route.params.store;
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(
    () =>
      new CommonGoodsSelectionStore({
        selectedSpuIds: coupons.couponsDetail.goods.map(({ spuId }) => spuId),
      }),
  );

  function onConfirm() {
    const goods = store.dataSource.filter((row) => store.ticked.has(row));
    coupons.setGoods(CouponGoodsRange.part, {
      goods: goods.map(({ tenantSpuId, name }) => ({ spuId: Number(tenantSpuId), spuName: name })),
    });
    navigation.goBack();
  }

  return (
    <GoodsSelectionContext value={store}>
      <View style={styles.page}>
        <NavigationHeaderWithRoute enableBackToHome="ask" navigationTitleItem={t('chooseGoods')} />
        <DuoContentSafeAreaView style={styles.page}>
          <ListFilters
            store={store}
            navigation={navigation}
            hint={t('inputCodeNameRemark')}
            showScan={false}
          />
          <PagedList
            store={store}
            estimatedItemSize={GOODS_ROW_HEIGHT}
            keyboardShouldPersistTaps="handled"
            renderItem={({ item }) => <GoodsItemView goods={item} />}
          />
          <Footer store={store} onConfirm={onConfirm} />
        </DuoContentSafeAreaView>
      </View>
    </GoodsSelectionContext>
  );
});

interface FooterProps {
  store: CommonGoodsSelectionStore;
  onConfirm: () => void;
}

const Footer = observer(function Footer({ store, onConfirm }: FooterProps) {
  const { ticked, dataSource } = store;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.footer}>
      <CheckBoxText
        text={t('selectAll')}
        value={ticked.hasAll(dataSource)}
        onValueChange={() => ticked.toggleAll(dataSource)}
      />
      <TickedCount ticked={ticked} num={dataSource.filter((row) => ticked.has(row)).length} />
      <ConfirmButton style={styles.confirm} text={t('confirm')} onClick={onConfirm} />
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    footer: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      paddingHorizontal: 15,
      paddingVertical: 6,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    confirm: { width: 120, height: 40, marginLeft: 'auto' },
  });
}
