import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, Text, TouchableOpacity, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { TabsView } from '../../components/filter/TabsView';
import { IconFont } from '../../components/icons/IconFont';
import { List } from '../../components/list/List';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { useReading } from '../../components/list/useReading';
import { FontType } from '../../components/theme/FontType';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { inUnits } from '../../core/texts/unitText';
import type { ShopStock, StrideShopStockStore } from './StrideShopStockStore';

interface Props {
  store: StrideShopStockStore;
  shops?: readonly ShopStock[];
  /** Stands at the left of the head. */
  caption?: ReactNode;
  /** Stands above the shops. */
  children?: ReactNode;
  onClose: () => void;
}

const HEIGHT = 0.6;

/** What each shop has of goods, over the lower part of the screen. */
export const OtherShopsSheet = observer(function OtherShopsSheet(props: Props) {
  const { store, shops = store.shops, caption, children, onClose } = props;
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { height } = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();
  const { read, list } = useReading(() => store.reload());
  const { name, colorName, sizeName, unitName } = store.goodsItem ?? {};
  return (
    <View style={{ height: height * HEIGHT }}>
      <Text style={styles.capsule} numberOfLines={1}>
        {[name, colorName, sizeName].filter(Boolean).join(' ')}
      </Text>
      <View style={[styles.panel, { paddingBottom: bottom }]}>
        <View style={styles.header}>
          {caption ?? <Text style={styles.side}>{t('inventory')}</Text>}
          <View style={styles.tabs}>
            <TabsView
              items={store.tabs}
              activeItemIndex={store.activeItemIndex}
              tabContainerStyle={styles.tabBar}
              onTabItemClick={(index) => {
                store.selectTab(index);
                read();
              }}
            />
          </View>
          <TouchableOpacity style={styles.close} accessibilityRole="button" onPress={onClose}>
            <Text style={styles.closeText}>{t('close')}</Text>
            <IconFont name="ic_close" size={14} color={colors.qk_tertiaryInfoColor} />
          </TouchableOpacity>
        </View>
        <SeparatorLine />
        {children}
        <List
          style={styles.list}
          data={shops}
          {...list}
          footerNoMoreDataText=""
          keyExtractor={({ id }: ShopStock) => String(id)}
          ItemSeparatorComponent={SeparatorLine}
          renderItem={({ item: shop }: { item: ShopStock }) => (
            <View style={styles.shop}>
              <View style={styles.row}>
                <Text style={styles.name} numberOfLines={1}>
                  {shop.name}
                </Text>
                {shop.id === stores.commonStore.shopId ? (
                  <Text style={styles.tag}>{t('thisShop')}</Text>
                ) : null}
                <Text style={styles.num}>{inUnits(shop.stockNum, unitName)}</Text>
              </View>
              {shop.sizes ? <Text style={styles.sizes}>{shop.sizes}</Text> : null}
            </View>
          )}
        />
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const small = ScreenScale.font(FontType.subTitle);
  return StyleSheet.create({
    capsule: {
      alignSelf: 'center',
      maxWidth: '90%',
      height: 32,
      marginBottom: 10,
      paddingHorizontal: 16,
      borderRadius: 16,
      overflow: 'hidden',
      lineHeight: 32,
      fontSize: small,
      color: colors.qk_primaryInfoColor,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    panel: {
      flex: 1,
      borderTopLeftRadius: 12,
      borderTopRightRadius: 12,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    header: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
    side: { width: 60, fontSize: small, color: colors.qk_secondaryInfoColor },
    tabs: { flex: 1 },
    tabBar: { backgroundColor: 'transparent' },
    close: {
      width: 60,
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: 4,
    },
    closeText: { fontSize: small, color: colors.qk_tertiaryInfoColor },
    list: { flex: 1 },
    shop: {
      minHeight: 48,
      justifyContent: 'center',
      gap: 4,
      paddingVertical: 10,
      paddingHorizontal: 16,
    },
    row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
    sizes: text.note,
    name: { ...text.value, flexShrink: 1 },
    tag: {
      paddingHorizontal: 6,
      borderRadius: 4,
      overflow: 'hidden',
      fontSize: ScreenScale.fontSize(11),
      lineHeight: 18,
      color: colors.qk_blueColor,
      backgroundColor: colors.qk_blueBackgroundColor,
    },
    num: { ...text.name, flex: 1, textAlign: 'right' },
  });
}
