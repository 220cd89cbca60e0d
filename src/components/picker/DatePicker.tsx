import { cloneElement, type ReactElement } from 'react';
import { keyboard } from '../../platform/keyboard';
import { DatePickerView, type DatePickerViewProps } from './DatePickerView';
import type { LunarDate } from './lunarCalendar';
import { SlideModal } from './SlideModal';

interface Props extends DatePickerViewProps {
  /** One element; pressing it opens the panel. */
  children: ReactElement<{ onPress?: () => void }>;
  onOk?: (date: Date, lunar?: LunarDate) => void;
  onDismiss?: () => void;
}

/** Turns any element into a field for a date. */
export function DatePicker({ children, onOk, onDismiss, ...viewProps }: Props) {
  function open() {
    keyboard.dismiss();
    const sheet = SlideModal.show(
      <DatePickerView
        {...viewProps}
        onOk={async (date, lunar) => {
          await sheet.close();
          onOk?.(date, lunar);
        }}
        onDismiss={async () => {
          await sheet.close();
          onDismiss?.();
        }}
      />,
      { slideModalType: 'bottom' },
    );
  }
  return cloneElement(children, { onPress: open });
}
