import { FormEditorBaseCell1, type FormRowProps } from '../../components/form/FormEditorBaseCell1';
import { DatePicker } from '../../components/picker/DatePicker';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';

interface Props extends Pick<FormRowProps, 'itemStyle'> {
  date: string;
  isFixed?: boolean;
  onSelect: (date: Date) => void;
}

/** The day in the books, today at the latest. */
export function BusinessDayRow({ date, isFixed, onSelect, itemStyle }: Props) {
  return (
    <DatePicker value={DateUtl.dateFromStr(date)} maxDate={shopNow()} onOk={onSelect}>
      <FormEditorBaseCell1
        title={t('businessTime')}
        value={date}
        itemStyle={itemStyle}
        editable={!isFixed}
        showSeparator
      />
    </DatePicker>
  );
}
