import { AlertContainer, type AlertProps } from './AlertContainer';
import { PopupHost, type PopupOptions } from './PopupHost';

export interface AlertOptions
  extends AlertProps,
    Pick<PopupOptions, 'belongsTo' | 'askedWhile' | 'onAbandoned'> {
  /** A tap beside the alert closes it, without calling a button. */
  maskClosable?: boolean;
  unique?: boolean;
}

function show(options: AlertOptions) {
  const { maskClosable = true, unique, belongsTo, askedWhile, onAbandoned, ...props } = options;
  return PopupHost.show(<AlertContainer {...props} />, {
    maskClosable,
    animation: false,
    modalType: 'alert',
    unique,
    belongsTo: belongsTo ?? ((props.buttons?.length ?? 0) < 2 ? 'nobody' : 'session'),
    askedWhile,
    onAbandoned,
  });
}

export const Alert = {
  alert: (props: AlertOptions) => show({ ...props, alertType: 'default' }),
  alertInput: (props: AlertOptions) => show({ ...props, alertType: 'input' }),
};
