/*
 * Draws a tappable card with a chart of store.diaryData, or a view that stands in for it while
 * there is nothing to chart. As a MobX observer it renders again when diaryData or failure
 * changes. The chart is reached through a ref: draw turns the figures and the theme into options
 * with buyingChart and posts them as JSON, both after a change and once the chart reports that it
 * has loaded.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useRef } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../components/icons/IconFont';
import { EmptyView } from '../../components/list/EmptyView';
import { UnreadView } from '../../components/list/UnreadView';
import { WaitingSign } from '../../components/list/WaitingSign';
import { type EchartsHandle, EchartsView } from '../../components/picture/EchartsView';
import { showError } from '../../components/popup/showError';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import { buyingChart } from './buyingChart';
import type { GetGoodsHomeStore } from './GetGoodsHomeStore';

interface Props {
  store: GetGoodsHomeStore;
  onPress: () => void;
}

/** How many pieces the shop got lately. */
export const BuyingCard = observer(function BuyingCard({ store, onPress }: Props) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const chart = useRef<EchartsHandle>(null);
  const { diaryData, failure } = store;

  // With no chart mounted the ref is null and nothing is sent. The theme is a dependency too, so a
  // switch of colours redraws the same figures.
  const draw = useCallback(() => {
    chart.current?.postMessage(JSON.stringify(buyingChart(diaryData ?? [], theme)));
  }, [diaryData, theme]);
  // Serves a chart that already stands when new data comes; one that has just been mounted is
  // served by onload, which calls the same draw.
  useEffect(draw, [draw]);

  function content() {
    // The order decides: an empty array fails the length test and gets the empty view, even if
    // failure is set. Only while diaryData is unset does failure choose between waiting and
    // offering a retry.
    if (diaryData?.length) return <EchartsView style={styles.chart} webRef={chart} onload={draw} />;
    if (diaryData) return <EmptyView />;
    if (!failure) return <WaitingSign />;
    return <UnreadView error={failure} onRetry={() => store.loadDays().catch(showError)} />;
  }

  return (
    <TouchableOpacity style={styles.card} accessibilityRole="button" onPress={onPress}>
      <View style={styles.head}>
        <Text style={styles.title}>{t('deliveryStatistics')}</Text>
        <Text style={styles.note}>{`(${t('getGoodsNearlyGetGoodsCount', { count: 7 })})`}</Text>
        <IconFont name="ic_arrow_10" size={12} color={theme.colors.qk_tertiaryInfoColor} />
      </View>
      {content()}
    </TouchableOpacity>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      marginHorizontal: 12,
      padding: 12,
      borderRadius: 12,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    head: { flexDirection: 'row', alignItems: 'center', gap: 4 },
    title: text.heading,
    note: { ...text.caption, flex: 1 },
    chart: { height: 165, width: '100%' },
  });
}
