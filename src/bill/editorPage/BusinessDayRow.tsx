/*
 * Shows the business day as a form cell that opens a date picker. The day comes in as text, which
 * is parsed for the picker and formatted for the cell.
 */
import { FormEditorBaseCell1 } from '../../components/form/FormEditorBaseCell1';
import { DatePicker } from '../../components/picker/DatePicker';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';

interface Props {
  date: string;
  isFixed?: boolean;
  /**
   * Gets a `Date` and not text like `date`, so the caller has to convert it before storing it.
   */
  onSelect: (date: Date) => void;
}

/** The day in the books, today at the latest. */
export function BusinessDayRow({ date, isFixed, onSelect }: Props) {
  return (
    <DatePicker value={DateUtl.dateFromStr(date)} maxDate={shopNow()} onOk={onSelect}>
      <FormEditorBaseCell1
        title={t('businessTime')}
        value={DateUtl.dateText(date)}
        editable={!isFixed}
        showSeparator
      />
    </DatePicker>
  );
}
