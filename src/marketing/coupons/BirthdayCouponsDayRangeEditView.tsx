import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { formRowStyles } from '../../components/form/formRowStyles';
import { NumberField } from '../../components/form/NumberField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/i18n';
import type { CouponsStore } from './CouponsStore';
import { daysBefore } from './couponFieldText';

interface Props {
  store: CouponsStore;
  field: 'before' | 'after';
}

/** A number of days within the words that say what it counts. */
export const BirthdayCouponsDayRangeEditView = observer(function BirthdayCouponsDayRangeEditView({
  store,
  field,
}: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const row = withPropsStyles(useTheme(), formRowStyles);
  const { couponsDetail: form } = store;
  const isSending = field === 'before';
  const title = t(isSending ? 'sendTime' : 'termOfValidity');

  function change(days: number) {
    const fault = store.checkInput(field, String(days));
    if (fault) throw new Error(t(fault));
    store.updateCouponsDetail({ [field]: String(days) });
  }

  return (
    <View style={row.row}>
      <Text style={row.title}>{title}</Text>
      <View style={styles.days}>
        <Text style={styles.text}>{t(isSending ? daysBefore(form) : 'afterSend')}</Text>
        <NumberField
          title={title}
          style={styles.field}
          value={Number(form[field]) || undefined}
          onlyIntger
          onChange={change}
        />
        <Text style={styles.text}>{t(isSending ? 'sendDaysTip' : 'inXdaysValid')}</Text>
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  return StyleSheet.create({
    days: {
      flex: 1,
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'flex-end',
      gap: 6,
    },
    text: texts(theme).body,
    field: { width: 56 },
  });
}
