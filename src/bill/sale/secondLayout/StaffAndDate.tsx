import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, TouchableOpacity, View } from 'react-native';
import { IconFont } from '../../../components/icons/IconFont';
import { DatePicker } from '../../../components/picker/DatePicker';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { texts } from '../../../components/theme/texts';
import { DateUtl, shopNow } from '../../../core/numbers/DateUtl';
import { mayChooseOperator } from '../../../core/rights/mayChooseOperator';
import { stores } from '../../../core/stores';
import { t } from '../../../core/texts/i18n';
import { changeBusinessDate } from '../screen/changeBusinessDate';
import { chooseStaff } from '../screen/chooseStaff';
import { isForbidden } from '../screen/isForbidden';
import type { SaleEditorSession } from '../screen/SaleEditorSession';

/** Who sells, and on which day. */
export const StaffAndDate = observer(function StaffAndDate(props: { editor: SaleEditorSession }) {
  const { editor } = props;
  const { store } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isShared = stores.commonStore.enableKPIAverage;
  const choose = () => chooseStaff(editor, { isShared, source: 'button' });
  const date = DateUtl.dateText(store.date);
  return (
    <View style={styles.row}>
      <Cell
        title={t('salesperson')}
        value={store.staffDes || store.staff?.name}
        onPress={mayChooseOperator(store.type === 'edit') ? choose : undefined}
      />
      {isForbidden('MODIFY_SALE_BILL_PRODATE_ENABLE') ? (
        <Cell title={t('businessTime')} value={date} />
      ) : (
        <DatePicker
          value={DateUtl.dateFromStr(store.date)}
          maxDate={shopNow()}
          onOk={(picked) => changeBusinessDate(editor, picked)}
        >
          <Cell title={t('businessTime')} value={date} />
        </DatePicker>
      )}
    </View>
  );
});

interface CellProps {
  title: string;
  value?: string;
  onPress?: () => void;
}

function Cell({ title, value = '', onPress }: CellProps) {
  const { colors } = useTheme();
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <TouchableOpacity
      style={styles.cell}
      accessibilityRole="button"
      accessibilityLabel={`${title} ${value}`}
      disabled={!onPress}
      onPress={onPress}
    >
      <Text style={styles.text} numberOfLines={1}>
        {value || title}
      </Text>
      {onPress ? (
        <IconFont name="ic_arrow_10" size={12} color={colors.qk_tertiaryInfoColor} />
      ) : null}
    </TouchableOpacity>
  );
}

function getStyles(theme: Theme) {
  return StyleSheet.create({
    row: { flexDirection: 'row', gap: 10, padding: 10, paddingBottom: 0 },
    cell: {
      flex: 1,
      height: 44,
      flexDirection: 'row',
      alignItems: 'center',
      gap: 6,
      paddingHorizontal: 12,
      borderRadius: 8,
      backgroundColor: theme.colors.qk_secondaryBackgroundColor,
    },
    text: { ...texts(theme).value, flex: 1 },
  });
}
