import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { FormEditorBaseCell1 } from '../../../components/form/FormEditorBaseCell1';
import { DatePicker } from '../../../components/picker/DatePicker';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { DateUtl, shopNow } from '../../../core/numbers/DateUtl';
import { mayChooseOperator } from '../../../core/rights/mayChooseOperator';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { BillRemark } from '../../editorPage/BillRemark';
import { changeBusinessDate } from './changeBusinessDate';
import { chooseStaff } from './chooseStaff';
import { ExpectedDate } from './ExpectedDate';
import { isForbidden } from './isForbidden';
import type { SaleEditorSession } from './SaleEditorSession';

interface Props {
  editor: SaleEditorSession;
}

/** Below the goods: who sells, on which day, and what else is to be known. */
export const SaleListFooter = observer(function SaleListFooter({ editor }: Props) {
  const { store } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isDateFixed = isForbidden('MODIFY_SALE_BILL_PRODATE_ENABLE');
  const isShared = stores.commonStore.enableKPIAverage && !store.isOrder;
  const source = isShared ? 'average' : 'single';
  const choose = () => chooseStaff(editor, { isShared, source });
  return (
    <View style={styles.footer}>
      <FormEditorBaseCell1
        title={t('salesperson')}
        value={store.staffDes || store.staff?.name}
        showSeparator
        onPress={mayChooseOperator(store.type === 'edit') ? choose : undefined}
      />
      <DatePicker
        value={DateUtl.dateFromStr(store.date)}
        maxDate={shopNow()}
        onOk={(date) => changeBusinessDate(editor, date)}
      >
        <FormEditorBaseCell1
          title={t('businessTime')}
          value={DateUtl.dateText(store.date)}
          editable={!isDateFixed}
          showSeparator
        />
      </DatePicker>
      <ExpectedDate store={store} />
      <BillRemark store={store} />
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    footer: { marginVertical: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
