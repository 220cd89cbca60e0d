/*
 * Opens the coupon choosing screens from two plain buttons and shows what was picked. A press
 * navigates to the named route with its parameters; the coupon screen reports back through
 * onConfirm, which fills the selected state and so the line of text at the top. The routes of
 * marketing, goods and customers are handed to shopEntry together with the page.
 */
import { useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import customerRoutes from '../../customer/routes';
import goodsRoutes from '../../goods/routes';
import { CouponsStore } from '../../marketing/coupons/CouponsStore';
import type { CouponChoice } from '../../marketing/coupons/choosing/CommonSelectCouponsStore';
import marketingRoutes from '../../marketing/routes';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { shopEntry } from '../shopEntry';

/** What coupons, and the goods and customers of one, are chosen by. */
export default shopEntry(Choosers, marketingRoutes, goodsRoutes, customerRoutes);

function Choosers({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // The initialiser function runs on the first render alone, so the same store goes to the
  // customer screen on later presses and what it holds survives a re-render.
  const [store] = useState(() => new CouponsStore());
  const [selected, setSelected] = useState<CouponChoice[]>([]);

  // Built anew on each render so that the params carry the current selection back into the
  // chooser. onConfirm replaces the whole selection; two coupons are then shown as "title ×
  // 1、title × 2".
  const choosers: [name: string, route: string, params: object][] = [
    ['优惠券', 'CommonSelectCouponsScreen', { selected, onConfirm: setSelected }],
    ['发放客户', 'CouponsChooseVipScreen', { store }],
  ];
  return (
    <ScrollView style={styles.page}>
      <Text style={styles.answer}>
        {selected.map(({ coupons, num }) => `${coupons.title} × ${num}`).join('、')}
      </Text>
      {choosers.map(([name, route, params]) => (
        <Pressable
          key={name}
          role="button"
          style={styles.button}
          onPress={() => navigation.navigate(route, params)}
        >
          <Text style={styles.buttonText}>{name}</Text>
        </Pressable>
      ))}
    </ScrollView>
  );
}

/**
 * Where a text style is spread, the colour has to come after it, or the spread could put its own
 * colour back.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, padding: 20, backgroundColor: colors.qk_primaryBackgroundColor },
    button: { paddingVertical: 12 },
    buttonText: { ...text.name, color: colors.qk_primaryColor },
    answer: { ...text.body, marginVertical: 20, color: colors.qk_primaryInfoColor },
  });
}
