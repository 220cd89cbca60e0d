import { cloneElement, type ReactElement } from 'react';
import { keyboard } from '../../platform/keyboard';
import { DatetimePickerView, type DatetimePickerViewProps } from './DatetimePickerView';
import { SlideModal } from './SlideModal';

interface Props extends Omit<DatetimePickerViewProps, 'onOk' | 'onDismiss'> {
  /** One element; pressing it opens the sheet. */
  children: ReactElement<{ onPress?: () => void }>;
  onOk?: (dateTime: Date) => void;
  onDismiss?: () => void;
}

export function DatetimePicker({ children, onOk, onDismiss, ...viewProps }: Props) {
  function handlePress() {
    keyboard.dismiss();
    const sheet = SlideModal.show(
      <DatetimePickerView
        {...viewProps}
        onOk={(dateTime) => {
          sheet.close();
          onOk?.(dateTime);
        }}
        onDismiss={() => {
          sheet.close();
          onDismiss?.();
        }}
      />,
      { slideModalType: 'bottom' },
    );
  }
  return cloneElement(children, { onPress: handlePress });
}
