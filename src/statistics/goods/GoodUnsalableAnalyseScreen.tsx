/*
 * Lists goods that haven't sold for long and shows the number of days that makes them count as
 * unsalable. Users with the right for it can tap that number and enter another. The dialog checks
 * the text, then the store saves the number and loads the list again, and a toast confirms it. The
 * store is created once from the route's parameters and holds the list, its filters and the days.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { Features } from '../../core/rights/Features';
import { PermissionSvc } from '../../core/rights/PermissionSvc';
import { t } from '../../core/texts/i18n';
import { openGoodsDetails } from '../../goods/openGoodsDetails';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { GoodsReportPage } from './GoodsReportPage';
import { GoodsReportRow } from './GoodsReportRow';
import { GoodUnsalableAnalyseStore } from './GoodUnsalableAnalyseStore';

/**
 * One to four digits without a leading zero, so 1 to 9999. An empty text, '0', '07' and '1.5' all
 * fail, which leaves Number() in change a positive whole number.
 */
const WHOLE_DAYS = /^[1-9]\d{0,3}$/;

/** Goods that lie about, and after how many days they count as such. */
export const GoodUnsalableAnalyseScreen = observer(function GoodUnsalableAnalyseScreen({
  navigation,
  route,
}: ScreenProps<{ shopId?: string } | undefined>) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const [store] = useState(() => new GoodUnsalableAnalyseStore(route.params));
  const days = t('daysCount', { count: store.unsalableWarningDays });

  async function change(value: string) {
    await withLoading(() => store.onUnsalableWarningDaysChange(Number(value)));
    // Stands behind the wait, so success isn't reported before the store has saved the days and
    // dealt with the reload.
    Toast.success(t('setSuccess'));
  }

  // The field starts with the days now in force, read anew at each tap.
  const askDays = () =>
    PromptInputDialog.show({
      title: t('setUnsalableDays'),
      defaultText: String(store.unsalableWarningDays),
      keyboardType: 'number-pad',
      // Undefined means that the text is fine; otherwise the returned text says what is wrong, and
      // the dialog stays open for another try.
      findFault: (text) => (WHOLE_DAYS.test(text) ? undefined : t('wholeDaysOnly')),
      noDismissWhenCheckFail: true,
      onConfirm: change,
    });

  return (
    <GoodsReportPage
      title={t('unsalableTable')}
      store={store}
      navigation={navigation}
      historyKey="GoodUnsalableAnalyse"
      renderItem={({ item: row }) => (
        <GoodsReportRow
          item={row}
          onPress={() => openGoodsDetails(navigation, row.tenantSpuId)}
          figures={[
            { title: t('unsalableDays'), value: row.unsalableDay },
            { title: t('lastSaleDate'), value: DateUtl.dateText(row.lastSalesDate) || '-' },
            { title: t('daysOnShelves'), value: row.marketDay },
            { title: t('stockNum'), value: row.stockNum },
          ]}
        />
      )}
    >
      <View style={styles.days}>
        <Text style={styles.note}>{t('unsalableAfter')}</Text>
        {PermissionSvc.hasPermission(Features.goods.statisticalStock) ? (
          <Touchable role="button" hitSlop={10} onPress={askDays}>
            <Text style={styles.link}>{days}</Text>
          </Touchable>
        ) : (
          <Text style={styles.note}>{days}</Text>
        )}
      </View>
    </GoodsReportPage>
  );
});

/**
 * note and link share one text style, so the days look alike with and without the right to change
 * them, apart from the link's colour and underline.
 */
function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    days: {
      flexDirection: 'row',
      gap: 6,
      paddingHorizontal: 16,
      paddingTop: 10,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    note: text.note,
    link: { ...text.note, color: colors.qk_primaryColor, textDecorationLine: 'underline' },
  });
}
