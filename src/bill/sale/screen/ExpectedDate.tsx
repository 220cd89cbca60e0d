/*
 * Lets the user pick the delivery day of an order and draws nothing for other bills. The store
 * keeps the day as text, so `DateUtl` turns it into a date for the picker and back into text on
 * OK.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { FormEditorBaseCell1 } from '../../../components/form/FormEditorBaseCell1';
import { DatePicker } from '../../../components/picker/DatePicker';
import { DateUtl } from '../../../core/numbers/DateUtl';
import { t } from '../../../core/texts/i18n';
import type { SaleEditorStore } from '../SaleEditorStore';

/** The day on which the customer of an order expects his goods. */
export const ExpectedDate = observer(function ExpectedDate({ store }: { store: SaleEditorStore }) {
  if (!store.isOrder) return null;
  // The bill's own date is the earliest day to pick.
  return (
    <DatePicker
      value={DateUtl.dateFromStr(store.expectDate)}
      minDate={DateUtl.dateFromStr(store.date)}
      onOk={(date) =>
        runInAction(() => {
          // The picker calls back outside any MobX action, hence `runInAction` around the change.
          store.expectDate = DateUtl.dateStr(date);
        })
      }
    >
      <FormEditorBaseCell1
        title={t('expectedDeliverDate')}
        value={DateUtl.dateText(store.expectDate)}
        showSeparator
      />
    </DatePicker>
  );
});
