import { AlertContainer, type AlertProps } from './AlertContainer';
import { PopupHost } from './PopupHost';

export interface AlertOptions extends AlertProps {
  /** A tap beside the alert closes it, without calling a button. */
  maskClosable?: boolean;
  unique?: boolean;
}

function show({ maskClosable = true, unique, ...props }: AlertOptions) {
  return PopupHost.show(<AlertContainer {...props} />, {
    maskClosable,
    animation: false,
    modalType: 'alert',
    unique,
  });
}

export const Alert = {
  alert: (props: AlertOptions) => show({ ...props, alertType: 'default' }),
  alertInput: (props: AlertOptions) => show({ ...props, alertType: 'input' }),
};
