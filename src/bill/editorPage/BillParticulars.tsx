/*
 * Stacks the rows for the operator, the business day and the remark, and ties each to the bill's
 * store. The rows show what the store holds and hand a choice back, which is written to the store
 * at once. The row for the day is left out when `withoutDay` is set.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { StyleSheet, View } from 'react-native';
import { type Theme, useTheme, withPropsStyles } from '../../components/theme/ThemeKit';
import { DateUtl } from '../../core/numbers/DateUtl';
import type { ScreenProps } from '../../navigation/ScreenProps';
import type { BillEditorStore } from '../editor/BillEditorStore';
import { BillRemark } from './BillRemark';
import { BusinessDayRow } from './BusinessDayRow';
import { OperatorRow } from './OperatorRow';

interface Props {
  editor: Pick<ScreenProps, 'navigation'> & { store: BillEditorStore };
  /** It counts on the day on which it is saved. */
  withoutDay?: boolean;
}

/** Below the goods: who makes the bill, on which day, and a remark. */
export const BillParticulars = observer(function BillParticulars(props: Props) {
  const { editor, withoutDay } = props;
  const { store, navigation } = editor;
  const styles = withPropsStyles(useTheme(), getStyles);
  return (
    <View style={styles.particulars}>
      <OperatorRow
        navigation={navigation}
        name={store.staff?.name}
        isSaved={store.type === 'edit'}
        onSelect={(staff) => store.setStaffs([staff])}
      />
      {withoutDay ? null : (
        <BusinessDayRow
          date={store.date}
          onSelect={(date) =>
            runInAction(() => {
              // The picker hands over a `Date`, while the store keeps text such as 2026-12-22.
              // `proposedDate` isn't touched, so a day that differs from it counts as chosen by
              // hand, and `watchNewDay` no longer moves it.
              store.date = DateUtl.dateStr(date);
            })
          }
        />
      )}
      <BillRemark store={store} />
    </View>
  );
});

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    particulars: { marginVertical: 8, backgroundColor: colors.qk_secondaryBackgroundColor },
  });
}
