import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/Features';
import { type TextKey, t } from '../../core/i18n';
import { moneyText } from '../../core/moneyText';
import { PermissionSvc } from '../../core/PermissionSvc';
import { stores } from '../../core/stores';
import { FittingText } from '../../platform/FittingText';
import type { GoodsListStore } from './GoodsListStore';

const HIDDEN = '***';

const SUMS: { key: string; title: TextKey; isMoney?: boolean }[] = [
  { key: 'styleCount', title: 'styleCount' },
  { key: 'goodsCount', title: 'inventory' },
  { key: 'goodsMovingNum', title: 'movingNum' },
  { key: 'goodsCostPriceAll', title: 'stockCost', isMoney: true },
];

/** What all the listed goods come to. */
export const GoodsSums = observer(function GoodsSums({ store }: { store: GoodsListStore }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const maySee =
    stores.indexStore.isShowNumber && PermissionSvc.hasPermission(Features.homePage.goodsSum);

  function textOf(key: string, isMoney?: boolean) {
    const sum = store.sumInfo[key];
    // Who may not see what goods cost gets no such sum either.
    if (!maySee || (sum === undefined && store.total)) return HIDDEN;
    return isMoney ? moneyText(sum ?? 0) : (sum ?? 0);
  }

  return (
    <View style={styles.bar}>
      {SUMS.map(({ key, title, isMoney }) => (
        <View key={key} style={styles.sum}>
          <Text style={styles.title} numberOfLines={1}>
            {t(title)}
          </Text>
          <FittingText style={styles.num}>{textOf(key, isMoney)}</FittingText>
        </View>
      ))}
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    bar: {
      minHeight: 50,
      flexDirection: 'row',
      alignItems: 'center',
      paddingHorizontal: 8,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    sum: { flex: 1, alignItems: 'center', gap: 2, paddingHorizontal: 2 },
    title: text.caption,
    num: { ...text.value, fontWeight: '500' },
  });
}
