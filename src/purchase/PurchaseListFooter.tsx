/*
 * Draws the block beneath the goods as a view on the session's store, keeping no state of its own.
 * A tap on the operator hands a callback to the selection screen, and the choice returns through
 * it into the store. The date picker writes its day straight back in the same manner, and the
 * remark works on the store directly.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import type { StaffItem } from '../bill/editor/StaffItem';
import { BillRemark } from '../bill/editorPage/BillRemark';
import { FormEditorBaseCell1 } from '../components/form/FormEditorBaseCell1';
import { DatePicker } from '../components/picker/DatePicker';
import { type Theme, useTheme, withPropsStyles } from '../components/theme/ThemeKit';
import { DateUtl } from '../core/DateUtl';
import { t } from '../core/i18n';
import type { PurchaseEditorSession } from './PurchaseEditorSession';

interface Props {
  editor: PurchaseEditorSession;
}

/** Below the goods: who takes them in, on which day, and a remark. */
export const PurchaseListFooter = observer(function PurchaseListFooter({ editor }: Props) {
  const { store, navigation } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);

  function chooseStaff() {
    navigation.navigate('StaffSelectionScreen', {
      title: t('operator'),
      selectHandler: (staff: StaffItem) =>
        runInAction(() => {
          // Both fields change within one action, so no reaction sees the new operator beside the
          // old list. The list is replaced rather than extended: earlier entries are dropped.
          store.staff = staff;
          store.staffs = [staff];
        }),
    });
  }

  return (
    <View style={styles.footer}>
      <FormEditorBaseCell1
        title={t('operator')}
        value={store.staff?.name}
        itemStyle={styles.cell}
        showSeperator
        onPress={chooseStaff}
      />
      <DatePicker
        value={DateUtl.dateFromStr(store.date)}
        maxDate={new Date()}
        onOk={(date) =>
          runInAction(() => {
            // The store keeps the day as text, so the Date from the picker is turned back here, as
            // dateFromStr turned it the other way for display.
            store.date = DateUtl.dateStr(date);
          })
        }
      >
        <FormEditorBaseCell1
          title={t('businessTime')}
          value={store.date}
          itemStyle={styles.cell}
          showSeperator
        />
      </DatePicker>
      <BillRemark store={store} style={styles.remark} />
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    footer: { marginVertical: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
    cell: { paddingLeft: 12, paddingRight: 12 },
    remark: { paddingHorizontal: 12 },
  });
}
