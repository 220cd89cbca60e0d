import { AlertContainer, type AlertProps } from './AlertContainer';
import { PopupHost, type PopupOptions } from './PopupHost';

export interface AlertOptions extends AlertProps {
  /** A tap beside the alert closes it, without calling a button. */
  maskClosable?: boolean;
  unique?: boolean;
  belongsTo?: PopupOptions['belongsTo'];
  /** It closed by itself, so that nobody will answer it. */
  onAbandoned?: () => void;
}

function show({ maskClosable = true, unique, belongsTo, onAbandoned, ...props }: AlertOptions) {
  return PopupHost.show(<AlertContainer {...props} />, {
    maskClosable,
    animation: false,
    modalType: 'alert',
    unique,
    belongsTo: belongsTo ?? ((props.buttons?.length ?? 0) < 2 ? 'nobody' : 'session'),
    onAbandoned,
  });
}

export const Alert = {
  alert: (props: AlertOptions) => show({ ...props, alertType: 'default' }),
  alertInput: (props: AlertOptions) => show({ ...props, alertType: 'input' }),
};
