import dayjs from 'dayjs';
import { FormEditorCell } from '../../components/form/FormEditorCell';
import { FormSwitchCell } from '../../components/form/FormSwitchCell';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { DatePicker } from '../../components/picker/DatePicker';
import { DateUtl, shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';

/** In place of a last day, as the documents themselves say it, though some in more words. */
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
  const day = value ? dayjs(value, format) : undefined;
  const isForever = day?.isValid() === false;
  const row = {
    title,
    value: isForever ? t('validForever') : DateUtl.dateText(day?.toDate()),
    placeholder: t('pleaseSelect'),
    showSeparator: true,
  };
  if (!onChange) return <FormEditorCell {...row} readOnly />;
  return (
    <>
      <DatePicker
        title={title}
        value={isForever ? undefined : day?.toDate()}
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
      <SeparatorLine />
    </>
  );
}
