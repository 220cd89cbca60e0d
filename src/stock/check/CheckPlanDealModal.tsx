import { useContext, useState } from 'react';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { DatePicker } from '../../components/picker/DatePicker';
import { PopupContext } from '../../components/popup/ModalContainer';
import { PopupHost } from '../../components/popup/PopupHost';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';

interface Props {
  onDone?: (date: string) => void;
}

const EARLIEST = new Date(1970, 1, 1);

/** Asks on which day the differences of a check are booked. */
export const CheckPlanDealModal = {
  show(onDone?: Props['onDone']) {
    PopupHost.show(<DealDialog onDone={onDone} />, { maskClosable: false, unique: true });
  },
};

function DealDialog({ onDone }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const popup = useContext(PopupContext);
  const [date, setDate] = useState(DateUtl.dateStr());

  async function finish() {
    await popup.close();
    onDone?.(date);
  }

  return (
    <View style={styles.card}>
      <Text style={styles.title}>{t('checkBillSolveDate')}</Text>
      <DatePicker
        value={DateUtl.dateFromStr(date)}
        minDate={EARLIEST}
        maxDate={DateUtl.dateFromStr(DateUtl.dateStr())}
        onOk={(day) => setDate(DateUtl.dateStr(day))}
      >
        <TouchableOpacity style={styles.field} accessibilityRole="button">
          <Text style={styles.date}>{`${DateUtl.dateText(date)} >`}</Text>
        </TouchableOpacity>
      </DatePicker>
      <View style={styles.buttons}>
        <TouchableOpacity
          style={styles.button}
          accessibilityRole="button"
          onPress={() => popup.close()}
        >
          <Text style={styles.later}>{t('noSolve')}</Text>
        </TouchableOpacity>
        <TouchableOpacity style={styles.button} accessibilityRole="button" onPress={finish}>
          <Text style={styles.solve}>{t('solve')}</Text>
        </TouchableOpacity>
      </View>
    </View>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    card: {
      width: 300,
      maxWidth: '100%',
      paddingTop: 20,
      borderRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    title: { ...text.heading, textAlign: 'center' },
    field: { alignItems: 'center', paddingVertical: 18 },
    date: { ...text.amount, color: colors.qk_primaryColor },
    buttons: {
      flexDirection: 'row',
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.qk_primaryBorderColor,
    },
    button: { flex: 1, height: 48, alignItems: 'center', justifyContent: 'center' },
    later: text.label,
    solve: { ...text.link, fontWeight: '600' },
  });
}
