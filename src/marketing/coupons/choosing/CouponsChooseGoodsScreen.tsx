import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { FilterBar } from '../../../components/filter/FilterBar';
import { SearchView } from '../../../components/filter/SearchView';
import { SlideFilterComponent } from '../../../components/filter/SlideFilterComponent';
import { ConfirmButton } from '../../../components/form/ConfirmButton';
import { IconFont } from '../../../components/icons/IconFont';
import { PagedList } from '../../../components/list/PagedList';
import { showError } from '../../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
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
  const panel = useRef<SlideFilterComponent>(null);
  const reload = () => store.reload().catch(showError);

  function onConfirm() {
    const goods = store.dataSource.filter((row) => store.isTicked(row));
    coupons.setGoods(CouponGoodsRange.part, {
      goods: goods.map(({ tenantSpuId, name }) => ({ spuId: Number(tenantSpuId), spuName: name })),
    });
    navigation.goBack();
  }

  return (
    <GoodsSelectionContext value={store}>
      <View style={styles.page}>
        <NavigationHeaderWithRoute
          enableBackToHome="ask"
          navigationTitleItem={t('chooseGoods')}
          navigationRightItem={
            <TouchableOpacity accessibilityRole="button" onPress={() => panel.current?.show()}>
              <Text style={styles.filter}>{t('filter')}</Text>
            </TouchableOpacity>
          }
        />
        <DuoContentSafeAreaView style={styles.page}>
          <SearchView
            hint={t('inputCodeNameRemark')}
            throttleTime={500}
            onTextChange={(text) => {
              store.setSearchToken(text);
              reload();
            }}
          />
          <FilterBar
            items={store.filterDataSource}
            navigation={navigation}
            onUpdateFilterParam={(item) => {
              store.filterChanged(item);
              reload();
            }}
          />
          <PagedList
            store={store}
            estimatedItemSize={GOODS_ROW_HEIGHT}
            keyboardShouldPersistTaps="handled"
            renderItem={({ item }) => <GoodsItemView goods={item} />}
          />
          <Footer store={store} onConfirm={onConfirm} />
        </DuoContentSafeAreaView>
        <SlideFilterComponent
          ref={panel}
          navigation={navigation}
          dataSource={store.slideFilterDataSource}
          onValueChanged={(values) => {
            store.slideFilterChanged(values);
            reload();
          }}
        />
      </View>
    </GoodsSelectionContext>
  );
});

interface FooterProps {
  store: CommonGoodsSelectionStore;
  onConfirm: () => void;
}

const Footer = observer(function Footer({ store, onConfirm }: FooterProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const selectedNum = store.dataSource.filter((row) => store.isTicked(row)).length;
  const isAll = selectedNum > 0 && store.isSelectedAll;
  return (
    <View style={styles.footer}>
      <TouchableOpacity
        style={styles.all}
        accessibilityRole="checkbox"
        aria-checked={isAll}
        onPress={() => store.selectAllToggle()}
      >
        <IconFont
          name={isAll ? 'ic_checkbox_sel' : 'ic_checkbox_nor'}
          size={18}
          color={isAll ? '#FF584D' : '#C8C8C8'}
        />
        <Text style={styles.text}>{t('selectAll')}</Text>
      </TouchableOpacity>
      <Text style={styles.text}>{`${t('alreadySel')} ${selectedNum}`}</Text>
      <ConfirmButton style={styles.confirm} text={t('confirm')} onClick={onConfirm} />
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: colors.qk_primaryBackgroundColor },
    filter: { ...text.body, color: colors.qk_primaryColor },
    footer: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 16,
      paddingHorizontal: 15,
      paddingVertical: 6,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    all: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 6 },
    text: { ...text.body, color: colors.qk_primaryInfoColor },
    confirm: { width: 120, height: 40, marginLeft: 'auto' },
  });
}
