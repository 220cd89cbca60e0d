/*
 * Shows a sheet over the editor with the savings of a bill by source, and the foot of the bill
 * below them. The store comes as a route parameter; `savingsOf` reads its promotions while the
 * view is drawn, and each source becomes a `Row` with its parts below. Paying from the foot closes
 * the sheet and then runs the `onPay` of the page that opened it.
 */
import { observer } from 'mobx-react-lite';
import { Pressable, ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { minus } from '../../../core/numbers/DecimalMath';
import { t } from '../../../core/texts/i18n';
import { moneyText } from '../../../core/texts/moneyText';
import type { ScreenProps } from '../../../navigation/ScreenProps';
import type { SaleEditorStore } from '../SaleEditorStore';
import type { SalePromotions } from '../SalePromotions';
import { SaleBillV2Footer } from './SaleBillV2Footer';

/**
 * Whoever opens the page has to pass both; there is no fallback for either.
 */
interface Params {
  store: SaleEditorStore;
  onPay: () => void;
}

/**
 * The parts break `money` down and aren't added to it.
 */
interface Saving {
  title: string;
  money: number;
  parts?: { title: string; money: number }[];
}

/** What the customer saves, by where it comes from. */
function savingsOf({
  reachedActs,
  actMoney,
  coupMoney,
  usedCoups,
  savings: total,
}: SalePromotions) {
  // A promotion that is reached but has no amount counts as 0.
  const parts = reachedActs.map(({ actName, actMoney: money = 0 }) => ({ title: actName, money }));
  // Savings on the lines are what promotions and coupons leave of the total: 30 in all with 12 and
  // 5 gives 13. Were the total 15, the rest of -2 would show as 0. The coupon row stays without
  // coupons too, under another title.
  const savings: Saving[] = [
    { title: t('promotionSavings'), money: actMoney, parts },
    { title: usedCoups.length ? t('coupons') : t('withoutCoupons'), money: coupMoney },
    { title: t('lineSavings'), money: Math.max(0, minus(total, actMoney, coupMoney)) },
  ];
  // The total is the figure of the promotions, not the sum of the three rows.
  return { total, savings };
}

/** Lays open above the editor what the bill saves. */
export const FavorPreviewView = observer(function FavorPreviewView(props: ScreenProps<Params>) {
  const { navigation, route } = props;
  const { store, onPay } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  // This has to run while the view is drawn: MobX tracks only what an observer reads then, and the
  // sheet follows later changes through it.
  const { total, savings } = savingsOf(store.promotions);
  const close = () => navigation.goBack();
  // The free space above the sheet closes it on a press. It is hidden from screen readers, which
  // have the close button in the header. Titles serve as keys, so the three sources need different
  // ones, and so do the promotions among the parts. The bottom inset keeps the foot clear of the
  // system's bar.
  return (
    <View style={styles.page}>
      <Pressable style={styles.rest} accessible={false} onPress={close} />
      <View style={[styles.sheet, { paddingBottom: bottom }]}>
        <View style={styles.header}>
          <Text style={styles.title}>{t('favorDetails')}</Text>
          <TouchableOpacity style={styles.close} accessibilityRole="button" onPress={close}>
            <Text style={styles.closeText}>{t('close')}</Text>
          </TouchableOpacity>
        </View>
        <ScrollView style={styles.rows}>
          {savings.map(({ title, money, parts = [] }) => (
            <View key={title}>
              <Row title={title} money={money} />
              {parts.map((part) => (
                <Row key={part.title} {...part} isPart />
              ))}
            </View>
          ))}
          <Row title={t('totalFavor')} money={total} />
        </ScrollView>
        <SaleBillV2Footer
          store={store}
          inFavor
          onPay={() => {
            // Closing comes first. If `onPay` opens a page, a `goBack` after it could take that
            // page off instead of the sheet.
            close();
            onPay();
          }}
        />
      </View>
    </View>
  );
});

function Row({ title, money, isPart }: { title: string; money: number; isPart?: boolean }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  // `Number` also turns an amount that arrives as text into a number before it is formatted.
  const text = moneyText(Number(money));
  return (
    <View style={[styles.row, isPart && styles.part]}>
      <Text style={isPart ? styles.partText : styles.text} numberOfLines={1}>
        {title}
      </Text>
      <Text style={isPart ? styles.partText : styles.money}>{text}</Text>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const roles = texts(theme);
  // The page is black at 20 % (`33` in hex), so the editor shows through. The sheet grows with its
  // rows up to 80 % of the height; `flexGrow: 0` keeps the list from taking more than its content
  // needs, and beyond that limit it scrolls. The close button is placed absolutely so that the
  // title stays in the middle.
  return StyleSheet.create({
    page: { flex: 1, backgroundColor: '#00000033' },
    rest: { flex: 1 },
    sheet: {
      maxHeight: '80%',
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    header: { height: 44, alignItems: 'center', justifyContent: 'center' },
    title: roles.heading,
    close: {
      position: 'absolute',
      right: 0,
      height: 44,
      paddingHorizontal: 16,
      justifyContent: 'center',
    },
    closeText: { ...roles.body, color: colors.qk_tertiaryInfoColor },
    rows: { flexGrow: 0, paddingHorizontal: 16, paddingBottom: 12 },
    row: {
      height: 34,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: 12,
    },
    part: { height: 24, paddingLeft: 12 },
    text: { ...roles.value, flexShrink: 1 },
    partText: { ...roles.note, flexShrink: 1 },
    money: { ...roles.link, fontWeight: '600' },
  });
}
