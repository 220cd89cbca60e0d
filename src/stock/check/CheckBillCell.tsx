import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { SwipeRow } from '../../components/list/SwipeRow';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { texts } from '../../components/theme/texts';
import { DateUtl } from '../../core/numbers/DateUtl';
import { stores } from '../../core/stores';
import { t } from '../../core/texts/i18n';
import { inUnits } from '../../core/texts/unitText';
import type { CheckBill } from './checkPlans';

interface Props {
  bill: CheckBill;
  onPress: () => void;
  onDelete?: () => void;
}

/** What others have to do with a count. */
function notesOf(bill: CheckBill) {
  const { flag, deliver, createdBy = deliver, changedBy, overtakenNum, vxCaption = {} } = bill;
  if (flag === -1) return t('checkDeletedBy', { name: vxCaption.updatedBy });
  const isChanged = changedBy && changedBy !== deliver;
  return [
    // Somebody can count in another's name.
    createdBy !== deliver && t('checkEnteredBy', { name: vxCaption.createdBy }),
    isChanged && t('checkChangedBy', { name: vxCaption.changedBy }),
    overtakenNum && t('countsOvertaken', { num: overtakenNum }),
  ]
    .filter(Boolean)
    .join(' · ');
}

/** Who counted how much, and when. */
export function CheckBillCell({ bill, onPress, onDelete }: Props) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { billNo, totalNum, createdDate, rem, vxCaption } = bill;
  const notes = notesOf(bill);
  const remove = onDelete && {
    text: t('delete'),
    onPress: onDelete,
  };
  return (
    <SwipeRow rightActions={remove ? [remove] : []}>
      <TouchableOpacity
        style={styles.row}
        accessibilityRole="button"
        testID="check-bill"
        onPress={onPress}
      >
        <View style={styles.texts}>
          <Text style={styles.name}>{vxCaption?.deliver}</Text>
          <Text style={styles.note} numberOfLines={1}>
            {[billNo, DateUtl.dateTimeText(createdDate)].join(' · ')}
          </Text>
          {rem ? (
            <Text style={styles.note} numberOfLines={1}>
              {rem}
            </Text>
          ) : null}
          {notes ? <Text style={styles.warning}>{notes}</Text> : null}
        </View>
        <Text style={styles.num}>{inUnits(totalNum, stores.goodPropsStore.defUnit)}</Text>
      </TouchableOpacity>
    </SwipeRow>
  );
}

function getStyles(theme: Theme) {
  const { colors } = theme;
  const text = texts(theme);
  return StyleSheet.create({
    row: {
      minHeight: 64,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: 16,
      paddingVertical: 10,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.qk_primaryBorderColor,
      backgroundColor: colors.qk_secondaryBackgroundColor,
    },
    texts: { flex: 1, gap: 4 },
    name: text.name,
    note: text.note,
    warning: { ...text.note, color: colors.qk_orangeColor },
    num: text.amount,
  });
}
