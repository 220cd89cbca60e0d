/*
 * Lets a screen keep a pop-up among its own elements while `useOverlay` draws it above them. The
 * handle only switches `isOpen` on; for closing it asks the container, which plays its animation
 * and then reports back through `onModalDidHidden`. Only then is `isOpen` switched off and the
 * overlay emptied.
 */
import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { type DimensionValue, View, type ViewStyle } from 'react-native';
import { useTheme } from '../theme/ThemeKit';
import { ModalContainer, type ModalContainerProps, type ModalHandle } from './ModalContainer';
import { useOverlay } from './useOverlay';

export enum PopupType {
  CENTER = 'center',
  TOP = 'top',
  BOTTOM = 'bottom',
}

export interface PopupHandle {
  /**
   * Changes nothing while the pop-up is open.
   */
  show(): void;
  /** The callback runs when the pop-up has gone, also when none was open. */
  dismiss(callback?: () => void): void;
}

interface Props {
  popupType?: PopupType;
  width?: DimensionValue;
  height?: DimensionValue;
  enableAnim?: boolean;
  /**
   * False disables only the tap; the back button still closes the pop-up.
   */
  canDismissOnClickBg?: boolean;
  /** Colour of the area around the content. */
  backgroundColor?: string;
  contentBackgroundColor?: string;
  /**
   * Runs after the entry animation, and not if closing began before its end.
   */
  onShow?: () => void;
  children?: ReactNode;
  ref?: Ref<PopupHandle>;
}

/**
 * Without an `animationIn`, as in the centre, the container fades the content instead of sliding
 * it.
 */
const places: Record<PopupType, ViewStyle & Pick<ModalContainerProps, 'animationIn'>> = {
  [PopupType.CENTER]: { justifyContent: 'center' },
  [PopupType.TOP]: { justifyContent: 'flex-start', animationIn: 'slideInDown' },
  [PopupType.BOTTOM]: { justifyContent: 'flex-end', animationIn: 'slideInUp' },
};

/** A pop-up whose content belongs to the screen that draws it, shown through its reference. */
export function Popup(props: Props) {
  const { popupType = PopupType.CENTER, enableAnim = true, canDismissOnClickBg = true } = props;
  const { colors } = useTheme();
  const [isOpen, setIsOpen] = useState(false);
  const container = useRef<ModalHandle>(null);

  useImperativeHandle(props.ref, () => ({
    show: () => setIsOpen(true),
    async dismiss(callback) {
      // The reference is null when nothing is open, so the callback follows without a wait.
      // Setting `isOpen` to false here instead would remove the container before its closing
      // animation.
      await container.current?.close();
      callback?.();
    },
  }));

  // `animationIn` is a property of the container, while the rest is layout for its style.
  const { animationIn, ...place } = places[popupType];
  // If it isn't given, no colour is passed on, and the container keeps its usual dimming.
  const { backgroundColor } = props;
  useOverlay(
    isOpen ? (
      <ModalContainer
        ref={container}
        maskClosable={canDismissOnClickBg}
        animation={enableAnim}
        animationIn={animationIn}
        containerStyle={[place, backgroundColor ? { backgroundColor } : null]}
        onModalDidShow={props.onShow}
        onModalDidHidden={() => setIsOpen(false)}
      >
        <View
          style={{
            width: props.width,
            height: props.height,
            backgroundColor: props.contentBackgroundColor ?? colors.qk_popupPrimaryBackgroundColor,
          }}
        >
          {props.children}
        </View>
      </ModalContainer>
    ) : undefined,
    () => setIsOpen(false),
  );
  return null;
}
