import dayjs from 'dayjs';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { DatePicker } from '../../components/picker/DatePicker';
import { shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';

/** In place of a last day, as the documents themselves say it. */
const FOREVER = '长期';

interface Props {
  title: string;
  /** The last day in this format, if there is one. */
  value?: string;
  format: 'YYYY-MM-DD' | 'YYYYMMDD';
  /** Left out where the value can only be read. */
  onChange?: (value: string) => void;
}

/** Until when a document is valid. */
export function ValidityFields({ title, value, format, onChange }: Props) {
  const isForever = value === FOREVER;
  const day = value && !isForever ? dayjs(value, format) : undefined;
  const row = {
    title,
    value: isForever ? t('validForever') : day?.format('YYYY-MM-DD'),
    placeholder: t('pleaseSelect'),
    showSeparator: true,
  };
  if (!onChange) return <FormEditorCell {...row} readOnly />;
  return (
    <>
      <DatePicker
        title={title}
        value={day?.toDate()}
        minDate={shopNow()}
        onOk={(date) => onChange(dayjs(date).format(format))}
      >
        <FormEditorCell {...row} />
      </DatePicker>
      <FormSwitchCell
        title={t('validForever')}
        value={isForever}
        onValueChange={(isOn) => onChange(isOn ? FOREVER : '')}
      />
    </>
  );
}
