/*
 * An entry whose home screen offers two buttons, for a new sale bill and for a new sale order.
 * Both lead to the same editor route and differ only in the `isOrder` parameter. The route tables
 * handed to `shopEntry` make the editor, and the screens that can be opened from there, known to
 * the navigator.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import billRoutes from '../../bill/routes';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import customerRoutes from '../../customer/routes';
import financeRoutes from '../../finance/routes';
import goodsRoutes from '../../goods/routes';
import type { ScreenProps } from '../../navigation/ScreenProps';
import staffRoutes from '../../staff/routes';
import { shopEntry } from '../shopEntry';

/** The second layouts of the sale editor and of its picker, which it opens. */
export default shopEntry(
  SecondLayouts,
  billRoutes,
  customerRoutes,
  financeRoutes,
  goodsRoutes,
  staffRoutes,
);

/**
 * `shopEntry` is called above while the module loads, which works because function declarations
 * are hoisted. As a `const` arrow function this would not be initialised yet at that point.
 */
function SecondLayouts({ navigation }: ScreenProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const open = (isOrder: boolean) => navigation.navigate('SaleBillEditorV2', { isOrder });
  return (
    <View style={styles.page}>
      <Pressable role="button" onPress={() => open(false)}>
        <Text style={styles.button}>新增销售单</Text>
      </Pressable>
      <Pressable role="button" onPress={() => open(true)}>
        <Text style={styles.button}>新增销售订单</Text>
      </Pressable>
    </View>
  );
}

/**
 * The colour stands after the spread so that it replaces any colour that `text.name` brings along.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    page: { flex: 1, padding: 20, gap: 20, backgroundColor: colors.qk_primaryBackgroundColor },
    button: { ...text.name, color: colors.qk_primaryColor },
  });
}
