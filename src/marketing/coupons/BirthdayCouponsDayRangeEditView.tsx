import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { formRowStyles } from '../../components/form/formRowStyles';
import { NumberField } from '../../components/form/NumberField';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { t } from '../../core/texts/i18n';
import type { CouponsStore } from './CouponsStore';

/** For how many days a birthday coupon holds. */
export const BirthdayCouponsDayRangeEditView = observer(function BirthdayCouponsDayRangeEditView({
  store,
}: {
  store: CouponsStore;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const row = withPropsStyles(useTheme(), formRowStyles);
  const { couponsDetail: form } = store;
  const title = t('termOfValidity');

  function change(days: number) {
    const fault = store.checkInput('after', String(days));
    if (fault) throw new Error(t(fault));
    store.updateCouponsDetail({ after: String(days) });
  }

  return (
    <View style={row.row}>
      <Text style={row.title}>{title}</Text>
      <View style={styles.days}>
        <Text style={styles.text}>{t('afterSend')}</Text>
        <NumberField
          title={title}
          style={styles.field}
          value={Number(form.after) || undefined}
          onlyInteger
          onChange={change}
        />
        <Text style={styles.text}>{t('inXdaysValid')}</Text>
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
