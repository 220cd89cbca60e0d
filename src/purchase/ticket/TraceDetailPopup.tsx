import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { PopupHost } from '../../components/popup/PopupHost';
import { ScreenScale } from '../../components/theme/ScreenScale';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import type { TraceInfo } from './TicketApiSvc';

function TraceDetail({ data }: { data: TraceInfo }) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const width = ScreenScale.useGlobalModalWidth();
  const { logisCompName = '', waybillNo = '', traces = [] } = data;
  return (
    <View style={[styles.box, { width }]}>
      <Text style={styles.title}>{t('parcelDetails')}</Text>
      <Text selectable style={styles.carrier}>
        {`${logisCompName} ${waybillNo}`.trim()}
      </Text>
      <ScrollView style={styles.traces}>
        {traces.map(({ acceptStation, acceptTime }, index) => (
          <View key={`${acceptTime} ${acceptStation}`} style={styles.trace}>
            <View style={[styles.dot, !index && styles.current]} />
            <View style={styles.text}>
              <Text style={[styles.station, !index && styles.newest]}>{acceptStation}</Text>
              <Text style={styles.time}>{DateUtl.dateTimeText(acceptTime)}</Text>
            </View>
          </View>
        ))}
      </ScrollView>
    </View>
  );
}

/** The way of a parcel, the newest event first. */
export const TraceDetailPopup = {
  show: ({ data }: { data: TraceInfo }) =>
    PopupHost.show(<TraceDetail data={data} />, { unique: true, maskClosable: true }),
};

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    box: {
      paddingVertical: 20,
      borderRadius: 12,
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.title, textAlign: 'center' },
    carrier: { ...text.body, marginTop: 8, textAlign: 'center' },
    traces: { maxHeight: 360, marginTop: 16, paddingHorizontal: 20 },
    trace: { flexDirection: 'row', gap: 12, paddingBottom: 16 },
    dot: {
      width: 8,
      height: 8,
      marginTop: 6,
      borderRadius: 4,
      backgroundColor: colors.qk_quaternaryInfoColor,
    },
    current: { backgroundColor: colors.qk_greenColor },
    text: { flex: 1, gap: 4 },
    station: text.body,
    newest: { color: colors.qk_primaryInfoColor },
    time: text.note,
  });
}
