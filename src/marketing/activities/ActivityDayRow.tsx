import dayjs from 'dayjs';
import { observer } from 'mobx-react-lite';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { DatePicker } from '../../components/picker/DatePicker';
import { Toast } from '../../components/popup/Toast';
import { shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import type { ActivityEditStore } from './ActivityEditStore';
import { missingText } from './missingText';

interface Props {
  store: ActivityEditStore;
  field: 'startDate' | 'endDate';
  canChange: boolean;
}

/** The first or last day of an activity. */
export const ActivityDayRow = observer(function ActivityDayRow({ store, field, canChange }: Props) {
  const title = t(field);
  const value = store[field].slice(0, 10);
  const today = dayjs(shopNow()).startOf('day');
  const start = store.startDate ? dayjs(store.startDate) : today;
  const first = field === 'endDate' && start.isAfter(today) ? start : today;
  const end = field === 'startDate' && store.endDate ? dayjs(store.endDate) : undefined;
  const last = end?.isBefore(first) ? undefined : end;
  if (!canChange)
    return <FormEditorCell readOnly showSeparator type="date" title={title} value={value} />;

  function choose(date: Date) {
    const fault = store.setDay(field, date);
    if (fault) Toast.show(t(fault));
  }

  return (
    <DatePicker
      title={title}
      value={value ? dayjs(value).toDate() : first.toDate()}
      minDate={first.toDate()}
      maxDate={last?.toDate()}
      onOk={choose}
    >
      <FormEditorCell
        type="date"
        title={title}
        placeholder={t('pleaseSelect')}
        value={value}
        fault={missingText(store, field)}
        showSeparator
      />
    </DatePicker>
  );
});
