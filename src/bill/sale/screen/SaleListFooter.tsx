import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { FormEditorBaseCell1 } from '../../../components/form/FormEditorBaseCell1';
import { RemarkView } from '../../../components/form/RemarkView';
import { DatePicker } from '../../../components/picker/DatePicker';
import { type Theme, useTheme, withPropsStyles } from '../../../components/theme/ThemeKit';
import { DateUtl } from '../../../core/DateUtl';
import { t } from '../../../core/i18n';
import { RoleParamKeys } from '../../../core/RoleParamKeys';
import { stores } from '../../../core/stores';
import type { StaffItem } from '../../editor/StaffItem';
import { changeBusinessDate } from './changeBusinessDate';
import type { SaleEditorSession } from './SaleEditorSession';

interface Props {
  editor: SaleEditorSession;
}

const isForbidden = (key: keyof typeof RoleParamKeys) =>
  stores.commonStore.roleParams[RoleParamKeys[key]] === '0';

/** Below the goods: who sells, on which day, and what else is to be known. */
export const SaleListFooter = observer(function SaleListFooter({ editor }: Props) {
  const { store } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);
  const isStaffFixed = isForbidden(
    store.type === 'edit' ? 'MODIFY_SALE_BILL_OWER_ON_EDIT' : 'MODIFY_SALE_BILL_OWER',
  );
  const isDateFixed = isForbidden('MODIFY_SALE_BILL_PRODATE_ENABLE');
  return (
    <View style={styles.footer}>
      <FormEditorBaseCell1
        title={t('salesperson')}
        value={store.staffDes || store.staff?.name}
        itemStyle={styles.cell}
        showSeperator
        onPress={isStaffFixed ? undefined : () => chooseStaff(editor)}
      />
      <DatePicker
        value={DateUtl.dateFromStr(store.date)}
        maxDate={new Date()}
        onOk={(date) => changeBusinessDate(editor, date)}
      >
        <FormEditorBaseCell1
          title={t('businessTime')}
          value={store.date}
          itemStyle={styles.cell}
          editable={!isDateFixed}
          showSeperator
        />
      </DatePicker>
      {store.isOrder ? (
        <DatePicker
          value={DateUtl.dateFromStr(store.expectDate)}
          minDate={DateUtl.dateFromStr(store.date)}
          onOk={(date) =>
            runInAction(() => {
              store.expectDate = DateUtl.dateStr(date);
            })
          }
        >
          <FormEditorBaseCell1
            title={t('expectedDeliverDate')}
            value={store.expectDate}
            itemStyle={styles.cell}
            showSeperator
          />
        </DatePicker>
      ) : null}
      <RemarkView
        value={store.rem}
        style={styles.remark}
        onChangeText={(text) =>
          runInAction(() => {
            store.rem = text;
          })
        }
      />
    </View>
  );
});

const idsOf = (staffs: readonly StaffItem[]) =>
  staffs
    .map(({ id }) => String(id))
    .sort()
    .join();

/** A sale may be shared by several salespeople. */
function chooseStaff({ store, navigation, staffStore }: SaleEditorSession) {
  const isShared = stores.commonStore.enableKPIAverage && !store.isOrder;
  const how = isShared ? 'average' : 'single';
  store.tracking.trackSaleFeatureOpen('salesperson', how);

  function take(staffs: StaffItem[]) {
    const former = idsOf(store.staffs);
    runInAction(() => {
      if (!isShared) [store.staff] = staffs;
      store.staffs = staffs;
    });
    if (idsOf(staffs) !== former) store.tracking.trackSaleFeatureApply('salesperson', how);
  }

  if (isShared) {
    navigation.navigate('StaffsMultipleScreen', {
      selectHandler: take,
      store: staffStore,
      defaultStaffs: store.staffs.slice(),
    });
  } else {
    navigation.navigate('StaffSelectionScreen', {
      title: t('salesperson'),
      showStorage: !store.isOrder,
      selectHandler: (staff: StaffItem) => take([staff]),
    });
  }
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    footer: { marginVertical: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
    cell: { paddingLeft: 12, paddingRight: 12 },
    remark: { paddingHorizontal: 12 },
  });
}
