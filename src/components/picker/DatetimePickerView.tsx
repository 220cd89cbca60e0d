import dayjs, { type OpUnitType } from 'dayjs';
import { useState } from 'react';
import type { DateValue } from '../../core/numbers/DateUtl';
import { shopNow } from '../../core/numbers/DateUtl';
import { t } from '../../core/texts/i18n';
import { DateTimePickerView, type DateTimePickerViewProps, withinLimits } from './DateTimeWheel';
import { PickerSheet } from './PickerSheet';

export type Precision = 'day' | 'hour' | 'minute' | 'second';

type WheelProps = Omit<DateTimePickerViewProps, 'value' | 'onChange' | 'mode'>;

export interface DatetimePickerViewProps extends WheelProps {
  value?: DateValue;
  onChange?: (dateTime: Date) => void;
  onOk: (dateTime: Date) => void;
  onDismiss: () => void;
  precision?: Precision;
  title?: string;
}

interface TimeProps {
  value?: DateValue;
  onChange: (dateTime: Date) => void;
  precision?: Precision;
}

export function TimePickerView({ value = shopNow(), onChange, precision }: TimeProps) {
  return (
    <DateTimePickerView
      mode="time"
      value={value}
      onChange={onChange}
      use12Hours={false}
      minuteStep={precision === 'hour' ? 60 : 1}
      format={precision === 'second' ? 'HH:mm:ss' : 'HH:mm'}
    />
  );
}

/** The sheet in which a date is chosen and then, unless a day is enough, a time. */
export function DatetimePickerView({
  value = shopNow(),
  onChange,
  onOk,
  onDismiss,
  precision = 'minute',
  title,
  ...wheelProps
}: DatetimePickerViewProps) {
  const [step, setStep] = useState<'date' | 'time'>('date');
  // What no wheel shows is zero: a time to the hour has no minutes.
  const [selected, setSelected] = useState(() =>
    withinLimits(dayjs(value), wheelProps.minDate, wheelProps.maxDate)
      .startOf(precision as OpUnitType)
      .toDate(),
  );

  function handleChange(dateTime: Date) {
    setSelected(dateTime);
    onChange?.(dateTime);
  }

  const isDateStep = step === 'date';
  const isLastStep = !isDateStep || precision === 'day';
  return (
    <PickerSheet
      title={isDateStep ? title || t('selectDate') : t('selectTime')}
      leftText={t(isDateStep ? 'cancel' : 'back')}
      rightText={t(isLastStep ? 'confirm' : 'nextStep')}
      onLeft={() => (isDateStep ? onDismiss() : setStep('date'))}
      onRight={() => (isLastStep ? onOk(selected) : setStep('time'))}
    >
      {isDateStep ? (
        <DateTimePickerView {...wheelProps} mode="date" value={selected} onChange={handleChange} />
      ) : (
        <TimePickerView value={selected} onChange={handleChange} precision={precision} />
      )}
    </PickerSheet>
  );
}
