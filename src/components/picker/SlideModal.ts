import type { ReactElement } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';
import type { ModalHandle } from '../popup/ModalContainer';
import { PopupHost, type PopupOptions } from '../popup/PopupHost';

export interface SlideModalOptions extends PopupOptions {
  slideModalType?: 'top' | 'bottom' | 'left' | 'right';
}

type Slide = Pick<PopupOptions, 'animationIn' | 'animationOut'> & { containerStyle: ViewStyle };

const slides: Record<NonNullable<SlideModalOptions['slideModalType']>, Slide> = {
  top: {
    containerStyle: { alignItems: 'center', justifyContent: 'flex-start' },
    animationIn: 'slideInDown',
    animationOut: 'slideOutUp',
  },
  bottom: {
    containerStyle: { alignItems: 'center', justifyContent: 'flex-end' },
    animationIn: 'slideInUp',
    animationOut: 'slideOutDown',
  },
  left: {
    containerStyle: { alignItems: 'flex-start', justifyContent: 'flex-start' },
    animationIn: 'slideInLeft',
    animationOut: 'slideOutLeft',
  },
  right: {
    containerStyle: { alignItems: 'flex-end', justifyContent: 'flex-start' },
    animationIn: 'slideInRight',
    animationOut: 'slideOutRight',
  },
};

/** Shows an element that slides in from an edge of the screen. */
export const SlideModal = {
  show(element: ReactElement, { slideModalType, ...options }: SlideModalOptions): ModalHandle {
    const slide = slideModalType && slides[slideModalType];
    return PopupHost.show(element, {
      animation: true,
      swipeThreshold: 100,
      ...options,
      ...slide,
      containerStyle: StyleSheet.flatten([slide?.containerStyle, options.containerStyle]),
    });
  },
  async hide(): Promise<void> {
    await PopupHost.hide().catch(() => {});
  },
};
