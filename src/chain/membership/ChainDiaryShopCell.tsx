/*
 * Lays out a title and beside it a wrapping row of shop chips, each with a pencil icon. It keeps
 * no state: a tap hands the shop object back to the caller, who changes the name. As an observer
 * it renders again when an observable name that it has read changes.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';

interface Props<Shop> {
  titleView: ReactNode;
  shopItems: readonly Shop[];
  /**
   * Without it the chips look the same, pencil included, but a tap does nothing.
   */
  editShopHandler?: (shop: Shop) => void;
  containerStyle?: StyleProp<ViewStyle>;
  /** Stands behind the last shop. */
  children?: ReactNode;
}

/** A row of shops whose names can be changed. */
export const ChainDiaryShopCell = observer(function ChainDiaryShopCell<
  Shop extends { shopName?: string },
>({ titleView, shopItems, editShopHandler, containerStyle, children }: Props<Shop>) {
  // The type parameter lets callers pass their own kind of shop and get that same kind back in
  // `editShopHandler`. Only `shopName` is read here, and a missing one is shown as empty text.
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={[styles.row, containerStyle]}>
      {titleView}
      <View style={styles.shops}>
        {shopItems.map((shop, index) => (
          <Touchable
            // biome-ignore lint/suspicious/noArrayIndexKey: a shop is told by its place
            key={index}
            role="button"
            hitSlop={6}
            style={styles.shop}
            onPress={() => editShopHandler?.(shop)}
          >
            <Text style={styles.name} numberOfLines={1}>
              {shop.shopName ?? ''}
            </Text>
            <IconFont name="danju-bianji" size={14} color={colors.qk_tertiaryInfoColor} />
          </Touchable>
        ))}
        {children}
      </View>
    </View>
  );
});

/**
 * A chip is at most 120 wide and its name is cut to one line. The name may shrink, so the pencil
 * keeps its room beside a long one.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  return StyleSheet.create({
    row: {
      minHeight: 44 * ScreenScale.heightScale(),
      flexDirection: 'row',
      alignItems: 'flex-start',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    shops: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
    shop: {
      maxWidth: 120,
      height: 32,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 4,
      paddingHorizontal: 12,
      borderRadius: 16,
      backgroundColor: colors.qk_quaternaryBackgroundColor,
    },
    name: { ...texts(theme).body, flexShrink: 1, color: colors.qk_primaryInfoColor },
  });
}
