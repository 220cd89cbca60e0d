import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { NewbieTaskWrapper } from '../../components/guide/newbie/NewbieTaskWrapper';
import { IconFont } from '../../components/icons/IconFont';
import { UNKNOWN_SUM } from '../../components/list/ListBaseStore';
import { AppAlert } from '../../components/popup/AppAlert';
import { useLayout } from '../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { Features } from '../../core/rights/Features';
import { Generals } from '../../core/rights/Generals';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { stores } from '../../core/stores';
import { figureText } from '../../core/texts/figureText';
import { HIDDEN } from '../../core/texts/hidden';
import { type TextKey, t } from '../../core/texts/i18n';
import { moneyText } from '../../core/texts/moneyText';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { FittingText } from '../../platform/FittingText';
import type { GoodsListStore } from './GoodsListStore';
import { printLabels } from './printLabels';

const WIDE = 800;
/** With enlarged letters the sums don't fit beside the buttons. */
const NARROW = 340;

interface Sum {
  key: string;
  title: TextKey;
  isMoney?: boolean;
  /** Its name has two long words in most languages. */
  isLong?: boolean;
}

const MAIN: Sum[] = [
  { key: 'styleCount', title: 'styleCount' },
  { key: 'goodsCount', title: 'inventory' },
  { key: 'goodsMovingNum', title: 'movingNum' },
  { key: 'goodsCostPriceAll', title: 'stockCost', isMoney: true },
];

const OTHERS: Sum[] = [
  { key: 'goodsTotalPurchaseCost', title: 'totalPurchaseCost', isMoney: true },
  { key: 'inValidSpuInvTotalNum', title: 'stoppedStock', isLong: true },
  { key: 'inValidSpuInvTotalCost', title: 'stoppedStockCost', isMoney: true },
];

const { batchEnable, batchOperate, batchAdjustPrice, batchDel } = Features.goods;

interface Props {
  store: GoodsListStore;
  navigation: ScreenProps['navigation'];
}

/** What all the listed goods come to, and what can be done to many of them. */
export const GoodsSums = observer(function GoodsSums({ store, navigation }: Props) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width } = useLayout();
  const isWide = width >= WIDE;
  const isNarrow = width < NARROW;
  const [isOpen, setIsOpen] = useState(false);

  function changeMany() {
    const rights = [batchEnable, batchOperate, batchAdjustPrice, batchDel];
    if (rights.some(PermissionSvc.hasPermission)) {
      navigation.push('GoodsBatchOptionsScreen', { list: store });
    } else AppAlert.alert(t('dontHavePre'));
  }

  return (
    <View style={styles.bar}>
      {isOpen && !isWide ? <Row store={store} sums={OTHERS} /> : null}
      {isNarrow ? <Row store={store} sums={MAIN} /> : null}
      <View style={[styles.row, isNarrow && styles.apart]}>
        {isWide ? null : (
          <Touchable
            hitSlop={12}
            accessibilityRole="button"
            accessibilityLabel={t('moreSums')}
            aria-expanded={isOpen}
            onPress={() => setIsOpen(!isOpen)}
          >
            <IconFont
              name={isOpen ? 'ic_arrow_10_down' : 'ic_arrow_10_up'}
              size={12}
              color={colors.qk_tertiaryInfoColor}
            />
          </Touchable>
        )}
        {isNarrow ? null : <Row store={store} sums={isWide ? [...MAIN, ...OTHERS] : MAIN} />}
        {store.isOtherShop ? null : (
          <Touchable style={styles.button} accessibilityRole="button" onPress={changeMany}>
            <IconFont name="pilingyewushezhi" size={18} color={colors.qk_secondaryInfoColor} />
            <Text style={styles.buttonText}>{t('batch')}</Text>
          </Touchable>
        )}
        <NewbieTaskWrapper taskStepKey="printLabelEntry" isAbove>
          <Touchable
            style={styles.button}
            accessibilityRole="button"
            accessibilityLabel={t('printTags')}
            onPress={() => printLabels(navigation, store)}
          >
            <IconFont name="danju-dayin" size={18} color={colors.qk_secondaryInfoColor} />
            <Text style={styles.buttonText}>{t('print')}</Text>
          </Touchable>
        </NewbieTaskWrapper>
      </View>
    </View>
  );
});

const Row = observer(function Row({ store, sums }: { store: GoodsListStore; sums: Sum[] }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const maySee =
    stores.homeFigures.showsNumbers && PermissionSvc.hasPermission(Features.homePage.goodsSum);
  const maySeeCosts = PermissionSvc.hasGeneralPermission(Generals.purprice);
  // Not every server tells all of them: what is hidden is another matter.
  const shown = sums.filter(
    ({ key, isMoney }) =>
      !maySee || !store.total || store.sumInfo[key] !== undefined || (isMoney && !maySeeCosts),
  );

  function textOf({ key, isMoney }: Sum) {
    const sum = store.sumInfo[key];
    if (store.isUnknown) return UNKNOWN_SUM;
    // Who may not see what goods cost gets no such sum either.
    if (!maySee || (sum === undefined && store.total)) return HIDDEN;
    return isMoney ? moneyText(sum ?? 0) : figureText(sum ?? 0);
  }

  return (
    <View style={styles.sums}>
      {shown.map((sum) => (
        <View
          key={sum.key}
          style={[styles.sum, sum.isMoney && styles.money, sum.isLong && styles.long]}
        >
          <FittingText style={styles.title} numberOfLines={2}>
            {t(sum.title)}
          </FittingText>
          <FittingText style={styles.num}>{textOf(sum)}</FittingText>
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
      paddingHorizontal: 10,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    row: { minHeight: 54, flexDirection: 'row', alignItems: 'center', gap: 6 },
    apart: { justifyContent: 'space-around' },
    sums: { flex: 1, minHeight: 44, flexDirection: 'row', alignItems: 'center' },
    sum: { flex: 1, alignItems: 'center', gap: 2, paddingHorizontal: 2 },
    // Millions beside the number of styles.
    money: { flex: 1.7 },
    long: { flex: 1.5 },
    title: { ...text.caption, textAlign: 'center' },
    num: { ...text.value, fontWeight: '500' },
    button: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center', gap: 3 },
    buttonText: { ...text.caption, color: colors.qk_secondaryInfoColor },
  });
}
