import dayjs, { type OpUnitType } from 'dayjs';
import { useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { DateValue } from '../../core/DateUtl';
import { t } from '../../core/i18n';
import { useLayout } from '../theme/DuoMeasuredLayout';
import { type Theme, useTheme, withPropsStyles } from '../theme/ThemeKit';
import { DateTimePickerView, type DateTimePickerViewProps } from './DateTimeWheel';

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

export function TimePickerView({ value = new Date(), onChange, precision }: TimeProps) {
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
  value = new Date(),
  onChange,
  onOk,
  onDismiss,
  precision = 'minute',
  title,
  ...wheelProps
}: DatetimePickerViewProps) {
  const styles = withPropsStyles(useTheme(), getStyles);
  const { width } = useLayout();
  const { bottom } = useSafeAreaInsets();
  const [step, setStep] = useState<'date' | 'time'>('date');
  // What no wheel shows is zero: a time to the hour has no minutes.
  const [selected, setSelected] = useState(() =>
    dayjs(value)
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
    <View style={styles.column}>
      <View style={[styles.sheet, { width, paddingBottom: bottom }]}>
        <View style={styles.header}>
          <Pressable
            role="button"
            style={styles.button}
            onPress={() => (isDateStep ? onDismiss() : setStep('date'))}
          >
            <Text style={styles.buttonText}>{t(isDateStep ? 'cancel' : 'back')}</Text>
          </Pressable>
          <Text style={styles.title} numberOfLines={1}>
            {isDateStep ? title || t('selectDate') : t('selectTime')}
          </Text>
          <Pressable
            role="button"
            style={styles.button}
            onPress={() => (isLastStep ? onOk(selected) : setStep('time'))}
          >
            <Text style={styles.buttonText}>{t(isLastStep ? 'confirm' : 'nextStep')}</Text>
          </Pressable>
        </View>
        <View style={styles.body}>
          {isDateStep ? (
            <DateTimePickerView
              {...wheelProps}
              mode="date"
              value={selected}
              onChange={handleChange}
            />
          ) : (
            <TimePickerView value={selected} onChange={handleChange} precision={precision} />
          )}
        </View>
      </View>
    </View>
  );
}

function getStyles({ colors }: Theme) {
  return StyleSheet.create({
    column: { minHeight: 300, justifyContent: 'flex-end' },
    sheet: {
      borderTopLeftRadius: 14,
      borderTopRightRadius: 14,
      overflow: 'hidden',
      backgroundColor: colors.qk_popupPrimaryBackgroundColor,
    },
    header: {
      flexDirection: 'row',
      height: 44,
      backgroundColor: colors.qk_tertiarySeparatorColor,
    },
    button: { width: 125, alignItems: 'center' },
    buttonText: { fontSize: 18, lineHeight: 44, color: colors.qk_popBlue },
    title: {
      flex: 1,
      fontSize: 14,
      lineHeight: 44,
      textAlign: 'center',
      color: colors.qk_primaryInfoColor,
    },
    body: { paddingVertical: 12 },
  });
}
