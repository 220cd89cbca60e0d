import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { type TextKey, t } from '../../core/texts/i18n';
import type { BillChange } from './BillChangeSvc';
import type { RecordRowType } from './RecordProcessor';
import { linesOfChange } from './SaleBillModifyRecordStore';

const TITLES: Record<RecordRowType, TextKey> = {
  add: 'recordAdded',
  edit: 'recordChanged',
  delete: 'recordRemoved',
  invalidate: 'billVoided',
};

/** One change of a bill: who and when beside what. */
export const PurchaseBillModifyRecordCell = observer(function PurchaseBillModifyRecordCell({
  model,
}: {
  model: BillChange;
}) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const groups = linesOfChange(model);
  return (
    <View style={styles.row}>
      <View style={styles.operator}>
        <Text style={styles.name} numberOfLines={2}>
          {model.vxCaption?.createdBy ?? ''}
        </Text>
        <Text style={styles.date}>{DateUtl.dateTimeText(model.createdDate)}</Text>
      </View>
      <View style={styles.groups}>
        {groups.map(({ type, items }, index) => (
          <View key={type} style={styles.group}>
            <View style={styles.timeline}>
              <View style={styles.dot} />
              {index < groups.length - 1 ? <View style={styles.line} /> : null}
            </View>
            <View style={styles.items}>
              <Text style={styles.title}>{t(TITLES[type])}</Text>
              {items.map((entry) =>
                entry.length ? (
                  <Text key={entry.join()} style={styles.text}>
                    {entry.join('\n')}
                  </Text>
                ) : null,
              )}
            </View>
          </View>
        ))}
      </View>
    </View>
  );
});

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      flexDirection: 'row',
      gap: 10,
      padding: 14,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    operator: { width: 100, alignItems: 'flex-end', gap: 4 },
    name: { ...text.value, textAlign: 'right' },
    date: { ...text.caption, textAlign: 'right' },
    groups: { flex: 1 },
    group: { flexDirection: 'row', gap: 8 },
    timeline: { width: 20, alignItems: 'center', paddingTop: 4 },
    dot: {
      width: 12,
      height: 12,
      borderRadius: 6,
      backgroundColor: colors.qk_secondaryButtonBorderColor,
    },
    line: { flex: 1, width: 2, marginVertical: 5, backgroundColor: colors.qk_primaryBorderColor },
    items: { flex: 1, gap: 6, paddingBottom: 10 },
    title: { ...text.value, fontWeight: '600' },
    text: text.body,
  });
}
