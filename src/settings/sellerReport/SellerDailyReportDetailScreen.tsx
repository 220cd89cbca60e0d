import { LinearGradient } from 'expo-linear-gradient';
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useReading } from '../../components/list/useReading';
import { useCanShare } from '../../components/picture/useCanShare';
import { saveView, shareView } from '../../components/picture/viewPicture';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { shortFigure } from '../../core/texts/figureText';
import { t } from '../../core/texts/i18n';
import { piecesText } from '../../core/texts/piecesText';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import { Page } from '../../duo/Page';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { reportMoney } from '../../statistics/reportMoney';
import { ShareTypeItem } from './ShareTypeItem';
import { loadSellerSummary, type SellerSummary } from './sellerSummaryApi';

interface Params {
  /** The day of the summary. */
  proDate: string;
  staffId: number;
}

/** What somebody sold on a day, to read and to show. */
export const SellerDailyReportDetailScreen = observer(function SellerDailyReportDetailScreen({
  route,
}: ScreenProps<Params>) {
  const { proDate, staffId } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const poster = useRef<View>(null);
  const canShare = useCanShare();

  const { answer, unread } = useReading(() => loadSellerSummary({ proDate, staffId }), {
    subject: `${proDate} ${staffId}`,
  });

  return (
    <Page>
      <NavigationHeaderWithRoute navigationTitleItem={t('workSummary')} />
      <DuoContentSafeAreaView>
        {answer ? (
          <>
            <ScrollView contentContainerStyle={styles.content}>
              <View ref={poster} collapsable={false} style={styles.poster}>
                <Summary summary={answer.data} />
              </View>
            </ScrollView>
            <View style={styles.share}>
              {canShare ? (
                <ShareTypeItem
                  title={t('share')}
                  iconConfig={{ name: 'ic_share' }}
                  onPress={() => shareView(poster)}
                />
              ) : null}
              <ShareTypeItem
                title={t('saveToAlbum')}
                iconConfig={{ name: 'ic_export' }}
                onPress={() => saveView(poster)}
              />
            </View>
          </>
        ) : (
          unread
        )}
      </DuoContentSafeAreaView>
    </Page>
  );
});

function Summary({ summary }: { summary: SellerSummary }) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { performance, totalNum, billNum, avgMoney, monthlyGoalAchieveRate, goods } = summary;
  const figures = [
    { name: t('salesPieces'), value: String(totalNum) },
    { name: t('billsSold'), value: String(billNum) },
    { name: t('moneyPerBill'), value: reportMoney(avgMoney) },
  ];
  return (
    <>
      <LinearGradient {...theme.colors.chromeColor} style={StyleSheet.absoluteFill} />
      <Text style={styles.title}>{t('workSummary')}</Text>
      <Text style={styles.subtitle}>
        {[summary.userName, summary.shopName, DateUtl.dateText(summary.proDate)].join(' · ')}
      </Text>
      <View style={styles.card}>
        <Text style={styles.name}>{t('performance')}</Text>
        <Text style={styles.performance}>{reportMoney(performance)}</Text>
        <View style={styles.figures}>
          {figures.map(({ name, value }) => (
            <View key={name} style={styles.cell}>
              <Text style={styles.figure}>{value}</Text>
              <Text style={styles.name}>{name}</Text>
            </View>
          ))}
        </View>
        {monthlyGoalAchieveRate === undefined ? null : (
          <>
            <Text style={styles.name}>
              {t('monthGoalReached', { rate: shortFigure(monthlyGoalAchieveRate) })}
            </Text>
            <View style={styles.track}>
              <View
                style={[
                  styles.reached,
                  { width: `${Math.min(100, Math.max(0, monthlyGoalAchieveRate))}%` },
                ]}
              />
            </View>
          </>
        )}
      </View>
      {goods.length ? (
        <View style={styles.card}>
          <Text style={styles.heading}>{t('bestSellers')}</Text>
          {goods.map(({ id, name, num }) => (
            <View key={id} style={styles.line}>
              <Text style={styles.goods} numberOfLines={1}>
                {name}
              </Text>
              <Text style={styles.num}>{piecesText(num)}</Text>
            </View>
          ))}
        </View>
      ) : null}
    </>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    content: { flexGrow: 1, alignItems: 'center' },
    poster: { flexGrow: 1, width: '100%', maxWidth: 520, padding: 20, gap: 14, overflow: 'hidden' },
    title: { ...text.figure, color: colors.qk_depthBgInfoColor },
    subtitle: { ...text.body, color: colors.qk_depthBgInfoColor },
    card: {
      padding: 18,
      gap: 8,
      borderRadius: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    name: text.note,
    performance: text.figure,
    figures: { flexDirection: 'row', marginVertical: 10 },
    cell: { flex: 1, gap: 4 },
    figure: text.amount,
    track: {
      height: 8,
      borderRadius: 4,
      overflow: 'hidden',
      backgroundColor: colors.qk_primaryFillColor,
    },
    reached: { height: 8, backgroundColor: colors.qk_greenColor },
    heading: text.heading,
    line: {
      flexDirection: 'row',
      gap: 12,
      paddingVertical: 8,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primarySeparatorColor,
    },
    goods: { ...text.value, flex: 1 },
    num: text.value,
    share: { flexDirection: 'row', backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
