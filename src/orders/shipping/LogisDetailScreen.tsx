import { setStringAsync } from 'expo-clipboard';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ConfirmButton } from '../../components/form/ConfirmButton';
import { DebouncedTouchable } from '../../components/form/DebouncedTouchable';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { useReading } from '../../components/list/useReading';
import { asyncConfirmAlert } from '../../components/popup/asyncConfirmAlert';
import { showError } from '../../components/popup/showError';
import { Toast } from '../../components/popup/Toast';
import { withLoading } from '../../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { saveStep } from '../../core/saving/saveStep';
import { t } from '../../core/texts/i18n';
import { DuoContentSafeAreaView } from '../../duo/DuoContentSafeAreaView';
import { NavigationHeaderWithRoute } from '../../duo/NavigationHeaderWithRoute';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { BillPrintSvc } from '../../print/BillPrintSvc';
import { LogisticsApi, type Trace } from './LogisticsApi';

interface Params {
  billId: number;
  /** The parcel was taken back. */
  onChanged?: () => void;
}

const textOf = ({ desc, context, remark }: Trace): string => desc || context || remark || '';
const timeOf = ({ time, acceptTime }: Trace): string => time || acceptTime || '';

async function loadParcel(billId: number) {
  const [details, track] = await Promise.all([
    LogisticsApi.getOrderLogisDetails({ billId }),
    LogisticsApi.findTrackList({ billId }),
  ]);
  return { parcel: details.data, traces: track.data.rows };
}

/** Where the parcel of a sale is. */
export function LogisDetailScreen({ navigation, route }: ScreenProps<Params>) {
  const { billId, onChanged } = route.params;
  const styles = withPropsStyles(useTheme(), getStyles);
  const { bottom } = useSafeAreaInsets();
  const { answer, unread } = useReading(() => loadParcel(billId), {
    subject: billId,
  });
  const { parcel, traces = [] } = answer ?? {};

  async function copy() {
    await setStringAsync(parcel?.waybillNo ?? '');
    Toast.show(t('waybillCopied'));
  }

  async function takeBack() {
    const question = { message: t('cancelParcelSure'), showCancelBtn: true };
    if (!(await asyncConfirmAlert(question))) return;
    try {
      await withLoading(() =>
        saveStep(`parcel ${billId}`, 'cancel', (hashKey) =>
          LogisticsApi.cancelOrder({ billId, hashKey }),
        ),
      );
      onChanged?.();
      if (navigation.isFocused()) navigation.goBack();
    } catch (error) {
      showError(error);
    }
  }

  const print = () =>
    BillPrintSvc.doPrintExpress({
      printType: 'express',
      id: billId,
      extParams: { bizOrderType: 1 },
    });

  const { receiverName, receiverMobile, providerName, waybillNo, billNo, weight, state } =
    parcel ?? {};
  const address = (['Province', 'City', 'Area', 'Address'] as const)
    .map((part) => parcel?.[`receiver${part}`] ?? '')
    .join('');
  return (
    <DuoContentSafeAreaView>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('logisDetails')}
        statusBarStyle="dark-content"
      />
      {parcel ? (
        <>
          <ScrollView>
            <FormEditorCell title={t('parcelState')} value={state} readOnly showSeparator />
            <FormEditorCell
              title={t('expressProvider')}
              value={providerName}
              readOnly
              showSeparator
            />
            <FormEditorCell title={t('waybillNo')} value={waybillNo} onPress={copy} showSeparator />
            {billNo ? (
              <FormEditorCell title={t('billNo')} value={billNo} readOnly showSeparator />
            ) : null}
            <FormEditorCell
              title={t('parcelWeight')}
              value={`${weight}kg`}
              readOnly
              showSeparator
            />
            <FormEditorCell
              title={t('parcelReceiver')}
              value={`${receiverName} ${receiverMobile}`}
              readOnly
            />
            <Text style={styles.address}>{address}</Text>
            <View style={styles.traces}>
              {traces.map((trace, index) => (
                <View key={timeOf(trace) + textOf(trace)} style={styles.trace}>
                  <View style={[styles.dot, index === 0 && styles.newest]} />
                  <View style={styles.what}>
                    <Text style={index === 0 ? styles.now : styles.before}>{textOf(trace)}</Text>
                    <Text style={styles.time}>{DateUtl.dateTimeText(timeOf(trace))}</Text>
                  </View>
                </View>
              ))}
              {traces.length ? null : <Text style={styles.time}>{t('noTraces')}</Text>}
            </View>
          </ScrollView>
          <View style={[styles.bar, { paddingBottom: 10 + bottom }]}>
            {parcel.canCancel ? (
              <DebouncedTouchable
                style={styles.cancel}
                accessibilityRole="button"
                onPress={takeBack}
              >
                <Text style={styles.cancelText}>{t('cancelParcel')}</Text>
              </DebouncedTouchable>
            ) : null}
            <ConfirmButton style={styles.print} text={t('printAgain')} onPress={print} />
          </View>
        </>
      ) : (
        unread
      )}
    </DuoContentSafeAreaView>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    address: {
      ...text.note,
      paddingHorizontal: 20,
      paddingBottom: 12,
      textAlign: 'right',
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    traces: {
      gap: 18,
      marginTop: 10,
      padding: 20,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    trace: { flexDirection: 'row', gap: 12 },
    dot: {
      width: 9,
      height: 9,
      marginTop: 6,
      borderRadius: 5,
      backgroundColor: colors.qk_quaternaryInfoColor,
    },
    newest: { backgroundColor: colors.qk_greenColor },
    what: { flex: 1, gap: 4 },
    now: text.value,
    before: { ...text.body, color: colors.qk_tertiaryInfoColor },
    time: text.note,
    bar: {
      flexDirection: 'row',
      gap: 12,
      paddingTop: 10,
      paddingHorizontal: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    cancel: {
      flex: 1,
      minHeight: 44,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: 22,
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
    },
    cancelText: text.name,
    print: { flex: 2 },
  });
}
