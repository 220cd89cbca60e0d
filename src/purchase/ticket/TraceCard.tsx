import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { Touchable } from '../../components/form/Touchable';
import { IconFont } from '../../components/icons/IconFont';
import { PromptInputDialog } from '../../components/popup/PromptInputDialog';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import type { ElectronDetailStore } from './ElectronDetailStore';
import { TraceDetailPopup } from './TraceDetailPopup';

/** Where the parcel of a receipt is. */
export const TraceCard = observer(function TraceCard({ store }: { store: ElectronDetailStore }) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  const { traceInfo, hasTrace } = store;
  const { logisCompName, waybillNo, traces = [] } = traceInfo;
  const { acceptStation = '', acceptTime = '' } = traces[0] ?? {};
  const showAll = () => TraceDetailPopup.show({ data: store.traceInfo });

  async function search(receiverPhone: string) {
    if (!receiverPhone) return;
    await withLoading(() => store.electronDetails(receiverPhone));
    if (store.hasTrace) showAll();
    else Toast.show(t('parcelNotFoundYet'));
  }

  const queryByPhone = () =>
    PromptInputDialog.show({
      title: t('inputReceivePhone'),
      hint: t('inputReceivePhone'),
      defaultText: '',
      keyboardType: 'phone-pad',
      noDismissWhenCheckFail: true,
      onConfirm: (text) => search(text.trim()),
    });

  return (
    <View>
      <TouchableOpacity
        style={styles.card}
        accessibilityRole="button"
        disabled={!hasTrace}
        onPress={showAll}
      >
        {logisCompName && waybillNo ? (
          <Text style={styles.carrier}>{`${logisCompName}  ${waybillNo}`}</Text>
        ) : null}
        <View style={styles.line}>
          <View style={styles.icon}>
            <IconFont name="traceInfo" size={18} color={colors.qk_primaryColor} />
          </View>
          {hasTrace ? (
            <>
              <View style={styles.text}>
                <Text style={styles.station} numberOfLines={1}>
                  {acceptStation}
                </Text>
                <Text style={styles.time}>{DateUtl.dateTimeText(acceptTime)}</Text>
              </View>
              <IconFont name="ic_arrow_10" size={13} color={colors.qk_tertiaryInfoColor} />
            </>
          ) : (
            <Text style={styles.time}>{t('noTraceInfoYet')}</Text>
          )}
        </View>
      </TouchableOpacity>
      {store.showTraceDetailBtn ? (
        <Touchable
          style={styles.search}
          hitSlop={10}
          accessibilityRole="button"
          onPress={queryByPhone}
        >
          <Text style={styles.link}>{t('searchEMS')}</Text>
        </Touchable>
      ) : null}
    </View>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      gap: 10,
      padding: 12,
      borderRadius: 10,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    carrier: text.value,
    line: { flexDirection: 'row', alignItems: 'center', gap: 12 },
    icon: {
      width: 36,
      height: 36,
      borderRadius: 18,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: `${theme.colors.qk_primaryColor}1A`,
    },
    text: { flex: 1, gap: 4 },
    station: text.body,
    time: text.note,
    search: { position: 'absolute', top: 12, right: 12 },
    link: { ...text.link, fontSize: text.note.fontSize },
  });
}
