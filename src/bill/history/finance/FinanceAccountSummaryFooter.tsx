import { observer } from 'mobx-react-lite';
import { ScrollView, StyleSheet, Text, TouchableOpacity } from 'react-native';
import { useLayout } from '../../../components/theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { t } from '../../../core/texts/i18n';
import { BillHistoryFooterBar } from '../BillHistoryFooterBar';
import type { FinanceRecordStore } from './FinanceRecordStore';

/** The sums below a list of payments, which come later than its rows and may fail on their own. */
export const FinanceAccountSummaryFooter = observer(function FinanceAccountSummaryFooter({
  store,
}: {
  store: FinanceRecordStore;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { height } = useLayout();
  // Without rows their list says that it waits, or why it couldn't be read.
  const status = store.isUnknown ? undefined : store.accountSummaryStatus;
  return (
    <>
      {status === 'loading' ? (
        <Text style={styles.note} accessibilityRole="progressbar">
          {`${t('moneyAccount')} · ${t('loading')}`}
        </Text>
      ) : null}
      {status === 'error' ? (
        <TouchableOpacity
          style={styles.failure}
          accessibilityRole="button"
          onPress={() => store.retryAccountSummary()}
        >
          <Text style={styles.failureText}>{`${store.accountSummaryError} · ${t('retry')}`}</Text>
        </TouchableOpacity>
      ) : null}
      <ScrollView style={[styles.sums, { maxHeight: height * 0.45 }]}>
        <BillHistoryFooterBar options={store.sumBarDataSource} isUnknown={store.isUnknown} />
      </ScrollView>
    </>
  );
});

function getStyles(theme: Theme) {
  const text = texts(theme);
  return StyleSheet.create({
    note: { ...text.note, paddingVertical: 8, textAlign: 'center' },
    failure: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 16 },
    failureText: { ...text.note, textAlign: 'center', color: theme.colors.qk_primaryColor },
    sums: { flexGrow: 0, flexShrink: 0 },
  });
}
