import dayjs from 'dayjs';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BillSubType } from '../bill/BillSubType';
import { BillType } from '../bill/BillType';
import { BillSuccessView } from '../bill/success/BillSuccessView';
import { followUpSave } from '../bill/success/followUpSave';
import { printSavedBill } from '../bill/success/printSavedBill';
import type { SuccessPage, SuccessParams } from '../bill/success/SuccessPage';
import { successStoreOf } from '../bill/success/successStoreOf';
import { ConfirmButton } from '../components/form/ConfirmButton';
import { DebouncedTouchable } from '../components/form/DebouncedTouchable';
import { FormEditorCell } from '../components/form/FormEditorCell';
import { DatePicker } from '../components/picker/DatePicker';
import { showError } from '../components/popup/showError';
import { withLoading } from '../components/popup/withLoading';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { texts } from '../components/theme/texts';
import { EventBus } from '../core/events/EventBus';
import { EventTypes } from '../core/events/EventTypes';
import { DateUtl, shopNow } from '../core/numbers/DateUtl';
import { newHashKey } from '../core/saving/newHashKey';
import { t } from '../core/texts/i18n';
import { NavigationHeaderWithRoute } from '../duo/NavigationHeaderWithRoute';
import { Page } from '../duo/Page';
import { NavigationUtl } from '../navigation/NavigationUtl';
import type { ScreenProps } from '../navigation/ScreenProps';
import { backPress } from '../platform/backPress';
import { OrderSvc } from './OrderSvc';

const ORDER = 'OrderDetailsScreen';

/** Goods of an order went out. What is still open of it can get a day. */
export const OrderDeliverySuccessScreen = observer(function OrderDeliverySuccessScreen({
  navigation,
  route,
}: ScreenProps<SuccessParams>) {
  const theme = useTheme();
  const styles = withPropsStyles(theme, getStyles);
  const { bottom } = useSafeAreaInsets();
  const { data } = route.params;
  const [page] = useState((): SuccessPage => {
    // What went out is a sale, for printers and tickets too.
    const params = { ...route.params, type: BillType.SALE, subtype: BillSubType.SALE };
    const store = successStoreOf(params.type, params.subtype, data);
    return { navigation, route: { ...route, params }, store };
  });
  const [date, setDate] = useState('');
  const leave = () => NavigationUtl.goBackTo(ORDER, navigation);

  useEffect(() => {
    followUpSave(page);
    // The page beneath is the payment of what has gone out.
    return backPress.subscribe(() => {
      if (!navigation.isFocused()) return false;
      NavigationUtl.goBackTo(ORDER, navigation);
      return true;
    });
  }, [navigation, page]);

  async function expectOn(day: Date) {
    const expectDate = DateUtl.dateStr(day);
    try {
      await withLoading(() =>
        OrderSvc.expectOn({ id: data.orderId, expectDate, hashKey: newHashKey() }),
      );
      setDate(expectDate);
      EventBus.emit(EventTypes.SYNC_SALE_ORDER);
      EventBus.emit(EventTypes.SYNC_SALE_ORDER_DETAILS);
    } catch (error) {
      showError(error);
    }
  }

  const { totalItems, keyItems, items } = page.store.dataSource;
  return (
    <Page>
      <NavigationHeaderWithRoute
        navigationTitleItem={t('deliverDone')}
        onLeftClickHandler={leave}
      />
      <ScrollView contentContainerStyle={styles.content}>
        <BillSuccessView title={t('deliverDone')} />
        <View style={styles.rows}>
          {[...totalItems, ...keyItems, ...items].map(({ title, value }) => (
            <FormEditorCell
              key={title}
              title={title}
              value={String(value ?? '')}
              readOnly
              showSeparator
            />
          ))}
        </View>
        {data.isTotalDelivery ? (
          <Text style={styles.note}>{t('noOtherDelivery')}</Text>
        ) : (
          <View style={styles.date}>
            <Text style={styles.dateTitle}>{t('nextDeliverDate')}</Text>
            <DatePicker
              title={t('nextDeliverDate')}
              value={date ? dayjs(date).toDate() : shopNow()}
              minDate={shopNow()}
              onOk={expectOn}
            >
              <DateItem theme={theme}>{DateUtl.dateText(date) || undefined}</DateItem>
            </DatePicker>
          </View>
        )}
      </ScrollView>
      <View style={[styles.bar, { paddingBottom: 14 + bottom }]}>
        <DebouncedTouchable
          style={styles.print}
          accessibilityRole="button"
          onPress={() => printSavedBill(page)}
        >
          <Text style={styles.printText}>{t('print')}</Text>
        </DebouncedTouchable>
        <ConfirmButton style={styles.done} text={t('done')} onPress={leave} />
      </View>
    </Page>
  );
});

interface DateItemProps {
  theme: Theme;
  children?: ReactNode;
  onPress?: () => void;
}

/** A box with a day, or the request to choose one. */
export function DateItem({ theme, children, onPress }: DateItemProps) {
  const styles = withPropsStyles(theme, getStyles);
  return (
    <TouchableOpacity style={styles.box} accessibilityRole="button" onPress={onPress}>
      <Text style={children ? styles.day : styles.choose}>{children ?? t('selTime')}</Text>
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  const button = { height: 52, borderRadius: 26 };
  return StyleSheet.create({
    content: { width: '100%', maxWidth: 640, alignSelf: 'center', paddingBottom: 14 },
    rows: { marginHorizontal: 14, borderRadius: 8, overflow: 'hidden' },
    note: { ...text.note, padding: 20, textAlign: 'center' },
    date: { alignItems: 'center', gap: 10, marginTop: 20 },
    dateTitle: text.body,
    box: {
      minWidth: 180,
      minHeight: 44,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: 20,
      borderRadius: 8,
      borderWidth: 1,
      borderColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    day: text.value,
    choose: text.link,
    bar: {
      width: '100%',
      maxWidth: 640,
      alignSelf: 'center',
      flexDirection: 'row',
      gap: 12,
      padding: 14,
    },
    print: {
      ...button,
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      borderWidth: 1,
      borderColor: colors.qk_secondaryButtonBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    printText: text.name,
    done: { ...button, flex: 2 },
  });
}
